import {
  AHEAD,
  any,
  asked,
  careOf,
  colleague,
  item,
  numbers,
  span,
  STAFF_NODS,
  story,
  type Maker,
} from './script'

export const wardRound: Maker = (file, patient) => {
  const care = careOf(file)
  return {
    ...colleague,
    opening: `好，轮到${patient.age}岁这位了。你管的床，先把病史报一下。`,
    items: [
      item('主诉和病程', [story(file), span], 2, '先说病史：什么症状来的，多长时间？', {
        more: '症状说了，时间呢？讲完整。',
      }),
      item('阳性体征', care.signs, 2, '查体有什么阳性发现？', { more: '还有没有别的体征？' }),
      item('检查结果', care.tests, 2, '化验和影像怎么说？', { more: '就这一项？其他检查支持吗？' }),
      item('鉴别诊断', care.against, 1, '还要跟什么病鉴别？怎么排除的？', { react: '嗯，鉴别想到了。' }),
      item('治疗方案', care.treatment, 2, '治疗上你怎么安排？', { more: '方向对，再具体一点。' }),
      item('观察重点', care.watch, 1, '接下来几天，最要盯住什么？', { only: AHEAD }),
    ],
    nods: STAFF_NODS,
    done: '行，汇报得比较完整。回去把今天的查房记录写好，下午我来看。',
  }
}

export const caseDiscussion: Maker = (file) => {
  const care = careOf(file)
  return {
    ...colleague,
    opening: '主持人：人齐了，我们开始。请汇报医师先介绍病例特点。',
    items: [
      item(
        '病例特点',
        [story(file), span, ...care.signs],
        3,
        '王主任：病例特点再概括一下，症状、时间、体征。',
        { more: '王主任：还不够完整，体征呢？' },
      ),
      item('支持证据', care.tests, 2, '检验科陈老师：支持这个诊断的检查证据有哪些？', {
        more: '检验科陈老师：还有没有别的结果佐证？',
      }),
      item('鉴别诊断', care.against, 2, '李医生：我有个疑问，为什么不是别的病？至少说两个鉴别。', {
        more: '李医生：只排除了一个，另一个呢？',
      }),
      item('治疗方案', care.treatment, 2, '王主任：那治疗怎么定？', { more: '王主任：再说具体些。' }),
      item('难点和风险', care.watch, 1, '护士长：护理上要特别防什么？', { only: AHEAD }),
    ],
    nods: ['主持人：好，记下了。', '王主任：嗯，有道理。'],
    goOn: ['主持人：好，请讲。', '王主任：嗯，接着说。'],
    after: '主持人：散会了，有事会后再聊。',
    later: '王主任：这个问题很好，会后查查文献，下次你来讲。',
    unknown: '王主任：这个问题抛回给你，你自己怎么看？',
    again: '主持人：刚才的问题还没回答。',
    open: '主持人：时间到了。「…」会后请补充材料，下次接着讨论。',
    voices: true,
    done: '主持人：意见比较一致了，按这个方案走，病程里把今天的讨论记清楚。散会。',
  }
}

/** "想请您看一下" says that help is wanted, not yet what for. */
const PURPOSE =
  '(请|帮忙|协助|麻烦).{0,24}(看看|判断|决定|评估|调整|排除|明确|处理|手术|方案|止血)|需不需要|要不要|该不该|会诊目的'

export const referral: Maker = (file) => {
  const care = careOf(file)
  const own = file.care?.colleague
  return {
    ...colleague,
    opening: '你好，我是来会诊的。病人什么情况？主要想让我们解决什么问题？',
    items: [
      item(
        '会诊目的',
        own ? [own.purpose, ['会诊目的', PURPOSE]] : any('会诊目的', PURPOSE),
        1,
        '先说目的：叫我来，是想定诊断，还是定治疗？',
        { react: '明白了，目的清楚。' },
      ),
      item('主诉和病程', [story(file), span], 2, '什么症状来的，多长时间了？', { more: '多长时间了？' }),
      item('阳性体征', care.signs, 1, '查体有什么阳性的？'),
      item('检查结果', care.tests, 2, '做过哪些检查？结果是什么？', { more: '别的结果出来了吗？' }),
      item('已做的治疗', care.treatment, 1, '现在用着什么？效果怎么样？'),
      ...asked(own?.asks),
    ],
    nods: ['嗯。', '好，这个我记下。', '行。'],
    unknown: '这个等我看过病人再定，你先把情况说完。',
    open: '好，大概清楚了。「…」你补在会诊单上，我先去看病人。',
    later: '具体的我写在会诊单上，有变化随时打我电话。',
    done: own
      ? `好，情况我清楚了。${own.advice}会诊单我现在写。`
      : '好，情况我清楚了，我去看一下病人，会诊意见写在单子上。',
  }
}

export const handover: Maker = (file, patient) => {
  const care = careOf(file)
  return {
    ...colleague,
    opening: `辛苦了，我来接班。听说姓${patient.name.slice(0, 1)}的这位是重点病人，你交代一下。`,
    items: [
      item(
        '诊断和入院原因',
        [[file.disease, `${file.disease}|${file.also.join('|')}`], story(file)],
        1,
        '什么病收进来的？',
      ),
      item(
        '目前生命体征',
        any('目前生命体征', `(体温|血压|心率|脉搏|血氧|呼吸|生命体征).{0,8}(${numbers}|平稳|正常|稳定)`),
        1,
        '现在生命体征怎么样？报个数。',
      ),
      item('今天的处理', care.treatment, 1, '今天都做了什么处理？', { react: '嗯，处理我知道了。' }),
      item(
        '待办和待回报的结果',
        any(
          '待办',
          '待|还没(出|回)|等.{0,8}(结果|报告|培养|药敏|病理|回报)|没回|复查|明早|明天|今晚.{0,6}(查|做|抽)',
        ),
        1,
        '有没有还没回来的结果、今晚要做的事？',
      ),
      item('可能的变化和应对', care.watch, 1, '夜里最可能出什么状况？出了我先怎么办？', { only: AHEAD }),
      item('家属沟通', any('家属沟通', '家属|家里人|儿子|女儿|爱人|老伴|谈过|签'), 1, '跟家属谈到哪一步了？'),
      ...asked(file.care?.colleague.asks.slice(0, 1)),
    ],
    nods: ['嗯，记下了。', '好。', '明白。'],
    unknown: '这我刚来，还不清楚，你说。',
    after: '好，放心吧。',
    open: '行，那「…」我自己再翻翻病历。你回去休息吧。',
    later: '行，有事我给你打电话。',
    done: '好，我都记下了，一会儿先去床边看一眼。你回去休息吧。',
  }
}
