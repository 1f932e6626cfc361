/*
 * Holds measured values with their units and ranges, worded results with their unremarkable
 * wording, and the orders that bring either kind. A panel lists ids from both tables, isAnalyte
 * tells which table an id belongs to, and rangeOf then picks the range that fits the patient's sex
 * and age. The id types are drawn from the tables, so a new entry goes into its table first and
 * can be named in a panel after that.
 */
import type { Patient } from './case'

export interface Analyte {
  name: string
  unit: string
  /**
   * Low end first, then high, in the unit above. It also serves women and small children wherever
   * they have no range of their own.
   */
  range: readonly [number, number]
  /** Where women's range differs, or small children's. */
  women?: readonly [number, number]
  child?: readonly [number, number]
  /**
   * No range in ANALYTES has an end with more decimals than this.
   */
  digits: number
}
/**
 * An entry with a child's range but none for women has to pass undefined in between, as WBC does.
 * Ranges that aren't given leave no key behind, so CRP ends up with only its range [0, 10] and the
 * default of 1 digit.
 */
const analyte = (
  name: string,
  unit: string,
  low: number,
  high: number,
  digits = 1,
  women?: readonly [number, number],
  child?: readonly [number, number],
): Analyte => ({
  name,
  unit,
  range: [low, high],
  digits,
  ...(women ? { women } : {}),
  ...(child ? { child } : {}),
})

/**
 * "satisfies" checks the entries but keeps the exact keys; annotated as a Record<string, Analyte>,
 * the table would make AnalyteId any string, and a mistyped id in a panel would go unnoticed.
 */
export const ANALYTES = {
  WBC: analyte('白细胞计数', '×10⁹/L', 3.5, 9.5, 1, undefined, [4.4, 11.9]),
  NEUT: analyte('中性粒细胞百分比', '%', 40, 75, 1, undefined, [22, 65]),
  LYMPH: analyte('淋巴细胞百分比', '%', 20, 50, 1, undefined, [23, 69]),
  HGB: analyte('血红蛋白', 'g/L', 130, 175, 0, [115, 150], [112, 149]),
  MCV: analyte('平均红细胞体积', 'fL', 82, 100, 1, undefined, [76, 88]),
  PLT: analyte('血小板计数', '×10⁹/L', 125, 350, 0, undefined, [188, 472]),
  EOS: analyte('嗜酸性粒细胞百分比', '%', 0.4, 8),
  CRP: analyte('C反应蛋白', 'mg/L', 0, 10),
  PCT: analyte('降钙素原', 'ng/mL', 0, 0.05, 2),
  ESR: analyte('血沉', 'mm/h', 0, 15, 0, [0, 20]),
  ALT: analyte('丙氨酸氨基转移酶', 'U/L', 9, 50, 0, [7, 40]),
  AST: analyte('天门冬氨酸氨基转移酶', 'U/L', 15, 40, 0, [13, 35]),
  TBIL: analyte('总胆红素', 'μmol/L', 3.4, 20.5),
  DBIL: analyte('直接胆红素', 'μmol/L', 0, 6.8),
  GGT: analyte('γ-谷氨酰转移酶', 'U/L', 10, 60, 0, [7, 45]),
  ALB: analyte('白蛋白', 'g/L', 40, 55),
  CREA: analyte('肌酐', 'μmol/L', 57, 97, 0, [41, 73], [19, 44]),
  UREA: analyte('尿素', 'mmol/L', 3.1, 8),
  UA: analyte('尿酸', 'μmol/L', 208, 428, 0, [155, 357], [120, 320]),
  K: analyte('血钾', 'mmol/L', 3.5, 5.3, 2),
  NA: analyte('血钠', 'mmol/L', 137, 147, 0),
  CL: analyte('血氯', 'mmol/L', 99, 110, 0),
  CA: analyte('血钙', 'mmol/L', 2.11, 2.52, 2),
  GLU: analyte('空腹血糖', 'mmol/L', 3.9, 6.1),
  HBA1C: analyte('糖化血红蛋白', '%', 4, 6),
  CPEP: analyte('空腹C肽', 'ng/mL', 1.1, 4.4, 2),
  CHOL: analyte('总胆固醇', 'mmol/L', 2.8, 5.2, 2),
  TG: analyte('甘油三酯', 'mmol/L', 0.4, 1.7, 2),
  LDL: analyte('低密度脂蛋白胆固醇', 'mmol/L', 1.5, 3.4, 2),
  AMY: analyte('血淀粉酶', 'U/L', 35, 135, 0),
  LIP: analyte('血脂肪酶', 'U/L', 8, 78, 0),
  CK: analyte('肌酸激酶', 'U/L', 50, 310, 0, [40, 200]),
  CKMB: analyte('肌酸激酶同工酶', 'U/L', 0, 25, 0),
  TNI: analyte('肌钙蛋白I', 'ng/mL', 0, 0.04, 2),
  BNP: analyte('B型钠尿肽', 'pg/mL', 0, 100, 0),
  PT: analyte('凝血酶原时间', 's', 9.8, 12.1),
  APTT: analyte('活化部分凝血活酶时间', 's', 25, 37),
  FIB: analyte('纤维蛋白原', 'g/L', 2, 4, 2),
  DD: analyte('D-二聚体', 'mg/L', 0, 0.5, 2),
  PH: analyte('酸碱度', '', 7.35, 7.45, 2),
  PO2: analyte('氧分压', 'mmHg', 80, 100, 0),
  PCO2: analyte('二氧化碳分压', 'mmHg', 35, 45, 0),
  HCO3: analyte('碳酸氢根', 'mmol/L', 22, 27),
  COHB: analyte('碳氧血红蛋白', '%', 0, 2),
  LAC: analyte('乳酸', 'mmol/L', 0.5, 1.6),
  TSH: analyte('促甲状腺激素', 'mIU/L', 0.27, 4.2, 2),
  FT3: analyte('游离三碘甲状腺原氨酸', 'pmol/L', 3.1, 6.8, 2),
  FT4: analyte('游离甲状腺素', 'pmol/L', 12, 22),
  HCG: analyte('血β-HCG', 'mIU/mL', 0, 5, 0),
  FER: analyte('铁蛋白', 'ng/mL', 30, 400, 0, [13, 150]),
  RF: analyte('类风湿因子', 'IU/mL', 0, 20),
  CCP: analyte('抗CCP抗体', 'U/mL', 0, 17),
  PSA: analyte('总前列腺特异性抗原', 'ng/mL', 0, 4, 2),
  AFP: analyte('甲胎蛋白', 'ng/mL', 0, 7),
  CEA: analyte('癌胚抗原', 'ng/mL', 0, 5),
} as const satisfies Record<string, Analyte>
export type AnalyteId = keyof typeof ANALYTES

/** Results that are a word, not a number, and what they are when nothing is wrong. */
export const SIGNS = {
  尿白细胞: '阴性',
  尿红细胞: '阴性',
  尿蛋白: '阴性',
  尿糖: '阴性',
  尿酮体: '阴性',
  尿亚硝酸盐: '阴性',
  粪便性状: '黄色软便',
  粪便隐血: '阴性',
  粪便白细胞: '未见',
  血培养: '5 天无细菌生长',
  痰培养: '口咽部正常菌群',
  流感病毒抗原: '阴性',
  'γ-干扰素释放试验': '阴性',
  乙肝表面抗原: '阴性',
  抗核抗体: '阴性',
  尿妊娠试验: '阴性',
  血型: 'A 型，RhD 阳性',
  碳13呼气试验: '阴性',
  脑脊液检查: '无色清亮，压力及细胞数正常',
  吸入及食物过敏原: '阴性',
} as const
/**
 * The Chinese wording is itself the id here. It must not repeat a key of ANALYTES, or isAnalyte
 * would take the sign for a number.
 */
export type SignId = keyof typeof SIGNS

/** What one order brings: several values for a panel, one for a single test. */
export const PANELS: Record<string, ReadonlyArray<AnalyteId | SignId>> = {
  血常规: ['WBC', 'NEUT', 'LYMPH', 'HGB', 'PLT'],
  尿常规: ['尿白细胞', '尿红细胞', '尿蛋白', '尿糖', '尿酮体', '尿亚硝酸盐'],
  '粪便常规+隐血': ['粪便性状', '粪便白细胞', '粪便隐血'],
  肝功能: ['ALT', 'AST', 'TBIL', 'DBIL', 'GGT', 'ALB'],
  肾功能: ['CREA', 'UREA', 'UA'],
  电解质: ['K', 'NA', 'CL', 'CA'],
  空腹血糖: ['GLU'],
  糖化血红蛋白: ['HBA1C'],
  血脂: ['CHOL', 'TG', 'LDL'],
  胰酶: ['AMY', 'LIP'],
  心肌酶谱: ['CK', 'CKMB'],
  C反应蛋白: ['CRP'],
  降钙素原: ['PCT'],
  血沉: ['ESR'],
  血培养: ['血培养'],
  痰培养: ['痰培养'],
  流感病毒抗原: ['流感病毒抗原'],
  'γ-干扰素释放试验': ['γ-干扰素释放试验'],
  乙肝表面抗原: ['乙肝表面抗原'],
  肌钙蛋白: ['TNI'],
  B型钠尿肽: ['BNP'],
  凝血功能: ['PT', 'APTT', 'FIB'],
  'D-二聚体': ['DD'],
  血气分析: ['PH', 'PO2', 'PCO2', 'HCO3', 'LAC', 'COHB'],
  血型: ['血型'],
  甲状腺功能: ['TSH', 'FT3', 'FT4'],
  胰岛功能: ['CPEP'],
  '血β-HCG': ['HCG'],
  尿妊娠试验: ['尿妊娠试验'],
  铁蛋白: ['FER', 'MCV'],
  风湿三项: ['RF', 'CCP'],
  抗核抗体: ['抗核抗体'],
  肿瘤标志物: ['AFP', 'CEA'],
  前列腺特异性抗原: ['PSA'],
  碳13呼气试验: ['碳13呼气试验'],
  过敏原检测: ['吸入及食物过敏原', 'EOS'],
  脑脊液检查: ['脑脊液检查'],
}

/**
 * Parts the mixed ids of a panel: in 过敏原检测, EOS is an analyte and 吸入及食物过敏原 is not, which leaves a
 * SignId.
 */
export const isAnalyte = (id: string): id is AnalyteId => id in ANALYTES
/**
 * For HGB a girl of 5 gets [112, 149], at 10 the common [130, 175], and from 14 on the women's
 * [115, 150].
 */
export const rangeOf = (id: AnalyteId, { gender, age }: Pick<Patient, 'gender' | 'age'>) => {
  // Women fall back on the common range here, so the last line needs no check for a missing one.
  const { range, women = range, child }: Analyte = ANALYTES[id]
  // Age goes before sex: under 6 a child's range wins for girls and boys alike. Without one, as
  // for ESR, a girl of 4 gets the common [0, 15].
  if (age < 6 && child) return child
  return gender === '女' && age >= 14 ? women : range
}
