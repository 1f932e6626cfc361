/** The first type that this browser records; empty when it knows none of them and uses its own. */
export const pickRecorderMimeType = (types: readonly string[]) =>
  types.find((type) => globalThis.MediaRecorder?.isTypeSupported?.(type)) ?? ''

/** The microphone, until `ended` aborts. A permission that comes only after that opens nothing. */
export async function openMicrophone(audio: MediaTrackConstraints | true, ended: AbortSignal) {
  if (!navigator.mediaDevices?.getUserMedia)
    throw new DOMException('No microphone access', 'NotSupportedError')
  const stream = await navigator.mediaDevices.getUserMedia({ audio })
  const release = () => stream.getTracks().forEach((track) => track.stop())
  if (ended.aborted) {
    release()
    throw ended.reason
  }
  ended.addEventListener('abort', release, { once: true })
  return stream
}

/** A recorder of this type, or of the browser's own where it says one thing and does another. */
function recorderOf(stream: MediaStream, mimeType: string) {
  if (mimeType)
    try {
      return new MediaRecorder(stream, { mimeType })
    } catch {
      console.warn('[recording] type refused:', mimeType)
    }
  return new MediaRecorder(stream)
}

/** Records until `stop`; `audio` is the whole clip, also when the recorder ended by itself. */
export function record(stream: MediaStream, mimeType: string, slice?: number) {
  const recorder = recorderOf(stream, mimeType)
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => void (data.size && pieces.push(data))
  const audio = new Promise<Blob>((resolve) => {
    recorder.onstop = () => resolve(new Blob(pieces, { type: recorder.mimeType || mimeType || 'audio/webm' }))
  })
  recorder.start(slice)
  return { audio, stop: () => void (recorder.state !== 'inactive' && recorder.stop()) }
}
