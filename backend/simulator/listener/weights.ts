import { hash } from '../dice'

export type Traits = ReadonlyMap<string, number>
export interface Lesson {
  traits: Traits
  label: string
}

const ROUNDS = 3
/** How much one line may change a weight. */
const STEP = 0.15

/**
 * How strongly each trait speaks for each label. Cues begin with a weight for their own meaning; then
 * every line that would be taken for something else corrects the weights a little, in a fixed order.
 */
export class Weights {
  readonly labels: readonly string[]
  private readonly rows = new Map<string, Float32Array>()

  constructor(lessons: readonly Lesson[], own: (trait: string) => string | null) {
    this.labels = [...new Set(lessons.map(({ label }) => label))]
    const places = new Map(this.labels.map((label, index) => [label, index]))
    const size = this.labels.length
    const sums = new Map<string, Float32Array>()
    for (const { traits } of lessons)
      for (const trait of traits.keys()) {
        if (this.rows.has(trait)) continue
        const row = new Float32Array(size)
        const place = places.get(own(trait) ?? '')
        if (place !== undefined) row[place] = 1.5
        this.rows.set(trait, row)
        sums.set(trait, new Float32Array(size))
      }
    const taught = lessons.map(({ traits, label }) => ({
      label: places.get(label)!,
      traits: [...traits].map(([trait, value]) => [this.rows.get(trait)!, sums.get(trait)!, value] as const),
      length: [...traits.values()].reduce((sum, value) => sum + value * value, 0),
      place: hash([...traits.keys()].join(' ')),
    }))
    // A mixed order that one more line hardly changes.
    taught.sort((one, other) => one.place - other.place)
    const scores = new Float32Array(size)
    let time = 0
    for (let round = 0; round < ROUNDS; round++)
      for (let turn = 0; turn < taught.length; turn++) {
        time++
        const { label, traits, length } = taught[turn]!
        scores.fill(0)
        for (const [row, , value] of traits)
          for (let place = 0; place < size; place++) scores[place]! += value * row[place]!
        let rival = -1
        for (let place = 0; place < size; place++)
          if (place !== label && (rival < 0 || scores[place]! > scores[rival]!)) rival = place
        const lacking = 1 - scores[label]! + (scores[rival] ?? 0)
        if (lacking <= 0 || rival < 0) continue
        const step = Math.min(STEP, lacking / (2 * length))
        for (const [row, sum, value] of traits) {
          row[label]! += step * value
          row[rival]! -= step * value
          sum[label]! += time * step * value
          sum[rival]! -= time * step * value
        }
      }
    // The middle of all corrections is steadier than the last one.
    for (const [trait, row] of this.rows) {
      const sum = sums.get(trait)!
      for (let place = 0; place < size; place++) row[place]! -= sum[place]! / time
    }
  }

  /** What speaks for each label, the strongest first. */
  judge(traits: Traits) {
    const scores = new Float32Array(this.labels.length)
    for (const [trait, value] of traits) {
      const row = this.rows.get(trait)
      if (row) for (let place = 0; place < row.length; place++) scores[place]! += value * row[place]!
    }
    return this.labels
      .map((label, place) => ({ label, score: scores[place]! }))
      .sort((a, b) => b.score - a.score)
  }
}
