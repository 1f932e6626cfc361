/*
 * Takes a tag through three checks in order, a non-empty text, a real account and a membership,
 * before it opens the practice page. Whoever fails at the account gets the login prompt, whoever
 * fails at the membership is sent to its page. The whole walk runs under the lock key 'tag', which
 * `opening` reads.
 */
import { useRouter } from 'vue-router'
import { membershipAPI } from '@/api/membership'
import { limited } from '@/lib/limited'
import { store } from '@/store'
import { promptLogin } from '@/ui/loginPrompt'
import { showToast } from '@/ui/toast'
import { useRun } from '@/ui/useRun'
import { useSubmitLock } from '@/ui/useSubmitLock'
import { categoryOfTag } from '../practice/category'

/** Practises the questions of one tag, which is for members. */
export function useTagPractice({ onOpen }: { onOpen?: (tag: string) => void } = {}) {
  const router = useRouter()
  const lock = useSubmitLock()
  const page = useRun()

  async function isRefused() {
    try {
      // A reply without `data` counts as no membership, while a call that throws lets the user
      // through.
      const { data } = await limited(() => membershipAPI.status())
      return !data?.is_vip
    } catch {
      // the server decides when it hands out the questions
      return false
    }
  }

  const open = (text: string) =>
    lock.run('tag', async () => {
      const tag = text.trim()
      if (!tag) return
      if (!store.isRealUser)
        return promptLogin({
          title: '登录后按标签刷题',
          icon: '🏷',
          features: ['跨分类集中练习同一考点', '错题本与刷题进度长期保存'],
        })
      const refused = await isRefused()
      // The membership call takes time, and a late reply must not navigate once the page is gone.
      if (!page.shown()) return
      if (refused) {
        showToast('标签刷题为会员专享，开通后可跨分类精准刷题')
        return router.push('/membership')
      }
      onOpen?.(tag)
      return router.push({ path: '/exams/practice', query: { cid: categoryOfTag(tag), cname: tag } })
    })

  return { open, opening: () => lock.busy('tag') }
}
