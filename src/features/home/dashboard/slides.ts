/**
 * Holds the fixed slides of the home page and picks those that fit a visitor. `slidesFor` only
 * filters the list, so the slides keep their order for everybody.
 */
export interface Slide {
  key: 'train' | 'member' | 'vip' | 'daily'
  tag: string
  title: string
  subtitle: string
  button: string
  to: string
  /** Background and button text. */
  surface: string
  accent: string
}

const SLIDES: Slide[] = [
  {
    key: 'train',
    tag: '每日训练',
    title: '继续你的临床训练',
    subtitle: 'AI 模拟真实临床场景 · 随时开练',
    button: '开始训练',
    to: '/consultation',
    surface: 'from-brand-700 via-[#1c7068] to-[#3b9080]',
    accent: 'text-brand-700',
  },
  {
    key: 'member',
    tag: '会员专属',
    title: '今日专属试卷已生成',
    subtitle: '依你的能力画像短板量身定制',
    button: '去做题',
    to: '/exams/member',
    surface: 'from-[#0c3f5f] via-[#14597f] to-[#3383ab]',
    accent: 'text-sky-800',
  },
  {
    key: 'vip',
    tag: '尊享会员',
    title: '解锁全部高阶特权',
    subtitle: '专属题库 · 每日一练 · 无限场景对话',
    button: '立即开通',
    to: '/membership',
    surface: 'from-gold-900 via-[#5d4311] to-[#96701f]',
    accent: 'text-gold-700',
  },
  {
    key: 'daily',
    tag: '每日精练',
    title: '每天一份 AI 帮练卷',
    subtitle: '坚持打卡，稳步进阶',
    button: '去练习',
    to: '/exams/daily',
    surface: 'from-[#3c2d6b] via-[#52418a] to-[#7d6bb3]',
    accent: 'text-violet-800',
  },
]

interface Visitor {
  guest: boolean
  /** Missing while nobody knows. */
  member?: boolean
  /** Today's member paper has been made. */
  paper: boolean
}

/**
 * The `member` slide depends on `paper` alone. The `vip` slide needs `member` to be exactly false:
 * undefined means that nobody knows yet, and an offer to join could then reach somebody who is
 * already a member. Guests don't get it either, and the other slides pass unconditionally.
 */
export const slidesFor = ({ guest, member, paper }: Visitor) =>
  SLIDES.filter(({ key }) => (key === 'member' ? paper : key !== 'vip' || (member === false && !guest)))
