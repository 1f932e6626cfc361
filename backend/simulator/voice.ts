import type { Patient } from './case'
import { hash } from './dice'
import { ASIDES, MOODS, UNSURE } from './manner'
import { sentencesOf } from './wording'

/** The way one person talks: worries that slip out, digressions, dates that are no longer certain. */
export class Voice {
  private moods = 0
  private asides = 0
  private doubts = 0

  constructor(private readonly patient: Patient) {}

  /** Puts an answer into this person's words. Somebody comforted worries less aloud. */
  speak(talk: string, turn: number, { answered = false, comforted = false, focused = false }) {
    const { comm_style, emotion, id, age } = this.patient
    const moods = MOODS[emotion]
    const moody = answered && turn > 1 && (turn + hash(id)) % (comforted ? 6 : 3) === 0
    const mood =
      moody && this.moods < moods.length && !talk.endsWith('？')
        ? moods[(hash(id) + this.moods++) % moods.length]
        : ''
    const chatty = comm_style === 'verbose' && answered && !mood && !focused && turn % 3 === 0
    const asides = age < 48 ? ASIDES.young : ASIDES.old
    const aside =
      chatty && this.asides < asides.length ? (asides[(hash(id) + this.asides++) % asides.length] ?? '') : ''
    const unsure = comm_style === 'elderly_vague' && /^[一二三四五六七八九十两半几昨前上今早]/.test(talk)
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
  times = (text: string) => Math.min(...sentencesOf(text).map((one) => this.sentences.get(one)?.times ?? 0))
  during = (text: string, turn: number) =>
    sentencesOf(text).some((one) => this.sentences.get(one)?.turn === turn)
}
