/** Words that stand in names of diseases without naming one. */
const BARE = /^(急性|慢性|综合征|障碍|中毒|休克|感染|结石|溃疡|疾病|肺疾病|出血)+$/
const ILLNESS =
  /[炎病症癌瘤疝疹]|梗死|梗阻|高血压|贫血|结核|哮喘|气胸|骨折|血肿|妊娠|痛风|亢进|减退|衰竭|颤动|硬化|突出|增生|头痛|青光眼|疱疹|综合征|障碍|中毒|休克|感染|结石|溃疡/
const DENIED = /不是|排除|除外|没有/

/** Whether a diagnosis names this disease, in full or by a longer or a shorter name. */
export function namesDisease(diagnosis: string, disease: string) {
  const said = diagnosis.replace(/\s/g, '')
  if (!disease || DENIED.test(said)) return false
  if (said.includes(disease)) return true
  return said.length > 1 && disease.includes(said) && ILLNESS.test(said) && !BARE.test(said)
}
