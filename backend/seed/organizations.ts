/**
 * Lists the organizations a user can belong to, each with its place and departments. The
 * organization helper turns a short line of arguments into a full entry and looks up an icon for
 * each department by name.
 */
export interface Organization {
  id: string
  name: string
  province_name: string
  city_name: string
  is_default: boolean
  departments: Array<{ name: string; icon: string }>
}

/**
 * Keyed by the exact department name; a name that is missing here gets an empty icon and no error.
 */
const ICONS: Record<string, string> = {
  内科: '🩺',
  心内科: '❤️',
  呼吸科: '🫁',
  消化内科: '🍽️',
  神经内科: '🧠',
  内分泌科: '🍬',
  肾内科: '💧',
  血液科: '🩸',
  外科: '🩹',
  普外科: '🏥',
  骨科: '🦴',
  泌尿外科: '🚰',
  妇产科: '🤰',
  儿科: '🧒',
  急诊科: '🚑',
  重症医学科: '💓',
  感染科: '🦠',
  肿瘤科: '🎗️',
  皮肤科: '🧴',
  眼科: '👁️',
  口腔科: '🦷',
  耳鼻喉科: '👂',
  中医科: '🌿',
  康复科: '🦽',
  全科: '🏡',
}

/**
 * Departments come as one string split at spaces, so a name cannot contain a space. '内科 外科' gives
 * two entries; without the argument, filter drops the single empty piece and the list is empty.
 */
const organization = (
  id: string,
  name: string,
  province_name: string,
  city_name: string,
  departments = '',
): Organization => ({
  id,
  name,
  province_name,
  city_name,
  is_default: false,
  departments: departments
    .split(' ')
    .filter(Boolean)
    .map((department) => ({ name: department, icon: ICONS[department] ?? '' })),
})

/**
 * Only org0 is the default: its spread comes first, so true replaces the helper's false.
 */
export const organizations: Organization[] = [
  { ...organization('org0', '云岐舟', '', ''), is_default: true },
  organization(
    'org1',
    '云岐医学院附属医院',
    '山西省',
    '太原市',
    '内科 心内科 呼吸科 消化内科 神经内科 内分泌科 肾内科 血液科 外科 骨科 泌尿外科 妇产科 儿科 急诊科 重症医学科 感染科 肿瘤科 皮肤科 眼科 中医科',
  ),
  organization('org2', '汾河第一人民医院', '山西省', '太原市', '内科 外科 妇产科 儿科 急诊科 口腔科'),
  organization('org3', '云冈医学高等专科学校', '山西省', '大同市'),
  organization('org4', '平阳市中心医院', '山西省', '临汾市', '内科 普外科 骨科 妇产科 儿科 急诊科'),
  organization('org5', '秦川大学医学部', '陕西省', '西安市', '内科 外科 妇产科 儿科 神经内科 感染科'),
  organization('org6', '渭滨中医医院', '陕西省', '宝鸡市', '中医科 康复科 内科 骨科'),
  organization('org7', '嵩阳人民医院', '河南省', '郑州市', '心内科 呼吸科 消化内科 普外科 骨科 急诊科 眼科'),
  organization('org8', '洛水护理学院', '河南省', '洛阳市', '内科 外科 妇产科 儿科'),
  organization('org9', '汴河社区卫生服务中心', '河南省', '开封市', '全科 儿科 康复科'),
]
