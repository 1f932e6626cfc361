/** What can be wrong with a question, as its readers report it. */
export const QUESTION_PROBLEMS = {
  stem_error: '题干错误',
  answer_error: '答案错误',
  option_error: '选项错误',
  explanation: '解析问题',
  display: '显示排版',
  duplicate: '重复题目',
  classification: '分类错误',
  outdated: '内容过时',
}
