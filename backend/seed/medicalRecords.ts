/*
 * Builds the medical records that one doctor starts with, chosen so that the states of an
 * evaluation can each be seen. Records go through newRecord, which fills in the fields of an
 * unread one; those with an AI reading go through evaluated first, which computes the evaluation
 * from the same fields and then hands over to newRecord. In both helpers the caller's fields are
 * spread last and win over what was filled in. Dates hang on the seed, so the records keep their
 * distance from the world's first day.
 */
import { LIN, now, type Seed } from '../core'
import { evaluationOf } from '../model/recordReading'
import type { WrittenRecord } from '../model/writtenRecords'
import { consultationIds, medicalRecordIds } from './ids'

/**
 * Names go by position: latest is mr101, read is mr102, early is mr103 and byExpert is mr104. The
 * notification tables pick the same ids by index, so reordering the list in ids.ts moves both
 * sides together, while swapping names here makes a notice point at a record it does not describe.
 * The defaults only keep the type a plain string; a list that is too short raises no error.
 */
const [latest = '', read = '', early = '', byExpert = ''] = medicalRecordIds
/**
 * The empty first place skips c101, so ulcer is c102, gallbladder c103 and infarction c104.
 * Besides its use in the list below, ulcer is the consultation that newRecord falls back on when
 * none is given.
 */
const [, ulcer = '', gallbladder = '', infarction = ''] = consultationIds

/** A record of 林知远's that waits for its evaluation, unless told otherwise. */
export const newRecord = (fields: Partial<WrittenRecord> & Pick<WrittenRecord, 'id'>): WrittenRecord => ({
  doctor_id: LIN,
  consultation_id: ulcer,
  department: '内科',
  doc_type: 'training_chief_complaint',
  heading: '',
  texts: {},
  duration_seconds: 0,
  created_at: now(),
  status: 'pending',
  ai_score: null,
  ai_evaluation: null,
  manual_score: null,
  manual_comment: '',
  read_by: null,
  ...fields,
})

/**
 * These four fields must be given because evaluated passes its argument to evaluationOf before
 * newRecord fills anything in. A consultation left out would still get the default on the finished
 * record, but the evaluation would have been made without it.
 */
type Written = Partial<WrittenRecord> & Pick<WrittenRecord, 'id' | 'consultation_id' | 'doc_type' | 'texts'>

/** As it looks once the AI has read it. */
function evaluated(fields: Written): WrittenRecord {
  // Computed from the caller's fields alone, before any default is added. If there is no
  // evaluation, the score becomes null instead of undefined. Because fields are spread after these
  // values, a given status replaces 'ai_completed' and nothing else: mr108 stays 'in_progress' and
  // mr109 'pending', while both keep whatever evaluationOf returned.
  const ai_evaluation = evaluationOf(fields)
  return newRecord({
    status: 'ai_completed',
    ai_evaluation,
    ai_score: ai_evaluation?.total_score ?? null,
    ...fields,
  })
}

/** So long ago, but never before today. */
function today(seed: Seed, minutes: number) {
  // Going back a number of minutes can cross midnight. With 96 minutes, a world that starts at
  // 10:00 gets 08:24, but one that starts at 01:00 would get 23:24 of the day before, and then
  // midnight is returned instead.
  const time = seed.ago({ minutes })
  // Start of the world's first day, the lower limit. The two times are compared directly as
  // strings, so seed.at and seed.ago have to write them in one format that sorts by time.
  const midnight = seed.at(0, '00:00')
  return time > midnight ? time : midnight
}

/** 林知远's records, one for each state that an evaluation can be in. Notifications point at the named ones. */
export const seedMedicalRecords = (seed: Seed): WrittenRecord[] => [
  evaluated({
    id: latest,
    consultation_id: ulcer,
    department: '内科',
    doc_type: 'outpatient_record',
    heading: '十二指肠溃疡伴出血',
    duration_seconds: 1260,
    created_at: today(seed, 96),
    texts: {
      chief_complaint: '反复上腹痛2个月，黑便2天',
      present_illness:
        '患者2个月前无明显诱因反复出现上腹痛，呈隐痛，空腹时明显，进食后可缓解，伴反酸、烧心，未诊治。2天前排柏油样黑便，每日1～2次，站立时头晕，活动后心悸。无呕血，无晕厥。近期进食减少，体重下降约2 kg。',
      past_medical_history:
        '胃病多年，未行胃镜检查。因腰痛长期自服布洛芬。吸烟，应酬时饮酒。父亲有胃病史，曾呕血。',
      physical_examination:
        'BP 104/66 mmHg（卧位），88/58 mmHg（立位）。神志清楚，腹软，上腹偏右轻压痛，无反跳痛。',
      auxiliary_examination: '粪便隐血阳性（4+）。胃镜：十二指肠球部前壁溃疡，约0.9 cm，表面附血痂。',
      preliminary_diagnosis: '十二指肠溃疡伴出血',
      disposition_recommendations:
        '1. 收住院，禁食，静脉补液。\n2. 静脉用质子泵抑制剂抑酸。\n3. 停用布洛芬，查幽门螺杆菌，阳性者根除治疗。\n4. 监测血压、心率和血红蛋白。',
    },
  }),
  evaluated({
    id: 'mr109',
    consultation_id: 'c106',
    department: '外科',
    doc_type: 'operation_consent',
    heading: '急性阑尾炎',
    duration_seconds: 780,
    created_at: seed.at(-3, '21:40'),
    status: 'pending',
    texts: {
      preliminary_diagnosis: '急性阑尾炎',
      operation_plan:
        '拟在全身麻醉下行腹腔镜阑尾切除术：腹壁打3个小孔，切除发炎的阑尾，约需1小时。不手术有穿孔、形成弥漫性腹膜炎的危险。',
      risks: '1. 出血。\n2. 切口感染、腹腔脓肿。\n3. 术后肠粘连，严重者可致肠梗阻。\n4. 麻醉意外。',
      alternatives: '',
      notes: '患者母亲已理解上述内容，同意手术。',
    },
  }),
  evaluated({
    id: 'mr108',
    consultation_id: 'c107',
    department: '内科',
    doc_type: 'ward_round_record',
    heading: '社区获得性肺炎',
    duration_seconds: 960,
    created_at: seed.at(-8, '20:30'),
    status: 'in_progress',
    texts: {
      case_characteristics:
        '患者男，38岁，发热、咳嗽、咳痰3天。查体：T 39.1℃，右下肺语颤增强，可闻及湿啰音。',
      diagnosis_basis:
        '李主任查房后指出：急性起病，发热伴咳黄痰，右下肺实变体征与影像一致，社区获得性肺炎诊断成立。',
      treatment_plan: '继续头孢曲松联合阿奇霉素抗感染，吸氧、化痰。监测体温和血氧，72小时评估疗效。',
    },
  }),
  evaluated({
    id: read,
    consultation_id: 'c121',
    department: '妇产科',
    doc_type: 'admission_record',
    heading: '异位妊娠',
    duration_seconds: 2150,
    created_at: seed.at(-13, '20:48'),
    status: 'both_completed',
    manual_score: 84,
    manual_comment:
      '现病史抓住了停经、出血、腹痛的先后，很好。\n既往史只写了“体健”，但患者说过两年前得过盆腔炎、做过一次人流，这两条是异位妊娠的高危因素，一定要写进去。',
    read_by: 'teacher',
    texts: {
      chief_complaint: '停经7周，阴道出血3天，下腹痛5小时',
      present_illness:
        '患者末次月经为7周前。3天前出现阴道少量出血，自认为月经来潮。5小时前突发右下腹撕裂样疼痛，随后转为全下腹胀痛，伴肛门坠胀，站立时头晕、眼前发黑，无晕厥。近日晨起恶心。末次进食为今晨，饮豆浆半杯。',
      past_medical_history: '既往体健。花粉过敏，否认药物过敏史。',
      personal_history: '生于本地，无特殊嗜好。',
      menstrual_history: '平素月经规律，末次月经7周前。未婚，有性生活。',
      family_history: '',
      physical_examination: 'BP 88/56 mmHg，面色苍白。下腹压痛、反跳痛。',
      specialist_examination: '阴道少量暗红色血液，宫颈举痛明显，后穹窿饱满，右附件区触及压痛包块。',
      auxiliary_examination:
        '血β-HCG 3680 mIU/mL；血红蛋白92 g/L。妇科超声：宫内未见孕囊，右附件区混合回声包块3.6 cm×2.8 cm，盆腔游离液4.2 cm。',
      preliminary_diagnosis: '1. 异位妊娠（右侧输卵管妊娠破裂可能）\n2. 失血性休克早期',
      treatment_plan: '建立静脉通路，补液、配血，急诊行腹腔镜探查术。严密监测生命体征。',
    },
  }),
  evaluated({
    id: byExpert,
    consultation_id: infarction,
    department: '心内科',
    doc_type: 'training_chief_complaint',
    heading: '急性前壁心肌梗死',
    duration_seconds: 840,
    created_at: seed.at(-26, '19:55'),
    status: 'both_completed',
    manual_score: 88,
    manual_comment: '疼痛的部位、性质、放射和持续时间写得完整。含服药物的名称和剂量可以再具体一些。',
    read_by: 'expert',
    texts: {
      chief_complaint: '胸骨后压榨样疼痛3小时',
      present_illness:
        '患者3小时前晨起后突发胸骨后压榨样疼痛，向左肩、左上肢尺侧放射，持续不缓解，含服速效救心丸10粒无效，伴大汗、气促。近1个月快步行走时胸闷，休息数分钟可缓解。',
      preliminary_diagnosis: '急性前壁心肌梗死',
    },
  }),
  newRecord({
    id: 'mr107',
    consultation_id: gallbladder,
    department: '外科',
    doc_type: 'outpatient_record',
    heading: '急性胆囊炎',
    duration_seconds: 1100,
    created_at: seed.at(-18, '20:10'),
    status: 'manual_completed',
    manual_score: 79,
    manual_comment: '查体部分太简略，墨菲征阳性之外，还要写明有没有反跳痛和黄疸。',
    read_by: 'teacher',
    texts: {
      chief_complaint: '右上腹痛伴呕吐10小时',
      present_illness:
        '患者昨晚进食油腻食物后出现右上腹持续性疼痛，向右肩背部放射，呕吐胃内容物3～4次，伴畏寒、发热，体温38.4℃。',
      past_medical_history: '胆囊结石数年。否认手术史、药物过敏史。',
      physical_examination: '右上腹压痛，墨菲征阳性。',
      auxiliary_examination: '腹部超声：胆囊增大、壁厚0.6 cm，颈部结石1.4 cm。',
      preliminary_diagnosis: '急性胆囊炎',
      disposition_recommendations: '禁食，抗感染、解痉止痛，收住院，72小时内行腹腔镜胆囊切除术。',
    },
  }),
  newRecord({
    id: 'mr106',
    consultation_id: 'c108',
    department: '外科',
    doc_type: 'case_discussion_record',
    heading: '肠梗阻',
    duration_seconds: 300,
    created_at: seed.at(-39, '13:20'),
    status: 'not_started',
    texts: {
      case_characteristics: '腹痛、腹胀、呕吐2天，停止排气排便1天。既往有腹部手术史。',
      differential_diagnosis: '',
      notes: '考虑粘连性肠梗阻。',
    },
  }),
  evaluated({
    id: early,
    consultation_id: 'c112',
    department: '外科',
    doc_type: 'training_chief_complaint',
    heading: '急性阑尾炎',
    duration_seconds: 690,
    created_at: seed.at(-66, '20:01'),
    texts: {
      chief_complaint: '昨天下午开始肚脐周围疼痛，半夜转移到右下腹，共18小时',
      present_illness:
        '患者18小时前出现脐周疼痛，数小时后转移并固定于右下腹，行走、咳嗽时加重，右侧屈曲卧位可减轻，伴恶心，呕吐1次，体温37.9℃。自服止泻药无效。无尿频、尿痛及血尿。',
      preliminary_diagnosis: '急性阑尾炎',
    },
  }),
  newRecord({
    id: 'mr105',
    consultation_id: 'c110',
    department: '内科',
    doc_type: 'training_chief_complaint',
    former: 'chief_complaint',
    heading: '社区获得性肺炎',
    duration_seconds: 520,
    created_at: seed.at(-80, '20:40'),
    status: 'completed',
    ai_score: 68,
    texts: {
      chief_complaint: '发热、咳嗽、咳痰3天',
      present_illness:
        '患者3天前夜间发热，体温最高39.2℃，咳嗽，咳黄痰，昨日痰呈铁锈色。自服布洛芬后体温可暂时下降。',
      preliminary_diagnosis: '社区获得性肺炎',
    },
  }),
]
