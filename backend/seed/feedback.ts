/*
 * Produces feedback items in different stages of handling, some about the app and some about a
 * question. The entries in TOLD give only what is special to them; firstFeedback adds ids and
 * times by position, and the feedback factory fills in the rest.
 */
import { LIN, type Seed } from '../core'
import type { FeedbackItem } from '@/api/feedback'
import { questionIds } from './ids'

export interface Feedback extends FeedbackItem {
  /**
   * Added to the shared API type so that a stored item knows its owner.
   */
  user_id: string
}

export const feedback = (fields: Partial<Feedback> = {}): Feedback => ({
  id: 'fb1',
  user_id: LIN,
  created_at: new Date().toISOString(),
  status: 'pending',
  content: '希望可以导出练习记录',
  images: [],
  contact: '',
  reply: null,
  ...fields,
})

/**
 * Status and content must be written out for each entry, although the factory has defaults for
 * both.
 */
type Told = Pick<Feedback, 'status' | 'content'> & Partial<Feedback>

/**
 * Gives the fields that tie an entry to a question. The snapshot keeps the wording with the
 * feedback, so it can be read without looking the question up; all such entries share the first
 * question id.
 */
const about = (type: string, content: string) => ({
  target_type: 'question',
  type,
  question_id: questionIds[0],
  question_snapshot: { content },
})

/** The newest first. */
const TOLD: Told[] = [
  { status: 'pending', content: '问诊记录能不能按科室筛选？翻起来有点费劲。', contact: '13800000001' },
  {
    status: 'pending',
    content: '解析里写的是左心衰，题干描述的是右心衰的体征。',
    ...about('answer_error', '患者，男，68岁，颈静脉怒张、肝大、双下肢水肿。最可能的诊断是'),
  },
  { status: 'processing', content: '夜间模式下心电图的网格线看不清楚。' },
  {
    status: 'processing',
    content: '选项 C 和选项 E 的内容一样。',
    ...about('option_error', '下列哪项不属于急性阑尾炎的典型体征'),
  },
  {
    status: 'resolved',
    content: '检查单结果里血钾的单位显示成了 mg/L。',
    reply: '已更正为 mmol/L，感谢您的细心。历史记录中的单位也一并修正了。',
  },
  {
    status: 'resolved',
    content: '题干里“3天前”后面少了“出现”两个字，读起来不通顺。',
    reply: '题干已修订，更新后即可看到。',
    ...about('stem_error', '患者3天前发热、咳嗽，咳铁锈色痰'),
  },
  {
    status: 'rejected',
    content: '这道题和另一道题重复了。',
    reply: '两题考查的是同一疾病的不同环节：一题考诊断，一题考首选检查，因此予以保留。',
    ...about('duplicate', '急性胰腺炎首选的实验室检查是'),
  },
  {
    status: 'resolved',
    content: '希望每日任务能在晚上提醒一次。',
    reply: '已在“通知管理”里加入每日提醒，可自行开启。',
  },
  { status: 'pending', content: '语音输入时，“主动脉夹层”经常被识别成“主动脉夹成”。', type: 'bug' },
  {
    status: 'resolved',
    content: '解析只给了结论，没有说为什么排除肺栓塞。',
    reply: '解析已补充鉴别要点：血氧、D-二聚体和发作时的体位。',
    ...about('explanation', '突发胸痛2小时，心电图Ⅱ、Ⅲ、aVF导联ST段抬高'),
  },
  { status: 'rejected', content: '能不能关掉交卷前的提醒？', reply: '提醒可以避免误交卷，暂时保留。' },
  {
    status: 'processing',
    content: '指南更新后，降压目标值和题目里的不一致。',
    ...about('outdated', '高血压合并糖尿病患者的血压控制目标是'),
  },
  {
    status: 'resolved',
    content: '注册时找不到我们医院的检验科。',
    reply: '已补充该院的医技科室，请重新选择。',
    contact: 'lin@example.com',
  },
  { status: 'pending', content: '建议增加儿科用药剂量换算练习。', type: 'suggestion' },
]

/**
 * Place sets both id and age: the first entry becomes fb101 from 3 hours ago, the third fb103 from
 * 12 days and 3 hours ago. Reversing at the end puts the oldest first, so ids run downwards in the
 * result.
 */
export const firstFeedback = (seed: Seed) =>
  TOLD.map((told, place) =>
    feedback({ ...told, id: `fb${101 + place}`, created_at: seed.ago({ days: place * 6, hours: 3 }) }),
  ).toReversed()
