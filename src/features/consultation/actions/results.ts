import type { MedicationOrder } from '@/api/consultation'
import type { ConsultationMessage } from '@/store/types'

export interface ExamFinding {
  /** The item as it was ordered. */
  name?: string
  value?: string | number | null
  unit?: string
  ref_range?: string
  /** "high", "low", "abnormal"; missing, empty and "normal" mean normal. */
  abnormal?: string
  impression?: string
  images?: string[]
  image_url?: string
}

export interface ScaleAnswer {
  label: string
  answer_label: string
  score: number
}

/** What the backend found out or carried out; which fields it has depends on the kind. */
export interface ClinicalActionResult<Item = ExamFinding> {
  type?: string
  items?: Item[]
  /** What was asked for: a panel of lab tests brings more items than that. */
  ordered?: string[]
  summary?: string
  label?: string
  name?: string
  total?: number
  max_total?: number
  band?: { label?: string; advice?: string } | null
  medications?: MedicationOrder[]
  treatments?: string[]
}

export const listOf = <Item>(value: Item[] | null | undefined) => (Array.isArray(value) ? value : [])

export const resultOf = <Item = ExamFinding>({ payload }: ConsultationMessage) =>
  (payload ?? {}) as ClinicalActionResult<Item>

const EXAM_TYPES = ['physical', 'lab', 'imaging']

/** The messages that report an examination. */
export const examReports = (messages: ConsultationMessage[]) =>
  messages.filter((message) => {
    const { type = '', items } = resultOf(message)
    return EXAM_TYPES.includes(type) && Array.isArray(items)
  })

/** The results of one type of examination, of scales or of orders. */
export const resultsOfType = (messages: ConsultationMessage[], type: string) =>
  messages.filter((message) => message.kind === type || resultOf(message).type === type)

/** What has been ordered of one type of examination. */
export const orderedNames = (reports: ConsultationMessage[], type: string) =>
  new Set(
    reports
      .map((report) => resultOf(report))
      .filter((result) => result.type === type)
      .flatMap(({ items }) => listOf(items).flatMap(({ name }) => name || [])),
  )

/** Whether a finding came along with a panel that was asked for. */
export const isPart = ({ ordered }: ClinicalActionResult, { name = '' }: ExamFinding) =>
  Boolean(ordered) && !listOf(ordered).includes(name)

export const isAbnormal = ({ abnormal }: ExamFinding) => Boolean(abnormal) && abnormal !== 'normal'

const FLAGS = new Map([
  ['high', '↑'],
  ['low', '↓'],
  ['abnormal', '!'],
])
export const flagOf = ({ abnormal = '' }: ExamFinding) => FLAGS.get(abnormal) ?? ''

export const valueOf = ({ value }: ExamFinding) => (value === '' ? '—' : (value ?? '—'))

/** The addresses of a finding's pictures, each once. */
export const picturesOf = ({ images, image_url }: ExamFinding) => [
  ...new Set([...listOf(images), image_url].map((address) => String(address ?? '').trim()).filter(Boolean)),
]

const HEADS = new Map([
  ['physical_exam', ['🩺', '体格检查结果']],
  ['lab', ['🧪', '检验结果']],
  ['imaging', ['🩻', '检查结果']],
  ['scale', ['📋', '量表评分']],
  ['orders', ['💊', '处置 / 医嘱']],
])

/** Kind, icon and title of a result's card. */
export function headOf(message: ConsultationMessage) {
  const { type, name, label } = resultOf(message)
  const kind = message.kind || type || 'physical_exam'
  const [icon = '📄', title = label || '检查结果'] = HEADS.get(kind) ?? []
  return { kind, icon, title: (kind === 'scale' && name) || title }
}
