/*
 * Replaces the browser's recording globals with a recorder that delivers one small chunk when
 * stopped, and returns the track and getUserMedia mocks for assertions.
 */
import { vi } from 'vitest'

/** Stands in for the phone's microphone in tests. */
export function fakeMicrophone() {
  const track = { stop: vi.fn() }
  const stream = { getTracks: () => [track] }
  const getUserMedia = vi.fn(async () => stream)
  class Recorder {
    static isTypeSupported = (type: string) => type === 'audio/mp4'
    state = 'inactive'
    mimeType
    ondataavailable!: (event: { data: Blob }) => void
    onstop!: () => void
    constructor(_: unknown, options?: { mimeType?: string }) {
      this.mimeType = options?.mimeType ?? ''
    }
    start() {
      this.state = 'recording'
    }
    stop() {
      this.state = 'inactive'
      // Both handlers run synchronously within stop(), data before the end, so they must be set
      // beforehand.
      this.ondataavailable({ data: new Blob(['sound']) })
      this.onstop()
    }
  }
  vi.stubGlobal('MediaRecorder', Recorder)
  // This replaces the whole navigator until vi.unstubAllGlobals() runs.
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } })
  return { track, getUserMedia }
}
