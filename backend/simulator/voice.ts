import type { Emotion, Patient } from './case'
import { hash } from './dice'
import { ASIDES, FEARS, MOODS, UNSURE } from './manner'
import type { Facet } from './topics'
import { sentencesOf } from './wording'

/** Starts with a number or a time: what somebody plays down or is unsure of. */
const COUNTED = /^(\d|[一二三四五六七八九十两半几]|昨|前[天年些]|上个?(礼拜|月|周)|今[天早])/

/** What an answer is about, as far as the way it is said depends on that. */
export interface Told {
  side?: Facet | undefined
  /** A complaint of this patient's, not a fact of his life. */
  symptom: boolean
  absent: boolean
}

/** The way one person talks: a mood that sympathy and bad news move by a step, digressions, doubts about dates. */
export class Voice {
  private readonly worries: string[]
  private asides = 0
  private doubts = 0
  private quiet = 0
  private tension: number

  constructor(private readonly patient: Patient) {
    const { emotion, id } = patient
    this.tension = emotion === 'calm' ? 0 : 2
    const moods = MOODS[emotion]
    const from = moods.length ? hash(id) % moods.length : 0
    this.worries = [...moods.slice(from), ...moods.slice(0, from)]
  }

  move(step: -1 | 1) {
    if (this.patient.emotion !== 'calm') this.tension = Math.max(0, Math.min(3, this.tension + step))
  }

  /** Nothing of the mood is left: whoever is at ease tells everything. */
  get atEase() {
    return !this.tension
  }
  private is = (emotion: Emotion) => this.patient.emotion === emotion && !this.atEase

  /** How many sentences of an answer come out at once. */
  sentences(usual: number) {
    return this.is('irritable') || this.is('depressed') ? 1 : usual
  }

  /** One answer in this person's mood. */
  colour(text: string, { side, symptom, absent }: Told) {
    if (!text || absent) return text
    if (this.is('denial')) {
      if (side === 'severity') return `还行，能扛。硬要说的话，${text}`
      if (COUNTED.test(text)) return `也就${text}`
      return symptom && !side && text.length > 3 ? `也没多大事，就是${text}` : text
    }
    if (this.is('depressed')) return text.startsWith('…') ? text : `……${text}`
    if (this.is('fearful') && side && FEARS[side] && !/^[没不]/.test(text) && this.quiet++ % 2 === 0)
      return text + FEARS[side]
    return text
  }

  /** The whole reply: dates that are no longer certain, a worry that slips out, a digression. */
  speak(talk: string, turn: number, { answered = false, focused = false }) {
    const { comm_style, age } = this.patient
    const worried = answered && turn > 1 && this.tension > 0 && turn % (5 - this.tension) === 0
    const mood = worried && !talk.endsWith('？') ? (this.worries.shift() ?? '') : ''
    const chatty = comm_style === 'verbose' && answered && !mood && !focused && turn % 3 === 0
    const asides = age < 48 ? ASIDES.young : ASIDES.old
    const aside =
      chatty && this.asides < asides.length
        ? (asides[(hash(this.patient.id) + this.asides++) % asides.length] ?? '')
        : ''
    const unsure = comm_style === 'elderly_vague' && COUNTED.test(talk)
    const doubt = unsure ? (UNSURE[this.doubts++ % UNSURE.length] ?? '') : ''
    return `${doubt}${talk}${mood}${aside}`
  }
}

/** What has been said so far, sentence by sentence. */
export class Said {
  private readonly sentences = new Map<string, { times: number; turn: number }>()

  get nothing() {
    return !this.sentences.size
  }

  note(text: string, turn: number) {
    for (const one of sentencesOf(text))
      this.sentences.set(one, { times: (this.sentences.get(one)?.times ?? 0) + 1, turn })
  }

  known = (text: string) => sentencesOf(text).every((one) => this.sentences.has(one))
  during = (text: string, turn: number) =>
    sentencesOf(text).some((one) => this.sentences.get(one)?.turn === turn)
}
