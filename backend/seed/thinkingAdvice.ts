/** What a weak side of somebody's work leads to, and how to practise it; by the key that evaluations use. */
export const SIDES: Record<string, { impact: string; advice: string }> = {
  information_completeness: {
    impact: '漏掉的要点会让鉴别诊断少一条线索，也可能漏掉用药禁忌。',
    advice: '结束前按“起病、性质、伴随、缓解、既往、用药、过敏”过一遍，缺哪项补哪项。',
  },
  information_accuracy: {
    impact: '细节没有核实，诊断依据就站不稳。',
    advice: '每个主要症状追问时间、程度和变化，最后用一句话小结，请病人核对。',
  },
  logical_flow: {
    impact: '顺序跳来跳去，容易遗漏，对方也跟不上。',
    advice: '先主诉和现病史，再既往史和个人史；换话题时说一句过渡。',
  },
  clinical_relevance: {
    impact: '病史、检查和结论没有互相印证，容易多查，也容易漏查。',
    advice: '开每项检查前先说出它要证实或排除什么。',
  },
  communication: {
    impact: '对方不愿多说，关键信息就问不出来。',
    advice: '先自我介绍，听到担心时先回应情绪，再继续提问。',
  },
  diagnosis_accuracy: {
    impact: '方向一旦偏了，后面的检查和治疗都会跟着偏。',
    advice: '给出诊断前至少列出三个鉴别诊断，各写一条支持和反对的证据。',
  },
  structure_completeness: {
    impact: '必备项目缺失，别人无法凭病历接手病人。',
    advice: '动笔前先看一遍必备项目，写完逐项打勾。',
  },
  content_accuracy: {
    impact: '写下的和问到的对不上，会误导接手的同事。',
    advice: '对照接诊记录写现病史，数字和时间逐一核对。',
  },
  normative_writing: {
    impact: '口语化的描述会削弱病历的证据力。',
    advice: '用医学术语替换口语，删去与诊断无关的句子。',
  },
  writing_standard: {
    impact: '看不出书写缺陷，自己写时也容易犯同样的错。',
    advice: '质控时先看时限、签名和必备项目，再看内容。',
  },
  diagnostic_thinking: {
    impact: '看不出诊断依据的漏洞，就难以发现自己推理中的漏洞。',
    advice: '读病案时自问：每个诊断有没有依据，不支持的证据有没有解释。',
  },
  course_quality: {
    impact: '病程里该分析的变化没有分析，处置就失去依据。',
    advice: '逐日对照病程：病情变了，分析和处理有没有跟上。',
  },
  safety_core_system: {
    impact: '漏掉核心制度的缺陷，可能就是一次安全事件。',
    advice: '把三级查房、会诊、危急值和交接班列成清单，逐条核对。',
  },
  consent_communication: {
    impact: '知情同意有缺陷，病人和医生都失去保护。',
    advice: '核对同意书里的风险、替代方案、签字人和时间。',
  },
}

/**
 * Has the same two fields as an entry of SIDES but names no particular side, so it can be shown
 * for any key that SIDES lacks. Such a lookup gives undefined although the Record type promises an
 * entry. The last five keys there equal the dimension codes in records/rules.ts, and no type ties
 * them together: a dimension added or renamed there needs its entry here by hand.
 */
export const OTHER_SIDE = {
  impact: '这一项拉低了整体表现。',
  advice: '回看最近一次评价里的改进点，下次训练只盯住这一项。',
}
