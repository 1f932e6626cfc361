/*
 * Keeps the question papers together with their answers and hands out the version a candidate may
 * see. Papers are looked up by name in assessmentPapers, where assessments.ts also counts the full
 * questions. paperQuestions runs each question through shown, which strips what only graders know
 * and adds the score that worth gives it. One paper is written out here; the others come from
 * modules of their own.
 */
import type { PaperItem } from '@/api/assessment'
import { worth } from '../model/paperGrading'
import { pictureAddress } from '../simulator/pictures'
import { abdomen } from './papers/abdomen'
import { endocrine } from './papers/endocrine'
import { respiratory } from './papers/respiratory'

/** A question with what its graders know. */
export interface AssessedQuestion extends PaperItem {
  /**
   * Unique only within its own list: the parts of ca5 are simply 'a' and 'b'.
   */
  id: string
  /**
   * Goes with the fields that are filled: choices have options and answer letters, blanks have
   * answer, written kinds have points_wanted, and shared_stem has sub_questions but no answer of
   * its own.
   */
  question_type: string
  /** Letters, "A" or "B" for true or false, the texts of blanks with "|" between equals. */
  answer?: string[]
  /** What a written answer should hold, and words that show it. */
  points_wanted?: Array<[point: string, words: RegExp]>
  /**
   * Model text for the written kinds; shown drops it together with the answer.
   */
  reference_answer?: string
  explanation: string
  knowledge_point: string
  /**
   * Parts under one stem, each a full question with its own answer. They do not add to the length
   * of a paper: ca5 counts as one question.
   */
  sub_questions?: AssessedQuestion[]
}

/**
 * Answers to blanks stand in the order of the blanks, so ca4 has two entries for two gaps, and
 * '华法林|warfarin' takes either word. The patterns in points_wanted carry no g flag; with it, a
 * shared pattern would keep its lastIndex from one test to the next.
 */
const cardiology: AssessedQuestion[] = [
  {
    id: 'ca1',
    question_type: 'single_choice',
    content:
      '男，56 岁，胸骨后压榨样疼痛 2 小时，含服硝酸甘油不缓解。心电图 V1～V4 导联 ST 段弓背向上抬高。最可能的诊断是',
    options: ['A. 稳定型心绞痛', 'B. 急性前壁心肌梗死', 'C. 急性心包炎', 'D. 主动脉夹层'],
    answer: ['B'],
    explanation: 'V1～V4 对应左前降支供血的前壁；ST 段弓背向上抬高提示透壁性损伤。',
    knowledge_point: '急性冠脉综合征',
  },
  {
    id: 'ca2',
    question_type: 'multiple_choice',
    content: '下列哪些药物能改善射血分数降低的心力衰竭患者的预后？',
    options: ['A. β受体阻滞剂', 'B. 沙库巴曲缬沙坦', 'C. 呋塞米', 'D. SGLT2 抑制剂', 'E. 螺内酯'],
    answer: ['A', 'B', 'D', 'E'],
    explanation: '“新四联”药物降低死亡和住院；襻利尿剂只缓解淤血症状。',
    knowledge_point: '心力衰竭',
  },
  {
    id: 'ca3',
    question_type: 'true_false',
    content: '血流动力学不稳定的室性心动过速应首选静脉胺碘酮，无效时再电复律。',
    answer: ['B'],
    explanation: '血流动力学不稳定时应立即同步电复律，不能先等药物起效。',
    knowledge_point: '心律失常',
  },
  {
    id: 'ca4',
    question_type: 'fill_blank',
    content: '房颤患者的卒中风险用 ____ 评分评估；机械瓣膜置换术后应选用的口服抗凝药是 ____。',
    answer: ['CHA2DS2-VASc|CHA₂DS₂-VASc', '华法林|warfarin'],
    explanation: '机械瓣膜患者禁用直接口服抗凝药。',
    knowledge_point: '抗凝治疗',
  },
  {
    id: 'ca5',
    question_type: 'shared_stem',
    content:
      '女，68 岁，高血压 15 年。夜间突发呼吸困难，不能平卧，咳粉红色泡沫痰。血压 190/110 mmHg，心率 128 次/分，双肺满布湿啰音。',
    explanation: '高血压急症合并急性左心衰竭。',
    knowledge_point: '急性左心衰竭',
    sub_questions: [
      {
        id: 'a',
        question_type: 'single_choice',
        content: '最可能的诊断是',
        options: ['A. 支气管哮喘急性发作', 'B. 急性左心衰竭', 'C. 急性肺栓塞', 'D. 重症肺炎'],
        answer: ['B'],
        explanation: '端坐呼吸、粉红色泡沫痰和满肺湿啰音是急性肺水肿的表现。',
        knowledge_point: '急性左心衰竭',
      },
      {
        id: 'b',
        question_type: 'multiple_choice',
        content: '此时应立即采取的措施有',
        options: ['A. 端坐位、吸氧', 'B. 静脉注射呋塞米', 'C. 静脉滴注硝普钠', 'D. 快速补液 1000 ml'],
        answer: ['A', 'B', 'C'],
        explanation: '减轻前、后负荷并改善氧合；快速补液会加重肺水肿。',
        knowledge_point: '急性左心衰竭',
      },
    ],
  },
  {
    id: 'ca6',
    question_type: 'short_answer',
    content: '简述疑似急性 ST 段抬高型心肌梗死患者到达急诊后 10 分钟内应完成的工作。',
    points_wanted: [
      ['首份心电图', /心电图|ECG/i],
      ['生命体征与心电监护', /生命体征|监护|血压/],
      ['建立静脉通路并抽血', /静脉通路|静脉通道|抽血|肌钙蛋白/],
      ['抗血小板负荷', /阿司匹林|氯吡格雷|替格瑞洛|抗血小板/],
      ['启动再灌注流程', /导管室|PCI|溶栓|再灌注/i],
    ],
    reference_answer:
      '10 分钟内完成首份 12（18）导联心电图并判读；监测生命体征、持续心电监护；建立静脉通路，抽血查肌钙蛋白；给予阿司匹林和 P2Y12 受体抑制剂负荷量；启动导管室或溶栓流程。',
    explanation: '时间就是心肌：从首次医疗接触到心电图不超过 10 分钟。',
    knowledge_point: '急性冠脉综合征',
  },
  {
    id: 'ca7',
    question_type: 'essay',
    content: '试述高血压患者生活方式干预的主要内容和依据。',
    points_wanted: [
      ['限盐', /盐|钠/],
      ['控制体重', /体重|减重/],
      ['规律运动', /运动|锻炼/],
      ['戒烟限酒', /戒烟|限酒|饮酒/],
      ['心理平衡与睡眠', /心理|睡眠|情绪|压力/],
    ],
    reference_answer:
      '每日食盐不超过 5 g，增加钾摄入；控制体重和腰围；每周 5～7 次中等强度运动；戒烟限酒；减轻精神压力，保证睡眠。',
    explanation: '各项措施可分别使收缩压下降约 2～10 mmHg，并增强降压药的效果。',
    knowledge_point: '高血压',
  },
  {
    id: 'ca8',
    question_type: 'image_text',
    content: '这是一位心悸患者的心电图。请说出心律的特点、诊断和进一步的处理。',
    image_url: pictureAddress('ecg-irregular'),
    points_wanted: [
      ['RR 间期绝对不齐', /不齐|不规则/],
      ['P 波消失', /P ?波|f ?波/i],
      ['心房颤动', /房颤|心房颤动/],
      ['控制心室率或转复', /心室率|复律|β受体|胺碘酮/],
      ['评估抗凝', /抗凝|卒中|CHA/i],
    ],
    reference_answer:
      'RR 间期绝对不齐，P 波消失代之以 f 波：心房颤动。评估血流动力学，控制心室率或复律，并按 CHA₂DS₂-VASc 评分决定抗凝。',
    explanation: '看图先看节律是否规整，再找 P 波。',
    knowledge_point: '心律失常',
  },
  {
    id: 'ca9',
    question_type: 'case_analysis',
    content:
      '男，45 岁，突发胸背部撕裂样剧痛 1 小时，血压右上肢 180/100 mmHg、左上肢 140/80 mmHg，心电图无 ST 段改变。请分析诊断、首选检查和初步处理。',
    points_wanted: [
      ['主动脉夹层', /夹层/],
      ['双上肢血压不等', /血压(不等|差|不对称)|两侧|双上肢/],
      ['主动脉 CTA', /CTA|增强 ?CT|血管造影/i],
      ['控制血压和心率', /β受体|艾司洛尔|美托洛尔|硝普钠|降压|心率/],
      ['镇痛并请外科会诊', /镇痛|吗啡|外科|会诊/],
    ],
    reference_answer:
      '主动脉夹层：撕裂样胸背痛、双上肢血压相差超过 20 mmHg。首选主动脉 CTA。立即镇痛，静脉β受体阻滞剂使心率低于 60 次/分、收缩压 100～120 mmHg，请心脏大血管外科急会诊；禁用溶栓和抗凝。',
    explanation: '胸痛患者在抗栓之前必须想到夹层。',
    knowledge_point: '主动脉夹层',
  },
]

/**
 * The keys are the names that a section's paper refers to, so renaming one means changing those
 * sections too.
 */
export const assessmentPapers: Record<string, AssessedQuestion[]> = {
  cardiology,
  respiratory,
  abdomen,
  endocrine,
}

/** A question without its answer. */
function shown(asked: AssessedQuestion): PaperItem {
  // Naming a field here is what keeps it back, as question takes all the others. A new field meant
  // for graders alone must be added to this list.
  const {
    answer: _answer,
    points_wanted: _points,
    reference_answer: _reference,
    explanation: _explanation,
    knowledge_point: _knowledge,
    sub_questions,
    ...question
  } = asked
  // worth needs the full question, not the stripped one. Parts go through shown as well, so their
  // answers are dropped and they get scores of their own; a question without parts gets no
  // sub_questions key at all.
  return {
    ...question,
    score: worth(asked),
    ...(sub_questions && { sub_questions: sub_questions.map(shown) }),
  }
}

/**
 * Without a name this gives the cardiology paper, the same default by which questionsIn counts; an
 * unknown name gives an empty list. The question objects are new on each call, but arrays inside
 * them, such as options, are still those of the bank.
 */
export const paperQuestions = (paper = 'cardiology') => (assessmentPapers[paper] ?? []).map(shown)
