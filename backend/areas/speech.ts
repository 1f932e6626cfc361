import { deflateRawSync } from 'node:zlib'
import type { Hono } from 'hono'
import type { SpeechRecognitionReply, SpeechSynthesisReply } from '@/api/speech'
import { mine, pause, refuse, reply, whoIsCalling } from '../core'
import { consultationById } from '../model/consultations'
import { nextLine } from '../model/nextLine'

/** What somebody dictates into a record. */
const DICTATED = [
  '无明显诱因出现上述症状，呈持续性，逐渐加重。',
  '休息后可稍缓解，夜间明显，影响睡眠。',
  '无畏寒、发热，无恶心、呕吐。',
  '发病以来精神、食欲欠佳，大小便正常，体重无明显变化。',
  '否认高血压、糖尿病、冠心病病史，否认药物过敏史。',
]
let dictated = 0

/** Recorders write silence as the same few bytes over and over, which packs well. */
function isSilent(audio: string) {
  const clip = Buffer.from(audio, 'base64')
  return deflateRawSync(clip).length < Math.max(600, clip.length / 3)
}

const RATE = 8000
const SYLLABLE = 0.12
const LONGEST = 2000

/** A murmur with one syllable for each character: as long as a speaker would need, and nothing to understand. */
function murmur(text: string, pitch: number) {
  const samples = Math.round([...text].length * SYLLABLE * RATE)
  const sound = Buffer.alloc(44 + samples, 128)
  sound.write('RIFF\0\0\0\0WAVEfmt ', 'latin1')
  sound.writeUInt32LE(36 + samples, 4)
  sound.writeUInt32LE(16, 16)
  sound.writeUInt16LE(1, 20)
  sound.writeUInt16LE(1, 22)
  sound.writeUInt32LE(RATE, 24)
  sound.writeUInt32LE(RATE, 28)
  sound.writeUInt16LE(1, 32)
  sound.writeUInt16LE(8, 34)
  sound.write('data', 36, 'latin1')
  sound.writeUInt32LE(samples, 40)
  for (let at = 0; at < samples; at++) {
    const seconds = at / RATE
    const swell = Math.sin((Math.PI * seconds) / SYLLABLE) ** 2
    sound[44 + at] = 128 + 24 * swell * Math.sin(2 * Math.PI * pitch * seconds)
  }
  return sound
}

/** Stands in for the speech service: it hears whether somebody spoke, and knows what they would say here. */
export default function speech(api: Hono) {
  api.post('/speech/recognize', async (c) => {
    const { audio_base64: audio, consultationId } = await c.req.json<Record<string, unknown>>()
    if (typeof audio !== 'string') return refuse.invalid('audio_base64')
    const one = consultationId
      ? (consultationById(consultationId) ?? refuse(404, '对话不存在或已删除'))
      : undefined
    if (one) mine(c, one.doctor_id)
    else whoIsCalling(c)
    await pause(400)
    const said = () =>
      one ? (nextLine(one) ?? '您还有什么想问我的吗？') : DICTATED[dictated++ % DICTATED.length]
    return reply<SpeechRecognitionReply>(c, { success: true, text: isSilent(audio) ? '' : said() })
  })

  api.post('/speech/synthesize', async (c) => {
    whoIsCalling(c)
    const { text, gender } = await c.req.json<Record<string, unknown>>()
    if (typeof text !== 'string' || !text.trim()) return refuse.invalid('text')
    if (text.length > LONGEST) return refuse(400, `一次最多合成 ${LONGEST} 个字`)
    await pause(300)
    return reply<SpeechSynthesisReply>(c, {
      success: true,
      audio_base64: murmur(text, gender === '男' ? 130 : 210).toString('base64'),
      content_type: 'audio/wav',
    })
  })
}
