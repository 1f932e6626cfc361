/*
 * Holds what examinations find in a healthy person and works out what they find in a given case. A
 * lookup takes the case's own finding first, then a rash noted under the other skin item, then the
 * healthy text, with separate values for a child. The judgement whether a finding is healthy goes
 * through the same lookup, so both agree on the text. The lists of examinations on offer are
 * derived from the same tables.
 */
import type { CaseFile, ExamType, Sight } from './case'

/** What a physical examination finds in a healthy person, by group. */
const PHYSICAL = {
  生命体征与一般情况: {
    体温: '36.6℃',
    脉搏: '76 次/分，律齐',
    呼吸: '18 次/分',
    血压: '122/76 mmHg',
    指脉氧饱和度: '98%（未吸氧）',
    一般情况: '神志清楚，发育营养中等，自动体位',
    皮肤黏膜: '无皮疹、黄染及出血点',
    浅表淋巴结: '未触及肿大',
    身高体重: '体重指数 23.1 kg/m²',
  },
  头颈部: {
    巩膜与结膜: '巩膜无黄染，睑结膜无苍白',
    瞳孔: '双侧等大等圆，直径 3 mm，对光反射灵敏',
    咽喉部: '咽部无充血，扁桃体不大',
    甲状腺: '未触及肿大，无震颤及血管杂音',
    颈静脉: '无怒张',
    外耳道与鼓膜: '外耳道通畅，鼓膜完整',
    鼻腔与鼻窦: '鼻腔通畅，鼻窦区无压痛',
    口腔: '牙列整齐，牙龈无红肿，黏膜光滑',
  },
  胸部: {
    胸廓视诊: '胸廓对称，呼吸动度一致',
    语音震颤: '双侧对称',
    胸部叩诊: '双肺叩诊清音',
    肺部听诊: '双肺呼吸音清，未闻及干湿啰音',
    心界叩诊: '心界不大',
    心脏听诊: '心律齐，各瓣膜听诊区未闻及杂音',
    乳房触诊: '双侧对称，未触及肿块',
  },
  腹部: {
    腹部视诊: '腹部平坦，未见肠型及蠕动波',
    腹部压痛: '腹软，全腹无压痛',
    反跳痛与肌紧张: '无反跳痛及肌紧张',
    麦氏点压痛: '阴性',
    墨菲征: '阴性',
    肝脾触诊: '肝脾肋下未触及',
    肾区叩击痛: '双侧阴性',
    移动性浊音: '阴性',
    肠鸣音: '4 次/分，无亢进及减弱',
    腹股沟区: '未触及包块',
    直肠指检: '未触及肿块，指套无血染',
  },
  脊柱四肢: {
    脊柱: '生理弯曲存在，无压痛及叩击痛，活动自如',
    关节: '无红肿畸形，活动自如',
    双下肢水肿: '无水肿',
    肢体血运: '双侧足背动脉搏动对称，末梢温暖',
    直腿抬高试验: '双侧阴性',
  },
  神经系统: {
    意识与定向: '意识清楚，定向力完整，对答切题',
    面纹与伸舌: '鼻唇沟对称，伸舌居中',
    肌力: '四肢肌力 5 级',
    感觉: '痛温觉、触觉对称正常',
    病理征: '双侧巴宾斯基征阴性',
    脑膜刺激征: '颈软，克氏征阴性',
    共济运动: '指鼻试验稳准',
  },
  专科检查: {
    妇科检查: '宫颈光滑，子宫大小正常，双附件区无压痛',
    眼底检查: '视盘边界清，未见出血渗出',
    裂隙灯检查: '角膜透明，前房清，晶状体透明',
    眼压: '右眼 15 mmHg，左眼 15 mmHg',
    皮损检查: '未见皮损',
    精神检查: '接触良好，情感协调，未引出幻觉妄想',
    外生殖器: '发育正常，未见异常',
  },
} as const

/**
 * Names only, without healthy values, unlike the physical and imaging tables; that is why the
 * groups here are arrays.
 */
const LAB = {
  三大常规: ['血常规', '尿常规', '粪便常规+隐血'],
  生化检验: ['肝功能', '肾功能', '电解质', '空腹血糖', '糖化血红蛋白', '血脂', '胰酶', '胰岛功能'],
  感染与炎症: [
    'C反应蛋白',
    '降钙素原',
    '血沉',
    '血培养',
    '痰培养',
    '流感病毒抗原',
    'γ-干扰素释放试验',
    '乙肝表面抗原',
    '碳13呼气试验',
  ],
  急诊检验: ['肌钙蛋白', '心肌酶谱', 'B型钠尿肽', 'D-二聚体', '凝血功能', '血气分析', '血型'],
  内分泌与妊娠: ['甲状腺功能', '血β-HCG', '尿妊娠试验'],
  免疫与其他: [
    '风湿三项',
    '抗核抗体',
    '铁蛋白',
    '过敏原检测',
    '肿瘤标志物',
    '前列腺特异性抗原',
    '脑脊液检查',
  ],
}

/**
 * Marks the result as normal and gives it the same unremarkable impression, so it suits healthy
 * pictures only.
 */
const sight = (value: string, picture: string): Sight => ({
  value,
  impression: '未见明显异常。',
  picture,
  normal: true,
})
const IMAGING: Record<string, Record<string, Sight>> = {
  X线: {
    胸部X线: sight('双肺野清晰，心影大小形态正常，双侧肋膈角锐利。', 'chest-plain'),
    腹部立位平片: sight('膈下未见游离气体，肠管无扩张，未见液气平面。', 'abdomen-plain'),
    四肢X线: sight('骨质结构完整，关节间隙正常，周围软组织无肿胀。', 'limb-plain'),
    脊柱X线: sight('椎体序列整齐，椎间隙无狭窄，骨质未见异常。', 'spine-plain'),
  },
  CT: {
    头颅CT: sight('脑实质密度均匀，脑室脑池形态正常，中线结构居中。', 'head-plain'),
    胸部CT: sight('双肺纹理清晰，未见实质性病变，纵隔淋巴结不大。', 'chest-ct-plain'),
    腹部CT: sight('肝胆胰脾及双肾形态密度正常，腹腔内未见积液及肿大淋巴结。', 'abdomen-ct-plain'),
  },
  磁共振: {
    头颅MRI: sight('脑实质内未见异常信号，弥散加权像未见受限区。', 'head-mri-plain'),
    腰椎MRI: sight('腰椎序列正常，椎间盘信号及形态正常，椎管无狭窄。', 'spine-mri-plain'),
    关节MRI: sight('关节软骨、半月板及韧带信号连续。', 'joint-mri-plain'),
  },
  超声: {
    腹部超声: sight('肝脏大小形态正常，胆囊壁光滑，胆总管不宽，胰脾未见异常。', 'ultrasound-plain'),
    泌尿系超声: sight('双肾大小正常，集合系统无分离，膀胱壁光滑。', 'ultrasound-plain'),
    心脏超声: sight('各房室腔不大，室壁运动协调，左室射血分数 63%。', 'heart-ultrasound-plain'),
    甲状腺超声: sight('甲状腺大小形态正常，回声均匀，血流不丰富。', 'ultrasound-plain'),
    妇科超声: sight('子宫大小正常，内膜厚 0.8 cm，双附件区未见异常回声。', 'ultrasound-plain'),
    下肢血管超声: sight('双下肢深静脉管腔通畅，压之可闭。', 'ultrasound-plain'),
  },
  心肺功能与电生理: {
    心电图: sight('窦性心律，心率 76 次/分，各导联 ST-T 未见异常改变。', 'ecg-plain'),
    动态心电图: sight('窦性心律，全天平均心率 72 次/分，偶发房性早搏。', 'ecg-plain'),
    肺功能: sight('通气功能正常，第一秒用力呼气量占预计值 96%。', 'lung-curve-plain'),
    脑电图: sight('各导联以 α 节律为主，未见痫样放电。', 'eeg-plain'),
  },
  内镜: {
    胃镜: sight('食管、胃及十二指肠黏膜光滑，未见糜烂及溃疡。', 'scope-plain'),
    肠镜: sight('进镜至回盲部，所见结直肠黏膜光滑，未见新生物。', 'scope-plain'),
    支气管镜: sight('各级支气管管腔通畅，黏膜光滑。', 'scope-plain'),
    喉镜: sight('声带光滑，活动对称，未见新生物。', 'scope-plain'),
  },
}

/**
 * Drops the group level, so an item name has to be unique across all groups of a table: of two
 * equal names the later one would win silently.
 */
const flat = <T>(groups: Record<string, Record<string, T>>): Record<string, T> =>
  Object.assign({}, ...Object.values(groups)) as Record<string, T>
const HEALTHY_BODY: Record<string, string> = flat<string>(PHYSICAL)
/**
 * Lists only what differs from a grown person; other items fall back to HEALTHY_BODY. The numbers
 * have to stay within the child ranges of VITALS, as 92/56 does within 80 to 112 and 45 to 75, or
 * a healthy child would be judged ill.
 */
const HEALTHY_CHILD: Record<string, string> = {
  脉搏: '106 次/分，律齐',
  呼吸: '25 次/分',
  血压: '92/56 mmHg',
  身高体重: '身高、体重在同龄儿童正常范围',
}
/** What an examination finds where the illness leaves no trace. */
export const healthyBody = ({ child }: CaseFile, item: string) =>
  (child ? HEALTHY_CHILD[item] : undefined) ?? HEALTHY_BODY[item] ?? ''
/** A rash is seen by whoever looks at the skin, under whichever name. */
const SKIN: Record<string, string> = { 皮肤黏膜: '皮损检查', 皮损检查: '皮肤黏膜' }
/**
 * The case's own text for the item wins, even over a rash noted under the other skin item. If only
 * 皮损检查 mentions 风团, asking for 皮肤黏膜 returns that text too, and the answers about a rash at the bed
 * depend on this.
 */
export function bodyOf(file: CaseFile, item: string) {
  const { physical } = file.findings
  const rash = physical[SKIN[item] ?? '']
  return physical[item] ?? (rash && /疹|疱|风团|出血点/.test(rash) ? rash : healthyBody(file, item))
}
type Range = readonly [low: number, high: number]
/**
 * Ranges stand in the order in which the numbers appear in the text, so blood pressure has the
 * systolic one first. Items missing here are judged by their wording instead.
 */
const VITALS: Record<string, readonly [grown: readonly Range[], child: readonly Range[]]> = {
  体温: [[[36, 37.3]], [[36, 37.5]]],
  脉搏: [[[60, 100]], [[80, 125]]],
  呼吸: [[[12, 20]], [[20, 32]]],
  血压: [
    [
      [90, 139],
      [60, 89],
    ],
    [
      [80, 112],
      [45, 75],
    ],
  ],
  指脉氧饱和度: [[[95, 100]], [[95, 100]]],
}
/** What is wrong with a sign whose numbers are fine. */
const ODD = /早搏|短绌|细弱|立位|深大|未触及大|测不出|无自主/

/** Whether a finding is what a healthy person shows, also where the case lists it. */
export function isHealthy(file: CaseFile, item: string) {
  const text = bodyOf(file, item)
  const ranges = VITALS[item]?.[file.child ? 1 : 0]
  // The case's list of normal items counts only here; a vital sign is judged by its numbers even
  // if it is listed there.
  if (!ranges) return text === healthyBody(file, item) || Boolean(file.findings.normal?.includes(item))
  // "122/76 mmHg" gives 122 and 76; text without digits gives an empty list.
  const numbers = text.match(/\d+(\.\d+)?/g) ?? []
  return (
    !ODD.test(text) &&
    ranges.every(([low, high], index) => {
      // A missing number becomes NaN, which fails both comparisons, so an incomplete or
      // unmeasurable value is never healthy. Numbers beyond the last range are ignored.
      const number = Number(numbers[index])
      // Both bounds are included: for a grown person 139/89 passes, while 140/85 fails on the
      // first number.
      return number >= low && number <= high
    })
  )
}
/**
 * Shares its objects with IMAGING, so changing one here changes it there as well.
 */
export const HEALTHY_SIGHTS: Record<string, Sight> = flat(IMAGING)

export interface ExamGroup {
  category: string
  items: string[]
}
/**
 * Copies the names out of an array or takes the keys of an object, in the order in which the table
 * lists them.
 */
const groups = (table: Record<string, readonly string[] | object>): ExamGroup[] =>
  Object.entries(table).map(([category, items]) => ({
    category,
    items: Array.isArray(items) ? [...(items as string[])] : Object.keys(items),
  }))

/**
 * An item added to the physical or imaging table is offered here and has its healthy result at
 * once; a laboratory item brings its name only.
 */
export const EXAM_CATALOGUE: Record<ExamType, ExamGroup[]> = {
  physical: groups(PHYSICAL),
  lab: groups(LAB),
  imaging: groups(IMAGING),
}
/**
 * The compiler demands an entry in EXAM_CATALOGUE for a new kind of examination, but not a
 * comparison here, so this has to be extended by hand.
 */
export const isExamType = (type: unknown): type is ExamType =>
  type === 'physical' || type === 'lab' || type === 'imaging'
