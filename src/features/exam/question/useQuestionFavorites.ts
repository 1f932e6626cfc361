import { examAPI, type Question } from '@/api/exam'
import type { Id } from '@/api/call'
import { limited } from '@/lib/limited'
import { refuseFailed } from '@/lib/reply'
import { store } from '@/store'
import { remembered } from '@/store/remembered'
import { promptLogin } from '@/ui/loginPrompt'
import { toast } from '@/ui/toast'
import { useSubmitLock } from '@/ui/useSubmitLock'

/** The paper that questions belong to. */
export interface FavoriteScope {
  id: Id
  title?: string
}

/** Questions of the bank belong to no paper. */
export const BANK_SCOPE: FavoriteScope = { id: '__question_bank__', title: '题库' }

/** The favourites of this user by "paper::question"; every page sees the same. */
const known = () => remembered<ReadonlySet<string>>('questionFavorites')
const keyOf = (scope: FavoriteScope, id: Id) => `${scope.id}::${id}`

function mark(key: string, favorited: boolean) {
  const keys = new Set(known().value)
  if (favorited) keys.add(key)
  else keys.delete(key)
  known().value = keys
}

/** What an account brings a guest who wants to mark or report a question. */
export const promptQuestionLogin = (subtitle = '登录后收藏会一直保存') =>
  promptLogin({
    title: '注册解锁收藏与反馈',
    subtitle,
    icon: '⭐',
    features: ['收藏重点题目随时回看', '反馈题目错误由老师核查', '错题本与刷题进度长期保存'],
  })

/** The star on questions of one paper, or of the bank. */
export function useQuestionFavorites(scope: () => FavoriteScope = () => BANK_SCOPE) {
  const lock = useSubmitLock()

  async function load() {
    if (!store.isRealUser) return
    const place = known()
    try {
      const { keys } = refuseFailed(await limited(() => examAPI.getQuestionFavoriteKeys(store.userId ?? '')))
      place.value = new Set(keys)
    } catch {
      console.warn('加载题目收藏状态失败')
    }
  }

  const has = ({ id }: Pick<Question, 'id'>) => known().value?.has(keyOf(scope(), id)) ?? false

  /** The star changes at once and turns back when the server refuses. */
  async function toggle(question: Question) {
    if (!store.isRealUser) return promptQuestionLogin()
    const { id, title = '' } = scope()
    const key = keyOf({ id }, question.id)
    await lock.run(key, async () => {
      const place = known()
      const favorited = !has(question)
      mark(key, favorited)
      const body = {
        doctor_id: store.userId ?? '',
        exam_id: id,
        question_id: question.id,
        exam_title: title,
        question_type: question.type ?? '',
        favorited,
        snapshot: favorited ? question : undefined,
      }
      const done = await lock.send(
        `send ${key}`,
        () => examAPI.toggleQuestionFavorite(body),
        '操作失败，请重试',
      )
      if (done) toast.success(favorited ? '已收藏到收藏集' : '已取消收藏')
      else if (place === known()) mark(key, !favorited)
    })
  }

  return { load, has, toggle }
}
