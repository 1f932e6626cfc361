/*
 * Turns a talk with relatives or colleagues into a review: remarks on each line, gaps with
 * suggested wording, and closing advice. The whole talk goes through `meet` first and its turns
 * are paired with the lines by index; guided lines are dropped only afterwards, so they shape the
 * talk but earn nothing. Script items that no remaining turn told become gaps. Without a talk
 * there are no items, and the total is 0.
 */
import { meet } from '../../simulator/counterpart'
import type { Item } from '../../simulator/scripts'
import { caseOf, linesOf, patientOf, type Consultation } from '../consultations'
import { telling } from '../lessons'
import { credit, unclearWord, type Gap, type Reading, type Turn } from './reading'
import { reasonToTell } from './reasons'

/** A talk in which the trainee tells, with relatives or colleagues. */
export function readReport(one: Consultation): Reading {
  const [file, patient] = [caseOf(one), patientOf(one)]
  const lines = linesOf(one)
  const said = lines.map(({ content }) => content)
  const talk = meet(file, patient, one.scenario_type, said)
  const items = talk?.script.items ?? []
  // The question is the first sentence ending in ？ of the previous reply: “好的。什么时候出院？要手术吗？” gives
  // “什么时候出院？”. The first turn has no previous reply and looks in the opening instead.
  const all = (talk?.turns ?? []).map((turn, index) => ({
    ...turn,
    line: lines[index],
    /** What the other side had just asked. */
    question: /[^。！？]+？/.exec(talk?.turns[index - 1]?.reply ?? talk?.script.opening ?? '')?.[0],
  }))
  const own = all.filter(({ line }) => !line?.guided)
  const placeOf = (label: string) => items.findIndex((item) => item.label === label)
  const told = new Set(own.flatMap((turn) => turn.told))

  /** What a line adds to something that had been told before. */
  const addedBy = (line = '') =>
    [...(talk?.texts ?? [])].flatMap(([label, texts]) =>
      texts.some((text) => text.length > 3 && line.includes(text)) ? [{ label }] : [],
    )

  const turns = own.map((turn): Turn => ({
    line: turn.line?.content ?? '',
    good: [
      ...(turn.told.length
        ? credit(
            '讲清了',
            turn.told.map((label) => ({ label })),
          )
        : credit('又补充了', addedBy(turn.line?.content))),
      ...(turn.comforted ? ['先照顾了对方的情绪，后面的话才听得进去'] : []),
    ],
    improve: [
      ...(turn.rude ? ['这句话会伤到对方，再急也要好好说'] : []),
      ...(turn.notUnderstood ? [`对方没听懂「${unclearWord(turn.reply)}」，打个比方或者换成平常的话`] : []),
      ...(turn.evaded && turn.question ? [`对方刚问：“${turn.question}”先回答，再接着讲`] : []),
    ],
  }))
  const gapOf = (item: Item): Gap => {
    // A gap goes after the last turn that told an item standing earlier in the script. With items
    // A, B, C and turns telling A then C, a missing B gets 0, since C comes later. A missing A
    // finds nothing, and -1 is raised to 0.
    const before = own.findLastIndex((turn) =>
      turn.told.some((label) => placeOf(label) < placeOf(item.label)),
    )
    return {
      label: item.label,
      why: reasonToTell(item.by),
      // what only this case asks for has no usual wording
      ...(item.by.length ? { words: telling(file, item) } : {}),
      after: Math.max(0, before),
    }
  }
  const order = own.flatMap((turn) => turn.told)
  const layman = talk?.script.layman
  return {
    turns,
    verb: '说到',
    points: '要点',
    total: items.length,
    gaps: items.filter(({ label }) => !told.has(label)).map(gapOf),
    suggestions: [
      ...(layman && !own.some((turn) => turn.comforted) ? ['先回应对方的情绪，再讲道理'] : []),
      ...(items.some(({ by }) => by.includes('?repeat'))
        ? []
        : layman
          ? ['讲完请对方用自己的话复述一遍，才知道他听懂了多少']
          : ['结尾用一句话说清你希望对方做什么、什么时候做']),
    ],
    comparison: [
      `标准的顺序是：${items.map(({ label }) => label).join(' → ')}。`,
      order.length ? `你讲的是：${order.join(' → ')}。` : '这次还没有讲到要点。',
    ].join(''),
    habits: [
      ...(own.some((turn) => turn.evaded) ? ['先回答再往下讲'] : []),
      ...(own.some((turn) => turn.notUnderstood) ? ['把术语说成平常话'] : []),
    ],
  }
}
