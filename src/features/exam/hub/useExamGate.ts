/*
 * Keeps the state of the gate before a paper, and the ways on from it: membership or a purchase.
 * `open` fills the state from the paper and the server's refusal; `join` and `purchase` close the
 * gate before they change the route. `purchase` takes its paper from that state, so it does
 * nothing until `open` has been given one with an id.
 */
import { reactive } from 'vue'
import { useRouter } from 'vue-router'
import type { ExamPaper, MemberExamRequiredDetail } from '@/api/exam'
import { examPurchaseAPI } from '@/api/examPurchase'
import { granted } from '@/lib/reply'
import { promptLogin } from '@/ui/loginPrompt'
import { useSubmitLock } from '@/ui/useSubmitLock'

/** What an account brings a guest who takes papers. */
export const promptExamLogin = () =>
  promptLogin({
    title: '注册解锁个性化试卷',
    subtitle: '体验模式仅支持试卷',
    icon: '📋',
    features: ['AI根据学习数据生成个性化试卷', '无限次答题训练', '完整答题记录保存', '试卷评价与分析'],
  })

const PERSONALIZED =
  'AI 个性化试卷为会员专属功能，开通会员即可基于你的对话 / 病历数据智能生成专属试卷，并无限次训练。'

type Gated = Pick<ExamPaper, 'title'> & Partial<ExamPaper>

/** Stands between somebody and a paper for members, or one that has to be bought. */
export function useExamGate() {
  const router = useRouter()
  const lock = useSubmitLock()
  const state = reactive({
    visible: false,
    exam: null as Gated | null,
    isPaid: false,
    canPurchase: false,
    price: undefined as number | undefined,
    message: '',
  })

  /** What the server has said goes before what the paper says. */
  function open(exam: Gated, detail: MemberExamRequiredDetail = {}) {
    // `??` passes over only null and undefined, so a false from the server stands against a true
    // of the paper.
    const isPaid = detail.is_paid_exam ?? exam.is_paid_exam ?? false
    // Sets every field, an undefined price included, so that nothing of the paper before remains.
    Object.assign(state, {
      visible: true,
      exam,
      isPaid,
      canPurchase: isPaid && (detail.can_purchase ?? exam.can_purchase ?? true),
      price: detail.price_cny ?? exam.price_cny,
      message: detail.message ?? '',
    })
  }

  const close = () => (state.visible = false)

  function join() {
    close()
    return router.push('/membership')
  }

  async function purchase() {
    const { exam } = state
    // The personalized offer has a title but no id, so there is nothing to order.
    if (!exam?.id) return
    const id = exam.id
    const order = await lock.send('buy', () => examPurchaseAPI.createOrder(id).then(granted), '创建订单失败')
    // Without an order the gate stays open for another try.
    if (!order) return
    close()
    await router.push({ name: 'ExamPay', params: { id: order.id } })
  }

  return {
    state,
    open,
    openPersonalized: () => open({ title: '个性化试卷' }, { message: PERSONALIZED }),
    close,
    join,
    purchase,
    buying: () => lock.busy('buy'),
  }
}
