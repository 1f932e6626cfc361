/*
 * Turns recordings into text and text into base64 audio, and lists the voices; empty options are
 * left out of the request.
 */
import { addedOptions, audioPart, filled, get, post, seconds, withOptions, type Id } from './call'

export interface SpeechOptions {
  voice?: string | null
  gender?: string | null
  age?: number | string | null
  consultationId?: Id | null
}

export interface SpeechRecognitionReply {
  success: boolean
  /** Empty when nobody spoke. */
  text?: string
}

export interface SpeechSynthesisReply {
  success: boolean
  audio_base64?: string
  content_type?: string
}

export const speechAPI = {
  recognize: async (audio: Blob, consultationId: Id | null = null) => {
    // Read before the first await and put back around the post, so the request gets the options in
    // force when the call began, not those in force once the recording has been read.
    const added = addedOptions()
    // A failed read rejects here, so nothing is posted.
    const { base64, type } = await audioPart(audio)
    return withOptions(added, () =>
      post<SpeechRecognitionReply>(
        '/speech/recognize',
        { audio_base64: base64, mimeType: type, consultationId: filled(consultationId) },
        seconds(45),
      ),
    )
  },
  synthesize: (text: string, { voice, gender, age, consultationId }: SpeechOptions = {}) =>
    post<SpeechSynthesisReply>('/speech/synthesize', {
      text,
      voice: filled(voice),
      gender: filled(gender),
      age: filled(age),
      consultationId: filled(consultationId),
      response_format: 'base64',
    }),
  getVoices: () => get('/speech/voices'),
}
