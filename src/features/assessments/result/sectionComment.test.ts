/*
 * Runs one comment that mixes the known line forms through the parser, then texts that must give
 * null.
 */
import { expect, it } from 'vitest'
import { parseSectionComment } from './sectionComment'

it('finds scores, praise, advice and facts in a comment', () => {
  // 120分 is capped at 100, '问题：3分' is an issue although it looks like a score, and the second 总评
  // replaces the first.
  const comment = `
    信息完整性：85分 — 问诊较全面
    诊断准确性: 92 分
    书写：120分
    客观题卷面分：45/50
    总评：先写的
    问题：未询问过敏史；未做鉴别诊断;
    问题：3分
    薄弱环节：鉴别诊断、病史采集
    缺失字段：现病史，既往史
    📝 主观题逐题评分（共两题）
    第1题：8分 — 思路清楚
    第2题：5分
    改进建议：多练习
    优点：有条理
    总评：后写的
    沟通：80分，还行
    别的话`
  expect(parseSectionComment(comment)).toEqual({
    dims: [
      { name: '信息完整性', score: 85, desc: '问诊较全面' },
      { name: '诊断准确性', score: 92, desc: '' },
      { name: '书写', score: 100, desc: '' },
    ],
    stats: ['客观题卷面分：45/50'],
    issues: ['未询问过敏史', '未做鉴别诊断', '3分', '鉴别诊断', '病史采集'],
    missing: ['现病史', '既往史'],
    subBlock: ['第1题：8分 — 思路清楚', '第2题：5分'],
    suggestions: ['多练习'],
    strengths: ['有条理'],
    summary: '后写的',
    plain: ['沟通：80分，还行', '别的话'],
  })
})

// The scored lines here just miss the limits: names of one and fifteen characters, and a score of
// four digits.
it.each([
  '',
  '  \n ',
  '写得不错\n继续努力',
  '字：85分',
  '一二三四五六七八九十一二三四五：85分',
  '完整性：1200分',
])('leaves %j as it is', (text) => expect(parseSectionComment(text)).toBeNull())
