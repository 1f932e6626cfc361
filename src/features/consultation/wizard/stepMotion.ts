export const STEPS = 5

let last = 0

/** Where the bar was and from which side the page comes, so that the steps feel like one way. */
export function useStepMotion(step: number) {
  const before = Math.abs(step - last) > 1 ? step - 1 : last
  last = step
  return {
    from: `${(before / STEPS) * 100}%`,
    shift: `${Math.sign(step - before) * 1.25}rem`,
  }
}
