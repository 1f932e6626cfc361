/*
 * Brings an encounter from the route's cid, or an AI draft from session storage, into the writing
 * steps. take() handles the draft first and the encounter second, and both look the encounter up
 * through find(). What could not be loaded sets a shared flag that lets the retry call take()
 * again, so the draft and the cid are removed only once the lookup has an outcome.
 */
import { watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { consultationAPI, type ConsultationRecord } from '@/api/consultation'
import { limited } from '@/lib/limited'
import { refusalOf } from '@/lib/reply'
import { platformConfirm } from '@/ui/platformDialog'
import { showToast } from '@/ui/toast'
import { useRetry } from '@/ui/useRetry'
import { useRun } from '@/ui/useRun'
import { resolveDocType } from '../model/docTypes'
import { handedOver, hasText, readDraft, takeOver } from './drafts'
import type { Writing } from './useWriting'

/** What other pages bring: an encounter to write about, or a draft that the AI made of it. */
export function useHandOver(writing: Writing, known: () => ConsultationRecord[], shown: () => void) {
  const route = useRoute()
  const router = useRouter()
  const run = useRun()
  let failed = false

  /** Null when it is gone; undefined while that isn't known. */
  async function find(id: string, signal: AbortSignal) {
    const listed = known().find((one) => String(one.id) === id)
    if (listed) return listed
    try {
      const { success, data } = await limited(() => consultationAPI.getDetail(id), undefined, signal)
      // An answer without success or data counts as gone, like a 403 or 404 below. Other failures
      // give undefined, which keeps a retry possible.
      return (success && data) || null
    } catch (reason) {
      return [403, 404].includes(refusalOf(reason).status ?? 0) ? null : undefined
    }
  }

  async function takeDraft(alive: () => boolean, signal: AbortSignal) {
    const draft = handedOver()
    if (!draft) return takeOver()
    const encounter = await find(String(draft.consultation_id), signal)
    if (!alive()) return
    if (encounter === null) {
      takeOver()
      return showToast('这次对话已经不存在，AI 草稿没有带入')
    }
    // The draft stays in session storage on this path, so the retry finds it again.
    if (!encounter || !(writing.all.types.length || (await writing.all.fetch())))
      return void (failed = alive())
    if (!alive()) return

    const code = resolveDocType(writing.all.types, draft.doc_type || draft.case_type || 'admission')
    // what is being written right now counts as well
    if (writing.step === 3) writing.back()
    // back() has just saved the open texts through document.close(), so this read includes the
    // latest typing.
    const own = readDraft(encounter.id, code)?.texts
    const replaces =
      !hasText(own) || (await platformConfirm('这份病历已有未提交的内容，要用 AI 草稿替换吗？'))
    takeOver()
    writing.begin(encounter)
    writing.choose(code)
    // Given undefined, open() falls back to the kept texts. When replacing, fields that the draft
    // lacks become empty, while the time already spent still counts.
    writing.write(replaces ? draft.fields : undefined)
    shown()
  }

  async function takeEncounter(id: string, alive: () => boolean, signal: AbortSignal) {
    const encounter = await find(id, signal)
    if (!alive()) return
    if (encounter === undefined) return void (failed = true)
    // Without cid in the address the encounter isn't taken a second time. An undetermined lookup
    // returns before this, since the retry reads cid from the route.
    await router.replace({ name: 'MedicalCase', query: { tab: 'write' } }).catch(() => undefined)
    if (!encounter) return showToast('没有找到这次对话，它可能已被删除')
    writing.begin(encounter)
    shown()
  }

  async function take() {
    if (route.name !== 'MedicalCase') return
    const current = run.begin()
    const alive = () => current() && run.shown()
    failed = false
    await takeDraft(alive, current.signal)
    const { cid } = route.query
    if (alive() && typeof cid === 'string' && cid) await takeEncounter(cid, alive, current.signal)
    if (alive() && failed) showToast('这次对话没能加载出来，网络恢复后会再试', 'error')
  }

  watch(
    () => route.name === 'MedicalCase' && route.query.cid,
    (cid) => cid && void take(),
  )
  useRetry(() => failed, take)
  return take
}
