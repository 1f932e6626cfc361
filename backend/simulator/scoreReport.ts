/*
 * Scores encounters in which the trainee presents and the other side listens. The whole
 * conversation is replayed through meet, and the points on its script are compared with those the
 * trainee got across. Coverage, order and manners become three sides with weights that add up to
 * 1, and reported builds the result from them.
 */
import { meet } from './counterpart'
import { fullness, listed, share, type Encounter, type EvaluationData } from './marks'
import { reported, type Judged } from './scoreParts'

/** Where the trainee tells and the other side asks. */
export function scoreReport({ file, patient, scenario, lines }: Encounter): EvaluationData {
  // Guided lines go in too, since the talk is replayed as it happened; they are taken out of the
  // turns afterwards.
  const talk = meet(
    file,
    patient,
    scenario,
    lines.map(({ content }) => content),
  )
  const items = talk?.script.items ?? []
  // Turns and lines are matched by position, so this has to filter the complete list of turns. A
  // point told only in a guided turn ends up among the missed.
  const turns = (talk?.turns ?? []).filter((_, index) => !lines[index]?.guided)
  const told = turns.flatMap((turn) => turn.told)
  const missed = items.map(({ label }) => label).filter((label) => !told.includes(label))
  const order = told.map((label) => items.findIndex((item) => item.label === label))
  // Any step back in the script counts here, unlike in an interview: the places 0, 2, 1, 3 contain
  // one jump.
  const jumps = order.filter((place, index) => index > 0 && place < (order[index - 1] ?? 0)).length
  const evaded = turns.filter((turn) => turn.evaded).length
  const unclear = turns.filter(({ notUnderstood }) => notUnderstood).length
  const comforted = turns.some((turn) => turn.comforted)
  const rude = turns.some((turn) => turn.rude)
  const layman = talk?.script.layman ?? false
  const full = fullness(told.length)
  // One jump is forgiven, in the remark as in the marks below.
  const clear = told.length > 2 && jumps < 2

  const completeness: Judged = {
    name: '要点完整性',
    weight: 0.45,
    score: 100 * share(told.length, items.length),
    good: told.length ? [missed.length ? `讲清了${listed(told)}` : '该讲的要点都讲到了'] : [],
    missing: missed.length ? [[`漏了${listed(missed)}`, `补上${listed(missed)}`]] : [],
  }
  // The first jump is free and each further one costs 12, so three jumps give 97 - 24 = 73 before
  // scaling.
  const flow: Judged = {
    name: '条理性',
    weight: 0.25,
    score: (97 - Math.max(0, jumps - 1) * 12) * full,
    good: clear ? ['先后有序，条理清楚'] : [],
    missing: clear
      ? []
      : told.length < 3
        ? [['讲得太少，还看不出条理', '先列个提纲，再一条一条讲']]
        : [[`有 ${jumps} 处讲到后面又折回前面`, '先列个提纲，按顺序讲']],
  }
  // Only a layman has to be comforted; leaving that out lowers the base from 98 to 76.
  const manners: Judged = {
    name: layman ? '沟通与共情' : '表达与应答',
    weight: 0.3,
    score: (layman && !comforted ? 76 : 98) * full - unclear * 9 - evaded * 6 - (rude ? 45 : 0),
    good: [
      ...(layman && comforted ? ['照顾到了对方的情绪'] : []),
      ...(told.length > 2 && !evaded ? ['对方的提问都接住了'] : []),
    ],
    missing: [
      ...(rude ? [['对对方说了重话', '再着急也要好好说话'] as const] : []),
      ...(layman && !comforted ? [['对方着急时没有安抚', '先回应情绪，再讲道理'] as const] : []),
      ...(unclear ? [[`有 ${unclear} 处术语没有解释`, '换成对方听得懂的话，比如打个比方'] as const] : []),
      ...(evaded ? [[`有 ${evaded} 次没有回答对方的提问`, '先回答对方问的，再接着讲'] as const] : []),
    ],
  }
  return reported({ information_completeness: completeness, logical_flow: flow, communication: manners })
}
