/*
 * Submits the open document as a medical record. Guests at their limit get a login prompt instead,
 * and empty required fields must be confirmed first. The ids of the listed records are noted
 * before sending, so that when no reply comes back, a reload can show whether the record was
 * stored after all. Once that is settled, the writing steps either go on with the same encounter
 * or end in the history.
 */
import { medicalAPI, type MedicalRecord } from '@/api/medical'
import { store } from '@/store'
import { isGuestMedicalCaseLimitReached } from '@/store/guestLimits'
import { promptLogin } from '@/ui/loginPrompt'
import { platformConfirm } from '@/ui/platformDialog'
import { useSubmitLock } from '@/ui/useSubmitLock'
import type { Writing } from './useWriting'

interface Records {
  items: MedicalRecord[]
  state: { empty: boolean }
  reload: () => Promise<boolean>
}

/** Hands a finished document in. */
export function useHandIn(writing: Writing, records: Records, toHistory: () => void) {
  const lock = useSubmitLock()

  /** An answer that was lost may belong to a record that arrived. */
  async function arrivedAnyway(before: Set<string> | null, id: string, docType: string) {
    if (!(await records.reload()) || !before) return false
    return records.items.some(
      (one) => !before.has(one.id) && String(one.consultation_id) === id && one.doc_type === docType,
    )
  }

  async function handIn() {
    const { encounter, type, document } = writing
    if (!encounter || !type) return
    if (isGuestMedicalCaseLimitReached())
      return promptLogin({
        title: '注册解锁完整病历功能',
        subtitle: '体验模式最多书写3份病历',
        icon: '📋',
        features: ['无限次病历书写', '完整病历数据云端保存', '人工评价与反馈', '多端数据同步'],
      })
    const missing = type.fields.filter(({ key, required }) => required && !document.texts[key]?.trim())
    const question = `以下必备要素还没写：${missing.map(({ label }) => label).join('、')}\n\n规范要求这些内容必须记录，缺失会影响结构完整性得分。确定仍要提交吗？`
    if (missing.length && !(await platformConfirm(question))) return

    // An empty list counts only when the state says it is empty. Otherwise the earlier ids are
    // unknown, and an older record for this encounter and type could pass for the new one.
    const known = records.items.length > 0 || records.state.empty
    const before = known ? new Set(records.items.map(({ id }) => id)) : null
    const reply = await lock.send(
      'record',
      () =>
        medicalAPI.createRecord({
          consultation_id: encounter.id,
          doctor_id: store.userId ?? '',
          department: encounter.department,
          doc_type: type.doc_type,
          duration_seconds: document.seconds(),
          ...document.texts,
        }),
      '提交失败，请重试',
    )
    // Stopping here leaves the draft in place, because only done() forgets it.
    if (!reply && !(await arrivedAnyway(before, encounter.id, type.doc_type))) return
    if (store.isGuest) store.incrementGuestMedicalCase()
    const another = await platformConfirm(
      `${type.name}已提交，AI 正在评价。\n\n要继续为这次接诊书写其他文书吗？\n（取消则前往病历列表查看评价）`,
    )
    // This ends in document.finish(), which deletes the stored draft, so it has to come after the
    // submission is settled.
    writing.done(another)
    if (!another) toHistory()
    void records.reload()
  }

  return { handIn: () => lock.run('whole', handIn), busy: () => lock.busy('whole') }
}
