import type { Seed } from '../core'
import { hash } from '../simulator/dice'
import { organizations } from './organizations'

/** Somebody who trains elsewhere: they fill the rankings, and people compare themselves with them. */
export interface Colleague {
  id: string
  name: string
  /** Empty for somebody of no organisation. */
  organization_id: string
  organization_name: string
  is_vip: boolean
  anonymous: boolean
  /** Credits on the day `since`; they have gone on training from there. */
  credits: number
  since: string
  /** How many days out of ten they train. */
  zeal: number
  /** Average scores out of 100. */
  scores: { consultation: number; medical: number; exam: number }
}

const NAMES =
  '王思源 李清和 张若宁 刘景行 陈知夏 杨亦舟 赵书航 黄婉清 周以安 吴承泽 徐静姝 孙明哲 马晓棠 朱砚秋 胡嘉树 ' +
  '郭念慈 何沐阳 高远 林听雨 罗锦程 郑怀瑾 梁月 谢长宁 宋临川 唐雨桐 许望舒 韩子墨 冯秋实 邓朗 曹语嫣 ' +
  '彭泽宇 曾静好 肖云帆 田野 董文博 袁可欣 潘若水 于海宁 蒋南乔 蔡元朗 余佳音 杜文君 叶知秋 程雪梅 苏敏 ' +
  '魏然 吕思齐 丁晓峰 任平 沈嘉禾 姚远 卢建国 姜晚晴 崔灏然 钟灵 谭青岚 陆行舟 汪洋 范仲平 金玉兰'

const HOUSES = organizations.filter(({ is_default }) => !is_default)

export const seedColleagues = (seed: Seed): Colleague[] =>
  NAMES.split(' ').map((name, index) => {
    const roll = (what: string, sides: number) => hash(`${name}:${what}`) % sides
    // every third works where the demo accounts do
    const house = index % 15 === 14 ? undefined : HOUSES[index % 3 ? roll('house', HOUSES.length) : 0]
    const zeal = 2 + roll('zeal', 7)
    const score = (what: string) => 58 + zeal + roll(what, 16) + roll(`${what}+`, 14)
    return {
      id: `col${101 + index}`,
      name,
      organization_id: house?.id ?? '',
      organization_name: house?.name ?? '',
      is_vip: roll('vip', 3) === 0,
      anonymous: roll('anonymous', 7) === 0,
      credits: 40 + Math.round(zeal ** 2 * 5 * roll('credits', 20)),
      // a week back, so that this week is always part of the total
      since: seed.at(-7, '00:00'),
      zeal,
      scores: { consultation: score('talk'), medical: score('record'), exam: score('exam') },
    }
  })
