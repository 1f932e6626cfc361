/*
 * Gives a person's competence profile and the diagnosis drawn from their training. The profile
 * route only reads a stored diagnosis and says whether newer work exists; the two posting routes
 * go through think, which makes and stores one. The key to both is until, the time of the latest
 * work when the diagnosis was made.
 */
import type { Context, Hono } from 'hono'
import type { ApiResult } from '@/api/call'
import type { ClinicalThinking, CompetenceProfile } from '@/api/competence'
import { isMember, pause, refuse, reply, signedIn, table } from '../core'
import { diagnose } from '../model/clinicalThinking'
import { competenceOf, worksOf } from '../model/competence'

/** The AI's last diagnosis of each person, and the latest work that it knew. */
const diagnoses = table<{ id: string; thinking: ClinicalThinking; until: string }>('diagnoses', () => [])

/**
 * Relies on worksOf listing the newest work first.
 */
const latest = (userId: string) => worksOf(userId)[0]?.at ?? ''

/** The AI takes its time. */
async function think(c: Context, anew: boolean) {
  const { id } = signedIn(c)
  const known = diagnoses.get(id)
  // Without new work the stored diagnosis comes back at once, with no pause. A refresh skips this
  // and always makes a new one.
  if (known && !anew && known.until === latest(id)) return answer(known.thinking)
  await pause(1000 + Math.random() * 2000)
  // diagnose and latest both run after the pause, so work that ended meanwhile is in the diagnosis
  // and in until alike.
  return answer(diagnoses.put({ id, thinking: diagnose(id), until: latest(id) }).thinking)

  function answer(data: ClinicalThinking) {
    return reply<ApiResult<ClinicalThinking>>(c, { success: true, data })
  }
}

/** What a person's training says about them; for members. */
export default function area(api: Hono) {
  api.get('/competence/profile/v2', (c) => {
    const person = signedIn(c)
    if (!isMember(person)) return refuse.vip('能力画像', 'competence')
    const known = diagnoses.get(person.id)
    // Somebody without a diagnosis gets null and is not called stale; stale means that there is
    // one and that the latest work has changed.
    return reply<ApiResult<CompetenceProfile>>(c, {
      success: true,
      data: {
        ...competenceOf(person.id),
        clinical_thinking: known?.thinking ?? null,
        ai_stale: known !== undefined && known.until !== latest(person.id),
      },
    })
  })
  api.post('/competence/profile/ensure-ai', (c) => think(c, false))
  api.post('/competence/profile/refresh', (c) => think(c, true))
}
