export interface ScaleItem {
  key?: string
  label: string
  /** Several options may be chosen. */
  multi?: boolean
  options?: { label: string; score?: number }[]
}

/** The position of the chosen option; all of them, in the order chosen, where several may be. */
export type ScaleChoice = number | number[]

type Choices = readonly (ScaleChoice | undefined)[]

export const chosenOf = (choice: ScaleChoice | undefined) => [choice ?? []].flat()

/** What the chosen options come to, and the most that could be reached. */
export function scaleScore(items: readonly ScaleItem[], choices: Choices) {
  const sum = (scores: number[]) => scores.reduce((all, one) => all + one, 0)
  const scores = items.map(({ options = [] }) => options.map(({ score }) => Number(score) || 0))
  return {
    total: sum(scores.flatMap((own, index) => chosenOf(choices[index]).map((option) => own[option] ?? 0))),
    most: sum(
      scores.map((own, index) => {
        if (items[index]?.multi) return sum(own.filter((score) => score > 0))
        return own.length ? Math.max(...own) : 0
      }),
    ),
  }
}
