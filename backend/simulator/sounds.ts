/** Characters that sound alike, by syllable: typing by sound confuses them. */
const SYLLABLES: Record<string, string> = {
  fa: '发法罚伐乏',
  shao: '烧稍少哨勺捎',
  ke: '咳可科克渴刻课颗',
  sou: '嗽搜艘嗖漱',
  tan: '痰谈弹坛谭叹探',
  teng: '疼腾藤滕',
  tong: '痛通同统童桶',
  xiong: '胸凶兄熊雄汹',
  men: '闷门们焖',
  tou: '头投透偷',
  yun: '晕云运韵孕',
  guo: '过国果锅裹',
  min: '敏民闽皿抿',
  yao: '药要摇腰咬',
  yan: '烟言眼盐演岩炎咽',
  chou: '抽臭愁丑筹',
  jiu: '酒久就九旧救',
  he: '喝和河合核盒',
  duo: '多夺朵躲堕',
  la: '拉啦辣蜡',
  du: '肚度读独堵毒',
  zi: '子字自紫姿',
  e: '恶饿额鹅',
  xin: '心新信欣辛',
  tu: '吐图土途突兔',
  ou: '呕欧偶藕',
  huang: '慌黄皇荒晃',
  qi: '气起期奇器汽齐',
  duan: '短段断端',
  shou: '手首受收瘦守',
  shu: '术数树书输熟',
  yue: '月越约阅悦',
  jing: '经精京静净景',
  da: '大打答达',
  xiao: '小笑校晓消',
  bian: '便变边遍编',
  shui: '睡水谁税',
  mian: '眠面棉免',
  wei: '胃位为味围喂',
  kou: '口扣寇',
  xue: '血学雪穴',
  ya: '压呀牙鸭押',
  tang: '糖唐汤堂躺烫',
  niao: '尿鸟',
  zhong: '肿种重中钟',
  ma: '麻马吗妈骂',
  han: '汗汉寒喊旱',
  leng: '冷愣楞',
  yang: '痒养样羊氧',
  lei: '累类泪雷',
  shi: '时是事十食史石',
  hou: '候后厚喉猴',
  yi: '遗医一已以衣',
  chuan: '传船穿喘串',
  bing: '病并兵饼冰',
}

/**
 * Words come out in this spelling. They are tried in order, and a later match may overwrite an
 * earlier one.
 */
const KEYWORDS =
  '发烧 咳嗽 咳痰 胸痛 胸疼 胸闷 头疼 头痛 头晕 肚子疼 肚子痛 胃疼 胃痛 恶心 呕吐 拉肚子 心慌 气短 过敏 手术 抽烟 吃药 喝酒 月经 大便 小便 睡眠 胃口 血压 血糖 遗传 多久 时候 出汗 发冷 发麻 水肿 疼痛'.split(
    ' ',
  )

/**
 * If a character stands under two syllables, the first one listed wins.
 */
const syllableOf = new Map<string, string>()
for (const [syllable, characters] of Object.entries(SYLLABLES))
  for (const character of characters) if (!syllableOf.has(character)) syllableOf.set(character, syllable)

/**
 * A character without a listed syllable stands for itself, so it matches only itself.
 */
const spell = (text: string) => [...text].map((character) => syllableOf.get(character) ?? character)

/** Puts the medical word where another of the same sound was typed ("法烧" becomes "发烧"). */
export function mendTyping(text: string) {
  // Split by character, so that an index here is the same place in `sounds`.
  const characters = [...text]
  // Worked out once and still right after a replacement, because the word put in has the same
  // length and the same sounds.
  const sounds = spell(text)
  for (const word of KEYWORDS) {
    const wanted = spell(word)
    // "法烧" spells fa, shao like "发烧", so both characters are replaced at 0. A text shorter than
    // the word is never entered.
    for (let at = 0; at + wanted.length <= sounds.length; at++)
      if (wanted.every((sound, index) => sounds[at + index] === sound))
        characters.splice(at, wanted.length, ...word)
  }
  return characters.join('')
}
