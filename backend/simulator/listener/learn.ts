import { gramsOf, SIZE } from './likeness'

/** Lines that mean the same, and where they stand: those beside them mean something else. */
export interface Group {
  lines: readonly string[]
  place: string
}

const ROUNDS = 20
/** Groups that are told apart at a time. */
const BATCH = 64
const SHARPNESS = 12
const STEP = 0.08
/** How many of a line's grams are looked at each time, so that no single one decides. */
const KEPT = 0.85
/** Lines in which a gram must stand, by its length. */
const LEAST = [0, 2, 8, 40]

/** The same numbers on every machine. */
function dice(seed: number) {
  let state = seed
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    return state / 4294967296
  }
}

/** One line of a batch: its grams, the direction it points in and where it is pulled. */
interface Point {
  grams: readonly number[]
  length: number
  at: Float32Array
  pull: Float32Array
}

/**
 * Finds for every gram the numbers by which lines of one group come close to each other and away from their
 * neighbours; a line stands for the sum of its grams.
 */
export function learn(groups: readonly Group[], rounds = ROUNDS) {
  const roll = dice(7)
  const grams = new Map(groups.flatMap(({ lines }) => lines.map((line) => [line, [...gramsOf(line)]])))
  const counts = new Map<string, number>()
  for (const found of grams.values()) for (const gram of found) counts.set(gram, (counts.get(gram) ?? 0) + 1)
  const names = [...counts]
    .filter(([gram, count]) => count >= (LEAST[gram.length] ?? 2))
    .map(([gram]) => gram)
  const places = new Map(names.map((gram, index) => [gram, index]))
  const known = new Map(
    [...grams].map(([line, found]) => [line, found.flatMap((gram) => places.get(gram) ?? [])]),
  )
  const values = new Float32Array(names.length * SIZE)
  names.forEach((gram, index) => {
    const rare = Math.log(grams.size / counts.get(gram)!) / 10
    for (let at = 0; at < SIZE; at++) values[index * SIZE + at] = (roll() + roll() + roll() - 1.5) * rare
  })
  const steps = new Float32Array(values.length).fill(1e-6)

  const points = Array.from({ length: 2 * BATCH }, (): Point => ({
    grams: [],
    length: 1,
    at: new Float32Array(SIZE),
    pull: new Float32Array(SIZE),
  }))
  const place = (point: Point, line: string) => {
    const { at } = point
    point.grams = known.get(line)!.filter(() => roll() < KEPT)
    point.pull.fill(0)
    at.fill(0)
    for (const gram of point.grams)
      for (let from = gram * SIZE, index = 0; index < SIZE; index++) at[index]! += values[from + index]!
    let sum = 0
    for (let index = 0; index < SIZE; index++) sum += at[index]! * at[index]!
    point.length = Math.sqrt(sum) || 1
    for (let index = 0; index < SIZE; index++) at[index]! /= point.length
  }
  const move = ({ grams: own, length, at, pull }: Point) => {
    let along = 0
    for (let index = 0; index < SIZE; index++) along += pull[index]! * at[index]!
    for (let index = 0; index < SIZE; index++) pull[index] = (pull[index]! - along * at[index]!) / length
    for (const gram of own)
      for (let to = gram * SIZE, index = 0; index < SIZE; index++) {
        const step = pull[index]!
        const sum = (steps[to + index]! += step * step)
        values[to + index]! -= (STEP * step) / Math.sqrt(sum)
      }
  }
  const likes = new Float32Array(BATCH)
  const tellApart = (batch: readonly Group[]) => {
    const size = batch.length
    batch.forEach(({ lines }, row) => {
      const one = Math.floor(roll() * lines.length)
      const other = (one + 1 + Math.floor(roll() * (lines.length - 1))) % lines.length
      place(points[row]!, lines[one]!)
      place(points[BATCH + row]!, lines[other]!)
    })
    for (let row = 0; row < size; row++) {
      const { at, pull } = points[row]!
      let all = 0
      for (let column = 0; column < size; column++) {
        const other = points[BATCH + column]!.at
        let like = 0
        for (let index = 0; index < SIZE; index++) like += at[index]! * other[index]!
        all += likes[column] = Math.exp(SHARPNESS * (like - 1))
      }
      for (let column = 0; column < size; column++) {
        const force = SHARPNESS * (likes[column]! / all - (row === column ? 1 : 0))
        if (Math.abs(force) < 0.002) continue
        const other = points[BATCH + column]!
        for (let index = 0; index < SIZE; index++) {
          pull[index]! += force * other.at[index]!
          other.pull[index]! += force * at[index]!
        }
      }
    }
    for (let row = 0; row < size; row++) {
      move(points[row]!)
      move(points[BATCH + row]!)
    }
  }

  const shuffled = <T>(list: readonly T[]) =>
    list
      .map((one) => [roll(), one] as const)
      .sort(([a], [b]) => a - b)
      .map(([, one]) => one)
  const neighbours = new Map<string, Group[]>()
  for (const group of groups)
    if (group.lines.length > 1) neighbours.set(group.place, [...(neighbours.get(group.place) ?? []), group])
  for (let round = 0; round < rounds; round++) {
    const batches = [...neighbours.values()].flatMap((list) => {
      const mixed = shuffled(list)
      const count = Math.ceil(list.length / BATCH)
      return Array.from({ length: count }, (_, part) => mixed.filter((__, index) => index % count === part))
    })
    shuffled(batches).forEach(tellApart)
  }

  /** As text: a gram, and its numbers as bytes. */
  const largest = values.reduce((most, one) => Math.max(most, Math.abs(one)), 0)
  return names
    .map((gram, index) => {
      const row = values.subarray(index * SIZE, (index + 1) * SIZE)
      const bytes = Int8Array.from(row, (one) => Math.round((127 * one) / largest))
      return `${gram} ${Buffer.from(bytes.buffer).toString('base64')}\n`
    })
    .join('')
}
