import { meet } from './counterpart'
import { fullness, listed, points, share, summed, type Encounter, type EvaluationData } from './marks'

/** Where the trainee tells and the other side asks. */
export function scoreReport({ file, patient, scenario, lines }: Encounter): EvaluationData {
  const talk = meet(
    file,
    patient,
    scenario,
    lines.map(({ content }) => content),
  )
  const items = talk?.script.items ?? []
  const turns = (talk?.turns ?? []).filter((_, index) => !lines[index]?.guided)
  const told = turns.flatMap((turn) => turn.told)
  const missed = items.map(({ label }) => label).filter((label) => !told.includes(label))
  const order = told.map((label) => items.findIndex((item) => item.label === label))
  const jumps = order.filter((place, index) => index > 0 && place < (order[index - 1] ?? 0)).length
  const idle = turns.filter((turn) => !turn.told.length).length
  const unclear = turns.filter(({ notUnderstood }) => notUnderstood).length
  const comforted = turns.some(({ heard }) => heard.acts.includes('comfort'))
  const rude = turns.some(({ heard }) => heard.acts.includes('rude'))
  const layman = talk?.script.layman ?? false
  const covered = share(told.length, items.length)

  const dimensions = {
    information_completeness: {
      name: '要点完整性',
      weight: 0.45,
      score: points(100 * covered),
      comment: missed.length
        ? `讲到 ${told.length}/${items.length} 个要点，漏了${listed(missed)}。`
        : '该讲的要点都讲到了。',
    },
    logical_flow: {
      name: '条理性',
      weight: 0.25,
      score: points((95 - jumps * 8 - idle * 5) * fullness(told.length)),
      comment:
        told.length < 3
          ? '讲得太少，还看不出条理。'
          : jumps > 1
            ? '内容有些跳跃，先列提纲再开口会更顺。'
            : '由重到轻，条理清楚。',
    },
    communication: {
      name: layman ? '沟通与共情' : '表达与应答',
      weight: 0.3,
      score: points(
        (layman ? 66 : 82) * fullness(told.length) +
          (layman && comforted ? 22 : 0) +
          (layman ? 8 : 10) * fullness(told.length) -
          unclear * 9 -
          idle * 3 -
          (rude ? 45 : 0),
      ),
      comment: layman
        ? `${comforted ? '照顾到了对方的情绪' : '对方着急时可以先安抚一句'}${unclear ? `，有 ${unclear} 处术语没有解释` : '，话说得通俗'}。`
        : !told.length
          ? '还没有把病人的情况讲出来。'
          : idle > 2
            ? '有几次没有正面回答对方的提问。'
            : '对方的追问都能接住。',
    },
  }
  return {
    ...summed(dimensions),
    strengths: [
      ...(covered >= 0.8 ? ['重点信息交代得完整'] : told.length ? [`讲清了${listed(told)}`] : []),
      ...(layman && comforted ? ['能体会对方的心情'] : []),
      ...(jumps <= 1 && told.length > 3 ? ['叙述有条理'] : []),
    ],
    key_issues: [
      ...(missed.length ? [`补上${listed(missed)}`] : []),
      ...(unclear ? ['换成对方听得懂的话，比如打个比方'] : []),
      ...(layman && !comforted ? ['先回应情绪，再讲道理'] : []),
    ],
  }
}
