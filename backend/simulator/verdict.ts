import { namesDisease } from '../../src/lib/diagnosis'
import type { CaseFile } from './case'

const plain = (text: string) =>
  text
    .normalize('NFKC')
    .replace(/[\s,，。.、;；:："“”?？!！()（）]/g, '')
    .replace(/^(我觉得|考虑|诊断(为|是)?|应该是|可能是|初步诊断|疑似|怀疑|是)+/, '')
    .toUpperCase()

/** Side and degree say nothing about which illness it is. */
const bare = (text: string) =>
  text.replace(/(左|右|双)[侧上中下]*|[上中下]段|急性|轻度|中度|重度|典型的?/g, '')

const OPPOSITES: ReadonlyArray<readonly [string, string]> = [
  ['急性', '慢性'],
  ['2型', '1型'],
  ['缺铁', '再生障碍'],
]

/** Whether the named diagnosis is the illness: by its name or another usual one, also inside a longer diagnosis. */
export function diagnosed(file: CaseFile, text: string) {
  if (namesDisease(text, file.disease)) return true
  const said = plain(text)
  if (!said || /不是|排除|除外|没有/.test(said)) return false
  if (OPPOSITES.some(([right, wrong]) => file.disease.includes(right) && said.includes(wrong))) return false
  return [file.disease, ...file.also].map(plain).some((name) => {
    const core = bare(name)
    return said === name || bare(said) === core || (core.length > 2 && said.includes(core))
  })
}

const ILLNESS = /[炎病症癌瘤疝疹梗孕亢减扑喘痢衰塞层卒]$|梗死|中风|脓肿|骨折|异位|[A-Z]{3}/

/** Right, a neighbour that had to be told apart from it, or plainly another illness. */
export function judged(file: CaseFile, text: string): 'right' | 'near' | 'wrong' {
  if (diagnosed(file, text)) return 'right'
  const near = file.care.against
    .flatMap(([label, words]) => [...label.split(/[或、]/), ...words.split('|')])
    .some((name) => name.length > 1 && ILLNESS.test(name) && namesDisease(text, name))
  return near ? 'near' : 'wrong'
}
