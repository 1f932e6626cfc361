import { errorText, refusalDetail, refusalOf } from '@/lib/reply'

interface Reference {
  title?: string
  name?: string
}

const USUAL: Record<number, string> = {
  401: '登录已过期，请重新登录',
  403: '无权删除此记录',
  404: '记录不存在或已被删除',
  409: '试卷正在被考核引用，无法删除',
}
const NAMED = 3

/** Where a paper is still used, as far as the refusal says. */
function referencesOf(error: unknown) {
  const detail = refusalDetail<{ code?: string; references?: Reference[] }>(error, refusalOf(error).code!)
  const references = Array.isArray(detail?.references) ? detail.references : []
  const names = references.flatMap((one) => one?.title || one?.name || []).slice(0, NAMED)
  return names.length ? `（${names.join('、')}${references.length > names.length ? '…' : ''}）` : ''
}

/** Why a paper or an attempt is still there. */
export function describeDeleteError(error: unknown, fallback = '删除失败，请重试') {
  const { status = 0 } = refusalOf(error)
  const text = errorText(error, status >= 500 ? '服务器繁忙，请稍后重试' : (USUAL[status] ?? fallback))
  return status === 409 ? text + referencesOf(error) : text
}
