import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { formed, plain } from './plain'
import { tellingWords } from './words'

/** How many numbers stand for a line. */
export const SIZE = 128

/** What a line is made of: letters, pairs and threes of them, known words and what they speak for. */
export function gramsOf(text: string) {
  const words = plain(text).replace(/[^一-鿿a-z0-9]/g, '')
  const letters = ['^', ...formed(words), '$']
  const grams = new Set(letters.slice(1, -1))
  for (let at = 0; at < letters.length - 1; at++) {
    grams.add(letters.slice(at, at + 2).join(''))
    if (at < letters.length - 2) grams.add(letters.slice(at, at + 3).join(''))
  }
  for (const word of tellingWords(words)) grams.add(word)
  return grams
}

function lengthOf(numbers: ArrayLike<number>) {
  let sum = 0
  for (let at = 0; at < SIZE; at++) sum += numbers[at]! * numbers[at]!
  return Math.sqrt(sum)
}

/** The numbers of each gram, one after the other, and how much it says: the longer, the more. */
interface Table {
  places: ReadonlyMap<string, number>
  numbers: Int8Array
  weights: Float32Array
}
function tableIn(text: string): Table {
  const lines = text.split('\n').filter(Boolean)
  const places = new Map<string, number>()
  const numbers = new Int8Array(lines.length * SIZE)
  const weights = new Float32Array(lines.length)
  lines.forEach((line, place) => {
    const mark = line.indexOf(' ')
    const own = Buffer.from(line.slice(mark + 1), 'base64')
    places.set(line.slice(0, mark), place)
    numbers.set(new Int8Array(own.buffer, own.byteOffset, SIZE), place * SIZE)
    weights[place] = lengthOf(numbers.subarray(place * SIZE))
  })
  return { places, numbers, weights }
}

let learnt: Table | undefined
/** Read before the first line is heard. */
const known = () =>
  (learnt ??= tableIn(readFileSync(join(import.meta.dirname, '../talk/likeness.txt'), 'utf8')))

/** Where a line stands: lines that mean the same stand close together. */
export interface Meaning {
  at: Float32Array
  /** The places of its grams, in order. */
  grams: Int32Array
}

export function meaningOf(text: string): Meaning {
  const { places, numbers } = known()
  const found: number[] = []
  for (const gram of gramsOf(text)) {
    const place = places.get(gram)
    if (place !== undefined) found.push(place)
  }
  const grams = Int32Array.from(found).sort()
  const sum = new Float32Array(SIZE)
  for (const gram of grams)
    for (let index = 0, from = gram * SIZE; index < SIZE; index++) sum[index]! += numbers[from + index]!
  return { at: unit(sum), grams }
}

export function unit(sum: Float32Array) {
  const length = lengthOf(sum) || 1
  for (let index = 0; index < SIZE; index++) sum[index]! /= length
  return sum
}

/** How much two lines mean the same, at most 1. */
export function likeness(one: Float32Array, other: Float32Array) {
  let sum = 0
  for (let index = 0; index < SIZE; index++) sum += one[index]! * other[index]!
  return sum
}

/** How much some grams say. */
export const weigh = (grams: Int32Array) => {
  const { weights } = known()
  return grams.reduce((sum, gram) => sum + weights[gram]!, 0)
}

/** How much of what two lines say they say in the same letters. */
export function shared({ grams: one }: Meaning, { grams: other }: Meaning) {
  const { weights } = known()
  let own = 0
  let others = 0
  let same = 0
  for (const gram of one) own += weights[gram]!
  for (const gram of other) others += weights[gram]!
  for (let left = 0, right = 0; left < one.length && right < other.length;)
    if (one[left] === other[right]) {
      same += weights[one[left]!]!
      left++
      right++
    } else if (one[left]! < other[right]!) left++
    else right++
  return { part: same / (own || 1), both: (2 * same) / (own + others || 1) }
}
