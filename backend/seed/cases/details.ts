/*
 * Adds to a finished case what a patient says only when asked further: the names and doses of
 * pills, how a pain behaves at night, what an operation was. detailed looks the extras up in
 * DETAILS by the case id, turns them into a list of topics with their sides and merges each into
 * the matters of the case. matterOf brings the different ways of writing a matter into one shape
 * for that, and took does the same for the four answers about a medicine. Whatever the case
 * already says wins over the extras, so they can fill gaps but never contradict it.
 */
import type { CaseFile, Matter, Matters } from '../../simulator/case'

/**
 * The four answers about a medicine, always in this order: what it is called, how much was taken,
 * since when, and what it did. Each is a whole sentence in the patient's words, not a bare value.
 * As all four are plain strings, the type cannot notice two that have been swapped.
 */
type Took = readonly [called: string, amount: string, onset: string, effect: string]
/**
 * Gives the four places of the tuple the names they have in a Matter. There is no say among them,
 * so spreading the result never replaces an opening answer; whoever uses it has to see where that
 * comes from.
 */
const took = ([called, amount, onset, effect]: Took): Omit<Matter, 'say'> => ({
  called,
  amount,
  onset,
  effect,
})

/**
 * Each part is optional: d901 has only daily, d1401 only remedy and d105 only more. What is given
 * as remedy ends up under the topic 'remedy', and what is given as daily under 'medication'.
 */
interface Details {
  /** What was taken for this illness, and what is taken all the year round. */
  remedy?: Took
  /**
   * Brings no opening answer of its own. That has to come from the medication the case tells or
   * from a say under more.medication; the reason for taking it, as in d103, is put under
   * more.medication as trigger.
   */
  daily?: Took
  /** More sides of what the case tells anyway, or further things. */
  more?: { readonly [topic in keyof Matters]: Partial<Matter> }
}

/** What comes out on asking further: names and doses of pills, details of an operation, of a pain, of a night. */
const DETAILS: Record<string, Details> = {
  d101: {
    remedy: [
      '布洛芬，还有感冒冲剂。',
      '布洛芬一次一粒，一天两三回。',
      '烧起来那天晚上就吃上了，三天了。',
      '能退，过五六个钟头又烧上来。',
    ],
    more: {
      fever: { pace: '夜里一下子就烧起来了。', night: '夜里烧得最高。' },
      cough: {
        character: '带痰的咳，一阵一阵的。',
        worse: '躺下、说话说多了就咳。',
        relief: '喝口热水能压一会儿。',
        posture: '躺下咳得多，坐起来好点。',
      },
      chestPain: { severity: '能忍，就咳嗽那一下受不了。', pattern: '咳嗽、喘大气才疼，不动就不疼。' },
      sleep: { say: '夜里咳，睡不踏实。', posture: '往右边侧着睡，不那么扯着疼。' },
    },
  },
  d102: {
    remedy: [
      '就是金银花，没吃过正经药。',
      '抓一把泡一暖壶，当水喝。',
      '喝了有一个多月。',
      '没用，越喝小便越多。',
    ],
    more: { thirst: { night: '半夜也得爬起来灌一大杯。', pattern: '一天到晚都渴。' } },
  },
  d103: {
    remedy: ['奥美拉唑，药店买的。', '难受了吃一粒，一天一回。', '上个月吃过两天。', '吃了能好，停了又疼。'],
    daily: ['布洛芬。', '疼了就吃一粒，一天一两粒。', '一个来月了。', '腰是不疼了，胃更难受了。'],
    more: {
      medication: { trigger: '腰疼，自己买来吃的。' },
      stomachache: { posture: '弯着腰、按着点能好些。', moving: '跟走路干活没关系。' },
      backPain: { say: '老坐着，腰疼。', onset: '有小半年了。' },
    },
  },
  d201: {
    remedy: ['诺氟沙星，治拉肚子的。', '就吃了两粒。', '昨天晚上吃的。', '没用，该疼还是疼。'],
    more: { stomachache: { night: '半夜疼得最厉害，一宿没睡。', breathing: '咳嗽一下就震得疼。' } },
  },
  d202: {
    remedy: ['铝碳酸镁，嚼着吃的胃药。', '两片。', '昨晚疼起来的时候吃的。', '没用，又吐出来了。'],
    more: {
      sweat: { say: '疼得一头汗。' },
      stomachache: { night: '昨晚疼得一宿没睡。', posture: '平躺更顶得慌，弯着腰稍微好点。' },
    },
  },
  d203: {
    remedy: ['就说是止疼针，叫什么我没问。', '就打了一针。', '昨天上午打的。', '管了俩钟头，又疼。'],
    more: {
      hospital: { amount: '住了一个礼拜。', treatment: '下胃管、输液，住了一个礼拜好的。' },
      stomachache: { night: '夜里也是一阵一阵的，没法睡。', posture: '怎么躺都疼，蜷着稍微好点。' },
    },
  },
  d301: {
    remedy: ['速效救心丸。', '一回含了十粒。', '疼起来没一会儿就含上了。', '没用，一点没见轻。'],
    daily: [
      '硝苯地平，一个小黄片。',
      '一次一片，想起来才吃。',
      '开了有十来年了，吃吃停停的。',
      '吃的时候能降点，不吃又上去了。',
    ],
    more: {
      medication: { trigger: '血压高，大夫让吃的。' },
      before: { relief: '歇几分钟就好。', trigger: '走快了、上楼就闷。', treatment: '没治，歇歇就过去了。' },
      chestPain: { night: '夜里没疼，就是早上才疼的。', eating: '没吃早饭呢，跟吃东西没关系。' },
    },
  },
  d401: {
    remedy: ['布洛芬。', '就吃了一粒。', '上午疼的时候吃的。', '没什么用。'],
    more: {
      bleeding: { colour: '暗红的，有点发褐色。' },
      stomachache: {
        posture: '躺着不动能好点。',
        moving: '一动就疼得厉害。',
        breathing: '深吸气肩膀有点酸。',
      },
      births: { say: ['前年做过一次人流。', '没生过孩子。'], treatment: '在医院做的，休息了一个礼拜。' },
    },
  },
  d104: {
    remedy: [
      '沙丁胺醇，就那个蓝色的喷雾。',
      '一回喷两下，昨晚喷了四五回。',
      '昨晚喘起来就喷了。',
      '喷了能好一会儿，后来喷完了。',
    ],
    daily: [
      '沙丁胺醇，就那个蓝色的喷雾。',
      '喘的时候喷两下，不是天天喷。',
      '两年了，头一回犯的时候开的。',
      '管用，喷两下十来分钟就松快了。',
    ],
    more: {
      house: { say: '没铺地毯，就是被子、沙发上灰大。' },
      breathless: {
        severity: '说话都得断着说，晚上没法睡。',
        moving: '一动更喘。',
        worse: '换季、闻见灰、半夜的时候重。',
        pace: '一下子就喘上来了。',
        course: '从昨晚到现在，越来越喘。',
        treatment: '喷了那个蓝色的药，昨晚喷完了。',
      },
      allergy: { onset: '前年查过敏原查出来的。', severity: '碰了就喘、打喷嚏。' },
    },
  },
  d105: {
    more: {
      palpitation: { moving: '一动跳得更快。', worse: '着急、干活的时候更厉害。', relief: '歇着也跳。' },
    },
  },
  d106: {
    remedy: [
      '对乙酰氨基酚，药店买的。',
      '一次一片，昨晚到现在吃了三回。',
      '昨天下午吃的。',
      '能退两三个钟头，又烧上来。',
    ],
    more: {
      dysuria: { amount: '一天二十来趟，每次没几滴。', severity: '火辣辣地疼，都怕去厕所。' },
      urine: { colour: '浑的，有一回有点发红。' },
      polyuria: { say: '次数多，一天二十来趟，每次没几滴。' },
      fever: { pattern: '退了又烧，一阵冷一阵热的。', pace: '一下子就烧起来了。' },
      backPain: {
        onset: '昨天跟发烧一块儿疼的。',
        worse: '敲一下、颠一下就疼。',
        severity: '疼得直不起腰。',
      },
    },
  },
  d107: {
    more: { tired: { pace: '慢慢来的。', worse: '来月经那几天最没劲。', relief: '歇一会儿能好点。' } },
  },
  d108: {
    more: {
      alcohol: { amount: '一次三四两白酒。', onset: '二十来年了。' },
      dizzy: {
        pace: '慢慢来的。',
        posture: '站着坐着都晕，跟姿势没关系。',
        severity: '能扛，就是昏沉沉的没法干活。',
      },
    },
  },
  d302: {
    daily: ['氨氯地平。', '每天早上一片。', '吃了十年了。', '管用，平时一百四左右。'],
    more: {
      medication: { trigger: '血压高，十年前大夫让吃的。' },
      palpitation: {
        relief: '歇着能慢一点。',
        worse: '喝了酒、走快了更厉害。',
        night: '晚上躺下听着心跳，睡不踏实。',
      },
    },
  },
  d303: {
    daily: [
      '呋塞米，就那个利尿的。还有降压的缬沙坦。',
      '利尿的一天一片，早上吃。',
      '放完支架就吃上了，五年了。',
      '吃着脚就不肿，停了又肿。',
    ],
    more: {
      bloating: { say: '肚子有点胀，吃不下。' },
      surgery: {
        say: '五年前心脏放过支架。',
        onset: '五年前。',
        called: '放支架，放了一个。',
        effect: '放完好多了，这一年又喘上了。',
        course: '恢复得挺好，就这一年又喘上了。',
        amount: '就放了一个。',
      },
      medication: { quit: '停了有十来天了。' },
      breathless: { relief: '坐起来、开开窗户能缓过来。', worse: '躺平了、一动就喘。' },
      heart: { treatment: '放了一个支架。', onset: '五年前。' },
      sleep: { say: '夜里老憋醒，睡不成整觉。', posture: '得垫三个枕头，半坐着睡。' },
    },
  },
  d701: {
    daily: [
      '噻托溴铵，一个往嘴里吸的。',
      '说是一天吸一回，我想起来才吸一口。',
      '开了有两三年了。',
      '吸了能松快点。',
    ],
    more: {
      usage: { say: '就往嘴里吸一口，也不知道吸得对不对。' },
      job: { say: '以前在矿上，退了。', onset: '在矿上干了三十来年。' },
      cough: {
        night: '夜里还行，天快亮咳得凶。',
        worse: '天一冷、闻见烟味就咳得凶。',
        relief: '把痰咳出来就松快了。',
      },
      breathless: { posture: '躺平了憋，得垫高点。', relief: '坐下歇会儿能缓过来。' },
      sleep: { say: '睡不踏实，天不亮就咳醒。', posture: '垫高两个枕头睡。' },
    },
  },
  d702: {
    remedy: ['头孢，还有感冒药。', '头孢一天两回，一回两粒。', '前后吃了有半个月。', '没用，还是咳。'],
    more: { cough: { night: '夜里也咳几声。', pattern: '一天到晚都有，早晚多点。' } },
  },
  d801: {
    remedy: [
      '奥美拉唑，药店买的。',
      '难受了吃一片。',
      '吃了两三个月了，断断续续的。',
      '吃一片能管一天，第二天又烧。',
    ],
    more: {
      acid: { severity: '难受得睡不好觉。', worse: '吃饱了躺下最难受。', moving: '弯腰系鞋带就往上涌。' },
      sleep: { say: '夜里能呛醒。', posture: '垫高点睡好些，平躺就往上反。' },
    },
  },
  d802: {
    more: {
      sleep: { say: '肚子胀，睡不踏实，白天老犯困。' },
      bloating: { posture: '躺平了顶得慌，得垫高点。', severity: '胀得喘气都费劲。', worse: '吃完饭更胀。' },
    },
  },
  d901: {
    daily: [
      '降压的是硝苯地平，降糖的是二甲双胍。',
      '降压的一天一片，二甲双胍一天两回。',
      '吃了十来年了，有一顿没一顿的。',
      '吃的时候还行，不吃就高。',
    ],
  },
  d902: {
    remedy: ['布洛芬。', '疼了吃一粒。', '这回昨天下午就吃了。', '吃早了管用，吃晚了就压不住。'],
    daily: ['布洛芬。', '疼了吃一粒，一个月四五粒。', '吃了四五年了。', '吃早了管用，吃晚了就压不住。'],
    more: {
      light: { say: '怕，见光就疼得厉害，所以戴着墨镜。' },
      headache: {
        posture: '躺着不动好点。',
        pace: '先是隐隐的，个把钟头就厉害了。',
        radiation: '有时候带着脖子也僵。',
      },
    },
  },
  d1002: {
    remedy: ['就是糖盐水，自己兑的。', '喝了两三杯。', '昨天喝的。', '没用，喝了又吐了。'],
    more: { polyuria: { amount: '一晚上四五回。' }, breath: { say: '同学说我嘴里有股烂苹果味。' } },
  },
  d1201: {
    daily: ['头孢，名字全的我记不住。', '一天两回，吃了三天。', '半个月前吃的，早停了。', '感冒是好了。'],
    more: {
      medication: { trigger: '感冒的时候吃的。' },
      nosebleed: { say: '流过一回，捂了半天才止住。' },
      bleeding: {
        colour: '鲜红的。',
        amount: '不算多，漱漱口就止了。',
        relief: '按一会儿能止住。',
        pattern: '天天刷牙都出。',
      },
    },
  },
  d1301: {
    remedy: [
      '布洛芬，还有膏药。',
      '疼厉害了吃一粒，一天一两粒。',
      '吃了三个来月了，断断续续的。',
      '能管半天，过后又疼。',
    ],
    more: {
      walking: { say: '走路没事，就是手不行。' },
      jointPain: {
        worse: '早上起来、沾了凉水最重。',
        severity: '疼得拧不动毛巾。',
        character: '胀着疼，还僵。',
        night: '夜里也疼，没早上重。',
      },
    },
  },
  d1302: {
    remedy: ['布洛芬。', '就吃了一粒。', '昨天夜里疼醒了吃的。', '稍微好点，过一会儿又疼。'],
    more: {
      legPain: {
        night: '半夜疼醒的，夜里最厉害。',
        character: '火烧火燎的，一跳一跳地疼。',
        worse: '一碰、一下地就疼得钻心。',
        relief: '把脚架高点稍微好点。',
      },
    },
  },
  d1401: { remedy: ['奥美拉唑，当胃病吃的。', '一天一粒。', '吃了三四天。', '没用，还是没劲、恶心。'] },
  d204: {
    more: {
      labour: { say: '天天搬货，一袋五六十斤。' },
      lump: {
        pattern: '站着就出来，躺下就没了。',
        character: '软的，不疼，就是坠。',
        severity: '不疼，就是坠得难受。',
        night: '晚上躺下就没了。',
      },
    },
  },
  d205: {
    remedy: ['达喜，家里备的胃药。', '嚼了两片。', '昨晚疼起来的时候吃的。', '没用，越来越疼。'],
    more: {
      stomachache: {
        pace: '喝完酒没多久，一下子就疼起来了。',
        eating: '从昨晚疼起来就没敢吃。',
        worse: '平躺着更疼。',
        course: '一点没轻，越来越胀。',
      },
    },
  },
  d1501: {
    remedy: ['就是药店的止疼膏药。', '一天贴一张。', '贴了两个多礼拜。', '没用，按完更疼了。'],
    more: {
      labour: { say: '天天搬家具，都是重东西。' },
      hold: { say: '能憋住，没尿过裤子。' },
      backPain: {
        breathing: '一咳嗽、一打喷嚏就震得疼。',
        severity: '有七八分，直不起腰。',
        night: '夜里翻身就疼醒。',
        course: '腰好点了，腿上越来越疼。',
        moving: '走个一两百米就得蹲下歇歇。',
      },
      legPain: { breathing: '一咳嗽就顺着腿窜。', character: '过电一样。', onset: '扭了腰第二天腿就疼了。' },
      numb: { site: '左脚背，靠大脚趾那边。', onset: '有十来天了。' },
      injury: {
        say: ['前年也闪过一回腰，躺两天好了。', '这回是搬冰箱闪的，没摔过。'],
        onset: '三个礼拜前。',
      },
      sleep: { say: '翻个身就疼醒，睡不踏实。', posture: '平躺着睡，腿底下垫个枕头。' },
    },
  },
  d1502: {
    more: { legPain: { character: '胀着疼，一动就钻心。', worse: '一动就疼。', relief: '托着不动能好点。' } },
  },
  d1601: {
    remedy: ['就说是止疼针，叫什么没记住。', '打了一针。', '早上在社区医院打的。', '管了一个钟头，又疼。'],
    more: { bloodUrine: { colour: '红的，像洗肉水。', onset: '今天早上。', amount: '就刚才那一回。' } },
  },
  d1602: {
    remedy: [
      '普乐安，一种胶囊。',
      '一天三回，一回三粒。',
      '去年吃了两三个月。',
      '好像好点，也不明显，就停了。',
    ],
    daily: [
      '感冒胶囊，什么牌子忘了。',
      '一天两回，一回一粒。',
      '上个月感冒的时候吃了两天。',
      '感冒好了，小便更费劲了。',
    ],
    more: { hold: { say: '来了就得赶紧去，憋不住。' } },
  },
  d1701: {
    remedy: ['就叫止疼片，药店买的。', '一天吃一两片。', '吃了十来天了。', '管一会儿，过后又疼。'],
    daily: ['阿司匹林。', '一天一片，晚上吃。', '吃了七八年了。', '吃着心脏没再犯。'],
    more: {
      medication: { trigger: '心脏不太好，大夫让吃的，预防血栓。' },
      companion: { say: '闺女带我来的，在外头挂号。' },
      injury: { treatment: '没去医院，当时觉得没什么事。' },
    },
  },
  d1801: {
    more: {
      chestPain: {
        severity: '刚开始疼得动不了，现在好点。',
        posture: '坐着好点，躺下更憋。',
        worse: '一吸气、一动就疼。',
        course: '疼轻了点，喘还是喘。',
      },
    },
  },
  d402: {
    remedy: ['头孢，家里剩的。', '一天两回，一回两粒。', '昨天开始吃的。', '没压住，还烧起来了。'],
    more: {
      marriage: { say: '还没结婚，有男朋友。' },
      stomachache: { pattern: '一直疼，走路重。', severity: '能忍，走路得弯着腰。' },
    },
  },
  d403: { more: { vaginalBleeding: { colour: '暗红的，带血块。', course: '一个月比一个月多。' } } },
  d501: {
    remedy: [
      '美林，就是布洛芬的糖浆。',
      '一次四毫升，一天喂两回。',
      '前天晚上烧起来就喂了。',
      '能退，过五六个钟头又烧。',
    ],
    more: {
      touch: { say: '一碰就躲，说有点疼。' },
      fever: { night: '夜里烧得高。', pattern: '退了过几个钟头又烧。' },
      rash: { colour: '红的，有的顶上有小水泡。', course: '比早上又多了点。' },
    },
  },
  d502: {
    remedy: ['益生菌，冲着喝的。', '一天两包。', '昨天开始喂的。', '没见好，还是拉。'],
    more: {
      vomit: { amount: '头一天五六回，今天就一回。', colour: '就是吃进去的奶。', onset: '前天半夜先吐的。' },
    },
  },
  d1901: {
    remedy: [
      '消炎的眼药水，好像是氧氟沙星。',
      '滴了两三回，一回一滴。',
      '昨晚疼起来滴的。',
      '没用，还是胀。',
    ],
    daily: ['好像叫颠茄片，解痉的。', '就吃了两片。', '前天吃的。', '胃是不疼了。'],
    more: { light: { say: '右眼有点怕光，睁着难受。' } },
  },
  d2001: {
    remedy: ['布洛芬。', '一次一粒，昨天吃了两回。', '前天疼起来就吃了。', '能管几个钟头。'],
    more: { hearing: { night: '夜里疼得睡不着。', pattern: '一阵一阵地跳着疼。' } },
  },
  d2002: {
    remedy: ['氯雷他定。', '一天一片，犯了才吃。', '吃了快一年了，断断续续的。', '管用，吃了当天就好多了。'],
    more: { nose: { worse: '一碰猫狗、换被子、早上起来就厉害。' } },
  },
  d2101: {
    remedy: ['甲硝唑。', '一天三回，一回两片。', '吃了两天了。', '没怎么见好。'],
    more: {
      swelling: { say: '左边腮帮子肿了点。' },
      breath: { say: '嘴里有股味儿，自己都闻得到。' },
      toothache: {
        severity: '疼得吃不下饭、睡不着。',
        night: '夜里跳着疼，睡不好。',
        character: '胀着疼，一跳一跳的。',
      },
    },
  },
  d2201: {
    remedy: ['紫药水。', '一天抹两回。', '前天起泡就抹了。', '没用，还在往外起。'],
    more: {
      rash: { worse: '衣服一蹭就疼。', night: '夜里疼得睡不着。', pattern: '一阵一阵的，来了像过电。' },
    },
  },
  d2202: {
    remedy: ['炉甘石洗剂。', '抹了三四回。', '昨晚起疙瘩就抹了。', '当时凉快一下，过会儿又痒。'],
    daily: ['头孢。', '一天两回，吃了一天。', '前天吃的。', '牙是不疼了。'],
    more: {
      rash: { relief: '一块疙瘩几个钟头就下去了，别处又起。' },
      toothache: { say: '前天疼过，这会儿不疼了。' },
      medication: { trigger: '前天牙疼吃的。' },
    },
  },
  d2301: {
    remedy: ['褪黑素，网上买的。', '睡前一片。', '喝了……有一个来月吧。', '没什么用，还是醒得早。'],
    more: {
      selfHarm: { pattern: '……睡不着的时候会想，一个礼拜两三回吧。', onset: '……上礼拜吧，半夜醒了的时候。' },
      sleep: {
        pattern: '入睡还行，就是三四点准醒，醒了再也睡不着。',
        amount: '一天也就睡三四个钟头。',
        onset: '三个来月了。',
      },
      tired: { severity: '起个床都得攒半天劲。', relief: '晚上能松快一点。' },
    },
  },
  d2302: {
    more: {
      palpitation: {
        relief: '有事忙起来就好点。',
        severity: '能忍，就是静不下来。',
        worse: '一闲下来、要开会的时候就厉害。',
        night: '躺下就听着心跳，睡不着。',
      },
    },
  },
  d1001: {
    more: {
      tests: { say: '三年前体检说脖子那儿有个指标高，没当回事，没复查。' },
      throat: { say: '声音是比以前粗了，有点哑。' },
    },
  },
}

/**
 * A matter may be absent, a bare answer, a list of answers or an object with several sides.
 * Nothing gives an empty object, so it can be spread without a check; a string or a list becomes
 * the say of a new object, the cast merely quieting the type for lists. An object comes back as it
 * is, not copied, so callers may read and spread it but must not write to it.
 */
const matterOf = (entry: Matters[keyof Matters]): Partial<Matter> =>
  !entry
    ? {}
    : typeof entry === 'string' || Array.isArray(entry)
      ? { say: entry as string }
      : (entry as Matter)

/** The case with its details; what it says itself stands. */
export function detailed(file: CaseFile): CaseFile {
  // A case without an entry gets neither remedy nor daily and an empty more, so it runs through
  // the steps below with nothing to add.
  const { remedy, daily, more = {} } = DETAILS[file.id] ?? {}
  // Object.entries makes a new array, so the pushes below leave DETAILS alone. It also loses the
  // topic type and yields plain strings, which is why topic is cast when it is used as a key
  // further down.
  const added: Array<readonly [string, Partial<Matter>]> = Object.entries(more)
  // What the case itself says was done about the main complaint. It is undefined if that complaint
  // is told as a bare answer or without a treatment. A treatment that stands only in DETAILS is
  // not looked at here.
  const treatment = matterOf(file.matters[file.main]).treatment
  // Asked openly what was taken, the patient repeats what the case tells about the treatment, so
  // both questions get the same answer. Otherwise the name of the medicine has to do: if the main
  // complaint of d1401 told no treatment, say and called would both be '奥美拉唑，当胃病吃的。'.
  if (remedy) added.push(['remedy', { say: treatment ?? remedy[0], ...took(remedy) }])
  // more.medication is already in the list by now, and the loop lets a later entry for the same
  // topic replace the earlier one. It is therefore spread in again here. In d103 the first entry
  // holds just the trigger, the back pain; this one holds called, amount, onset, effect and that
  // trigger. Without the second spread the trigger would be lost.
  if (daily) added.push(['medication', { ...took(daily), ...more.medication }])
  // A copy, so that the topics written below do not reach the case that was passed in. Topics
  // without details keep the form they had, a bare string staying a bare string.
  const matters: Record<string, unknown> = { ...file.matters }
  // Goes in the order of the list, with the remedy and the daily medicine after everything from
  // more.
  for (const [topic, sides] of added) {
    // What the case says itself comes first.
    const own = matterOf(file.matters[topic as keyof Matters])
    // The last own decides: a side that the case tells stays, and one it lacks comes from the
    // details. If a case tells its cough as a bare string, that string stays as say and d101 adds
    // character, worse, relief and posture. The first own changes no value, it only puts the
    // case's own keys in front. A topic the case does not tell at all consists of the added sides
    // alone.
    matters[topic] = { ...own, ...sides, ...own }
  }
  // A new case in which only matters differs; all other fields are the same objects as before.
  // This has to run on a case whose id, main and matters are already set, such as one returned by
  // brief, since all three are read here.
  return { ...file, matters: matters as Matters }
}
