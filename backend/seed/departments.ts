/**
 * Holds the fixed list of departments with their display texts, and a check that a value names one
 * of them. The small department factory lets an entry state a mode flag only where it differs from
 * the usual.
 */
export interface Department {
  name: string
  description: string
  emoji: string
  /**
   * Left undefined unless an entry sets it, so readers must tell undefined from false. The list
   * only ever sets false, once for each of the two flags.
   */
  enable_blind_mode?: boolean
  enable_specified_mode?: boolean
}

const department = (
  emoji: string,
  name: string,
  description: string,
  modes: Partial<Department> = {},
): Department => ({
  name,
  description,
  emoji,
  ...modes,
})

export const departments: Department[] = [
  department('🩺', '内科', '常见内科疾病的接诊与鉴别'),
  department('🔪', '外科', '急腹症与普外科常见病'),
  department('❤️', '心内科', '胸痛、心悸与心力衰竭'),
  department('🫁', '呼吸内科', '咳嗽、咳痰与呼吸困难'),
  department('🍽️', '消化内科', '腹痛、反酸与肝病'),
  department('🧠', '神经内科', '头痛、无力与言语障碍'),
  department('🧪', '内分泌科', '血糖、甲状腺与代谢'),
  department('💧', '肾内科', '水肿、蛋白尿与肾功能异常'),
  department('🩸', '血液科', '贫血、出血与血象异常'),
  department('🦴', '风湿免疫科', '关节肿痛与自身免疫病'),
  department('🦠', '感染科', '发热、肝炎与传染病'),
  department('🤰', '妇产科', '月经异常、腹痛与妊娠相关'),
  department('👶', '儿科', '孩子不会说，先听家长讲'),
  department('🚑', '急诊科', '病情急、信息少，先稳住再追问', { enable_specified_mode: false }),
  department('🦿', '骨科', '外伤、腰腿痛与关节'),
  department('🚻', '泌尿外科', '排尿异常、血尿与结石'),
  department('🧩', '神经外科', '头部外伤与颅内占位'),
  department('🎐', '心胸外科', '胸部外伤与肺部外科'),
  department('👁️', '眼科', '视力下降、眼红与眼痛'),
  department('👂', '耳鼻喉科', '耳痛、鼻塞与咽喉不适'),
  department('🦷', '口腔科', '牙痛与口腔黏膜'),
  department('🧴', '皮肤科', '皮疹、瘙痒与水疱'),
  department('💭', '精神心理科', '情绪、睡眠与压力，先建立信任', { enable_blind_mode: false }),
]

/**
 * Needs an exact match with a listed name. It accepts any value because strict comparison rejects
 * non-strings, and a true result narrows the type to string.
 */
export const isDepartment = (name: unknown): name is string => departments.some((one) => one.name === name)
