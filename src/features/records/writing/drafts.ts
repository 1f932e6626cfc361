import { local, session } from '@/lib/storage'

type Texts = Record<string, string>

interface Draft {
  texts: Texts
  /** Time spent on it. */
  ms: number
}

const keyOf = (consultationId: string, docType: string) => `recordDraft:${consultationId}:${docType}`
export const hasText = (texts: Texts | undefined) => Object.values(texts ?? {}).some((text) => text.trim())

/** What was typed into a document and not handed in; it stays on the phone. */
export const readDraft = (consultationId: string, docType: string) =>
  local.read<Draft>(keyOf(consultationId, docType))
export const forgetDraft = (consultationId: string, docType: string) =>
  local.remove(keyOf(consultationId, docType))
export const hasDraft = (consultationId: string, docType: string) =>
  hasText(readDraft(consultationId, docType)?.texts)

export function keepDraft(consultationId: string, docType: string, draft: Draft) {
  if (hasText(draft.texts)) local.write(keyOf(consultationId, docType), draft)
  else forgetDraft(consultationId, docType)
}

const HANDED_OVER = 'emr_prefill_draft'

/** A document that the AI made, on its way to the writing page. */
export interface EmrPrefillDraft {
  consultation_id: string
  doc_type?: string
  /** How older drafts name the type. */
  case_type?: string
  fields?: Texts
}

export const handOver = (draft: EmrPrefillDraft) => void session.write(HANDED_OVER, draft)
export const handedOver = () => session.read<EmrPrefillDraft>(HANDED_OVER)
export const takeOver = () => session.remove(HANDED_OVER)
