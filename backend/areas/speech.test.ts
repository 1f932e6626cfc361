/*
 * Tests the simulated speech service from outside: what recognition hears at a given point of a
 * consultation, and how long synthesised sound lasts. Recordings are made-up bytes, since
 * recognition looks at how well they compress, not at words.
 */
import { randomBytes } from 'node:crypto'
import { beforeEach, expect, it } from 'vitest'
import type { SpeechRecognitionReply, SpeechSynthesisReply } from '@/api/speech'
import { newConsultation } from '../seed/consultations'
import { backend } from '../testing'

const { call, send, signIn } = backend()
beforeEach(() => signIn('13800000001'))

/**
 * Random bytes hardly shrink, so they pass for speech; the repeating ones below pack down to very
 * little and pass for silence.
 */
const noise = randomBytes(4000).toString('base64')
const silence = Buffer.alloc(20_000, 'same').toString('base64')

it('hears what comes next in this talk, and nothing in silence', async () => {
  // Sets up two consultations, the second belonging to another doctor, for the 403 at the end.
  await call('/__control/world', {
    consultations: [newConsultation({ id: 'mine' }), newConsultation({ id: 'other', doctor_id: 'u1002' })],
  })
  const talk = { consultationId: 'mine' }
  const hear = (audio_base64: string) =>
    call<SpeechRecognitionReply>('/speech/recognize', { ...talk, audio_base64 })
  const first = await hear(noise)
  expect(first.text).toMatch(/[？?]$/)
  // Sending the heard line moves the consultation on, so the same recording must now yield a
  // different one.
  await call('/consultation/reply', { ...talk, message: first.text })
  expect((await hear(noise)).text).not.toBe(first.text)
  expect(await hear(silence)).toEqual({ success: true, text: '' })
  expect((await send('/speech/recognize', { consultationId: 'other', audio_base64: noise })).status).toBe(403)
})

it('speaks for as long as the text is', async () => {
  const seconds = async (text: string) => {
    const { audio_base64 = '' } = await call<SpeechSynthesisReply>('/speech/synthesize', { text })
    const sound = Buffer.from(audio_base64, 'base64')
    // The WAV header takes 44 bytes and states the size of the sound at offset 40, so both
    // together must make up the whole file.
    expect(sound.length).toBe(44 + sound.readUInt32LE(40))
    // Size of the sound divided by the bytes per second, stated at offset 28, gives its length in
    // seconds.
    return sound.readUInt32LE(40) / sound.readUInt32LE(28)
  }
  const [short, long] = [await seconds('没有发烧。'), await seconds('没有发烧。'.repeat(4))]
  // Five characters at 0.12 seconds each last 0.6 seconds, and four times the text lasts 2.4.
  expect(short).toBeGreaterThan(0.4)
  expect(long).toBeCloseTo(4 * short)
})
