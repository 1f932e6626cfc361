import { mind } from './bedside'
import type { CaseFile } from './case'

/** Spoken to the patient, or to somebody who is with him. */
const COMFORTS =
  /^(?!.*(\d|护士|吸氧)).*((您|你|大爷|大妈|阿姨|姑娘|小伙子|小朋友|宝贝|宝宝).{0,6}(别|不要|不用)(怕|紧张|急|担心|慌)|慢慢(呼吸|喘)|(跟着|听)我.{0,4}(呼吸|吸气|喘))|^(阿姨|大爷|大妈|大哥|大姐|姑娘|小姑娘|小伙子|老人家|老师傅|小朋友|宝贝|宝宝|叔叔|爷爷|奶奶)[，,]|(你|您)别睡|^别(怕|紧张|慌)(啊|了)?[，,].*我们?(都|也)?在/

const RELATIVES =
  /^(家属|您|你)(是吧|是(他|她|孩子|病人)的?(老公|爱人|妈妈|爸爸|儿子|女儿|老伴|家属|家人|妻子|丈夫)|(就)?是家属)|^(孩子)?(妈妈|爸爸|家属)[，,]?(您|你)|^(阿姨|叔叔|大姐|大哥|大妈|大爷)，?.{0,6}您的?(爱人|老伴|老公|孩子|女儿|儿子|母亲|父亲|妈|爸)/

/** The doctor speaks to the patient or to relatives: the nurse only sees to it that they listen. */
export function spokenTo(line: string, now: CaseFile) {
  if (RELATIVES.test(line)) return `${/签/.test(line) ? '笔和同意书递过去了' : '家属在听'}，这边我守着`
  if (!COMFORTS.test(line)) return null
  const how = mind(now)
  if (/^(人迷糊|叫不醒|人一点反应都没有)/.test(how)) return '我也在喊他，拉着他的手呢'
  return /听得见|听见|能说话|点点头|眨/.test(line) ? how : '他点头了'
}
