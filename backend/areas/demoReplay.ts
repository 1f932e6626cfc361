/*
 * Plays a model conversation for a consultation that has ended, one message at a time. `newReplay`
 * fixes the student's steps and the opening line, `nextTurn` derives the next message from those
 * already there, and `isDone` tells when the last step has been answered. A replay is stored under
 * the id of its consultation and must exist before the stream route can continue it. Making one
 * counts as a use for the day; playing it does not.
 */
import type { Context, Hono } from 'hono'
import type { DemoReplayMessage, DemoReplayRecord, DemoReplayReply } from '@/api/demoReplay'
import { LIN, midnight, nextId, now, refuse, reply, signedIn, speak, sse, table } from '../core'
import { caseOf, consultationById, patientOf, type Consultation } from '../model/consultations'
import { chosen, lessonOf, type Step } from '../model/lessons'
import { privilege } from '../model/privileges'
import { consultationIds } from '../seed/ids'
import { answers } from '../simulator/encounter'
import { scenarioOf } from '../simulator/scenarios'

interface Replay {
  /** The consultation it belongs to. */
  id: string
  user_id: string
  /**
   * The student's lines in playing order, settled when the replay is made. Their number is the
   * number of rounds.
   */
  steps: Step[]
  /**
   * Starts with the counterpart's opening, after which student and counterpart take turns.
   */
  messages: DemoReplayMessage[]
  analysis: { strengths: string[]; gaps: string[] }
}

const BASE = 6
/**
 * Multiplied with `BASE` and rounded, these give the number of steps asked of `chosen`: 4.8
 * becomes 5 for easy, normal stays 6, and 8.4 becomes 8 for hard.
 */
const FACTORS = { easy: 0.8, normal: 1, hard: 1.4 }
const MOST_SHOWN = 5

/** The replays that were prepared, as what they cost of the day's uses. */
const uses = table<{ id: string; user_id: string; at: string }>('demoReplayUses', () => [])
const accessOf = privilege('demo_replay', {
  free: 1,
  member: 10,
  used: (userId) =>
    uses.all().filter((one) => one.user_id === userId && Date.parse(one.at) >= midnight()).length,
})

const difficultyOf = (one: Consultation) => patientOf(one).difficulty

function newReplay(one: Consultation): Replay {
  const { opening, steps, strengths, gaps } = lessonOf(one)
  return {
    id: one.id,
    user_id: one.doctor_id,
    steps: chosen(steps, Math.round(BASE * FACTORS[difficultyOf(one)])),
    messages: [{ role: 'counterpart', content: opening, seeded: true }],
    analysis: { strengths: strengths.slice(0, MOST_SHOWN), gaps: gaps.slice(0, MOST_SHOWN) },
  }
}

/** The next turn: the model's line, or the answer to it. */
function nextTurn(one: Consultation, { steps, messages }: Replay): DemoReplayMessage {
  // The number of student lines so far is also the index of the next step. After the last step
  // there is none, so this must not be called once `isDone` holds.
  const said = messages.flatMap(({ role, content }) => (role === 'student' ? [content] : []))
  if (messages.at(-1)?.role !== 'student') {
    const { line, note } = steps[said.length]!
    return { role: 'student', content: line, coach_note: note }
  }
  // The answers are worked out from the student's whole side of the talk, and the last one belongs
  // to the line just said.
  const heard = answers(caseOf(one), patientOf(one), one.scenario_type, said)
  return { role: 'counterpart', content: heard.at(-1) ?? '' }
}

/**
 * Counting student lines is not enough: the last of them must also have its answer.
 */
const isDone = ({ steps, messages }: Replay) =>
  messages.at(-1)?.role === 'counterpart' &&
  messages.filter(({ role }) => role === 'student').length === steps.length

const closingNotes = ({ steps }: Replay) => {
  // Steps marked as missed take precedence; if there are none, the first steps of the lesson
  // supply the notes.
  const missed = steps.filter((step) => step.missed)
  return (missed.length ? missed : steps).slice(0, MOST_SHOWN).map(({ note }) => note)
}

/** One finished and one that stopped half-way. */
const replays = table<Replay>('demoReplays', () =>
  consultationIds.slice(0, 2).flatMap((id, half) => {
    const one = consultationById(id)
    if (!one || one.doctor_id !== LIN || one.status === 'in_progress') return []
    const replay = newReplay(one)
    // Each step takes two turns. With six steps the first replay runs all 12 turns and is done,
    // while the second stops after 6, that is after three rounds.
    const turns = half ? replay.steps.length : replay.steps.length * 2
    for (let turn = 0; turn < turns; turn++) replay.messages.push(nextTurn(one, replay))
    return [replay]
  }),
)

function shown(one: Consultation, replay: Replay): DemoReplayRecord {
  const { name, studentRole, counterpartRole } = scenarioOf(one.scenario_type)
  const difficulty = difficultyOf(one)
  const done = isDone(replay)
  return {
    status: done ? 'done' : 'running',
    messages: replay.messages,
    closing_notes: done ? closingNotes(replay) : [],
    analysis: replay.analysis,
    rounds_basis: { base: BASE, difficulty, factor: FACTORS[difficulty] },
    target_rounds: replay.steps.length,
    scenario_name: name,
    student_role: studentRole,
    counterpart_role: counterpartRole,
  }
}

async function finished(c: Context) {
  const user = signedIn(c)
  const { consultation_id } = await c.req.json<{ consultation_id?: unknown }>()
  const one = consultationById(consultation_id)
  // A talk that does not exist and one that belongs to somebody else get the same answer.
  if (one?.doctor_id !== user.id) return refuse(404, '对话不存在或已删除')
  return one.status === 'in_progress' ? refuse(400, '对话结束后才能观看示教') : { one, user }
}

export default function area(api: Hono) {
  const make = ({ one, user }: Awaited<ReturnType<typeof finished>>) => {
    const { allowed, is_vip } = accessOf(user)
    if (!allowed) {
      const used = is_vip
        ? '今日「AI帮答」次数已用完，明天再来'
        : '今日「AI帮答」次数已用完，明天再来或开通会员提升额度'
      refuse.quota(used, 'demo_replay')
    }
    // The use is recorded in its own table, since `put` replaces the earlier replay of this
    // consultation and a count of replays would miss regenerated ones.
    uses.add({ id: nextId('dr'), user_id: user.id, at: now() })
    return replays.put(newReplay(one))
  }

  api.post('/consultation/demo-replay/prepare', async (c) => {
    const asked = await finished(c)
    // An existing replay is returned as it stands, with its progress, and costs no use.
    const replay = replays.get(asked.one.id) ?? make(asked)
    return reply<DemoReplayReply>(c, { replay: shown(asked.one, replay) })
  })

  api.post('/consultation/demo-replay/regenerate', async (c) => {
    const asked = await finished(c)
    return reply<DemoReplayReply>(c, { replay: shown(asked.one, make(asked)) })
  })

  api.post('/consultation/demo-replay/next/stream', async (c) => {
    const { one } = await finished(c)
    const replay = replays.get(one.id) ?? refuse(404, '示教内容不存在，请重新加载')
    if (isDone(replay)) return refuse(400, '示教已经完成')
    const message = nextTurn(one, replay)
    return sse(c, (send) =>
      speak(send, message.content, () => {
        // The message is stored in the callback given to `speak`, not when it is computed above.
        // Whether the replay is finished is then read from the changed row, so it takes this
        // message into account.
        const played = replays.change(one.id, ({ messages }) => messages.push(message))
        const done = isDone(played)
        return { message, finished: done, closing_notes: done ? closingNotes(played) : [] }
      }),
    )
  })
}
