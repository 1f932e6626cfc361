/*
 * Holds the community's opening posts as short drafts and expands them into full records. drafts
 * sorts them by age, gives each an id, author, pictures and time, and keeps the remarks beside the
 * post instead of inside it. From that one result seedPosts takes the posts and postTalk takes the
 * remarks, so the two agree on ids and times as long as both get the same seed. newPost fills in
 * whatever a draft leaves open and can be used on its own for a single post.
 */
import type { Seed } from '../../core'
import { pictureAddress } from '../../simulator/pictures'
import { consultationIds, examIds, postIds } from '../ids'
import { authorNamed, type Said } from './authors'

/**
 * The author's id, type and snapshot come from the return type of authorNamed, so a field added
 * there becomes part of every post without a change here.
 */
export interface Post extends ReturnType<typeof authorNamed> {
  id: string
  title?: string
  content: string
  category?: string
  images: string[]
  is_official: boolean
  is_pinned: boolean
  /** Takes no more comments. */
  is_locked: boolean
  /**
   * An ISO time. For seeded posts it is also the starting point for dating the remarks below them,
   * so moving a post moves its whole conversation.
   */
  created_at: string
  view_count: number
  /** Likes from before this world began. */
  early_likes: number
  /**
   * Starts out empty even for a popular seeded post, because a draft gives only a number of likes,
   * and that number goes to early_likes.
   */
  likers: string[]
  /**
   * The three ref fields belong together: the drafts that point to a consultation or an exam set
   * all of them at once. The snapshot carries the title with the post, so it can be read without
   * looking up what ref_id points to.
   */
  ref_type?: string
  ref_id?: string
  ref_snapshot?: { title: string }
}

/**
 * The given fields are spread last, so they replace the defaults and even the author worked out
 * from by. A field passed explicitly as undefined replaces its default too, so leave out what
 * isn't known. by itself is taken off first and doesn't end up in the post. The default time is
 * the machine's clock, not the seed's; drafts avoids it by passing created_at each time.
 */
export const newPost = ({ by = '林知远', ...fields }: Partial<Post> & { id: string; by?: string }): Post => ({
  ...authorNamed(by),
  content: '今天的病人让我想了很久。',
  images: [],
  is_official: false,
  is_pinned: false,
  is_locked: false,
  created_at: new Date().toISOString(),
  view_count: 0,
  early_likes: 0,
  likers: [],
  ...fields,
})

interface Draft {
  /**
   * Without an id the post is numbered by its place after sorting, starting at post201. Drafts
   * with a fixed id use up a place as well: the one of day 3 is fourth in line, so the one of day
   * 4 becomes post205. Adding a draft therefore renumbers the older ones that have no fixed id;
   * anything that must be found again needs an id from ids.
   */
  id?: string
  /**
   * Has to be spelled exactly as in authors, since the name is all that links a draft to an
   * account or colleague. The editors' name makes the author an admin but doesn't mark the post as
   * official; that is set in more.
   */
  by: string
  /** Days before the world's first day, and the time; without a time it was written so many hours ago. */
  day: number
  /**
   * Leave it out only for a draft of day 0. Such a post is dated three hours back whatever its day
   * says, while sorting still goes by day, so on an older draft the order and the shown time would
   * disagree.
   */
  clock?: string
  title?: string
  content: string
  /**
   * Title and category are passed on only if the draft has them. A post without them simply lacks
   * the fields, as newPost has no default for either.
   */
  category?: string
  /** Names of the simulator's drawings. */
  pictures?: string
  /**
   * Becomes view_count as it stands; nothing is derived from it or checked against the likes.
   */
  views: number
  likes: number
  /**
   * Spread after everything worked out from the draft, so it can override any of it, including the
   * id or the time. The drafts use it for the flags of official, pinned and locked posts and for
   * the ref fields.
   */
  more?: Partial<Post>
  /**
   * Left out, it counts as an empty list. The remarks never enter the post itself; they leave
   * through postTalk. A locked post may have some too, because the lock isn't looked at here.
   */
  said?: Said[]
}

/**
 * The order in this list is free, since drafts sorts a copy by day; only two drafts of the same
 * day would keep their order from here. The order within pictures does matter, because texts refer
 * to it: under the post with twelve pictures one remark says the fifth is normal, and the fifth is
 * head-plain. Texts also state how many pictures there are, so change both together.
 */
const DRAFTS: Draft[] = [
  {
    by: '贺北辰',
    day: 0,
    title: '气短三天，血氧 96%，差点放她回家',
    content:
      '32 岁，产后六周，说“爬楼喘”。胸片干净，血氧 96%，心率 112。\n\n准备开点止咳药的时候，带教问了一句：她的心率为什么这么快？量腿围，左边粗了 3 厘米。CT 肺动脉造影：双侧肺栓塞。\n\n记住了：血氧正常不等于没事，解释不了的心率快，一定要解释它。',
    category: '案例讨论',
    pictures: 'chest-plain',
    views: 386,
    likes: 47,
    said: [
      { by: '林知远', text: '产后六周仍是高危期，这个时间点很多人会忘。', likers: ['贺北辰', '周小禾'] },
      {
        by: '周小禾',
        text: '这种情况直接查 D-二聚体可以吗？',
        answers: [
          { by: '贺北辰', text: '产后本来就可能高。临床怀疑已经不低，就直接做 CT 了。', likers: ['周小禾'] },
        ],
      },
    ],
  },
  {
    by: '周小禾',
    day: 1,
    clock: '21:36',
    title: '心电图总是看得慢，有没有固定的顺序？',
    content:
      '每次拿到图都从最显眼的地方看起，结果漏了别的。昨天只顾着看 ST 段，没发现 PR 一直在变长。\n\n各位是按什么顺序看的？一张图大概花多久？',
    category: '提问',
    pictures: 'ecg-plain ecg-irregular',
    views: 512,
    likes: 38,
    said: [
      {
        by: '林知远',
        text: '率、律、轴、间期、波形、缺血，最后和旧图比。前三个月别求快，一张两分钟也正常。',
        likers: ['周小禾', '陈一初', '许听雨'],
      },
      { by: '秦越', text: '旧图最重要。很多“新发”的改变，三年前就在那里了。', likers: ['周小禾'] },
      { by: '唐棠', text: '先看名字和时间。我真的看过别人的图。' },
    ],
  },
  {
    id: postIds[0],
    by: '云岐舟编辑部',
    day: 12,
    clock: '18:00',
    title: '本周话题｜问诊时，你最常漏掉哪一句？',
    content:
      '我们翻了最近的训练记录，漏得最多的三句是：\n\n1. 这次和以前一样吗？\n2. 除了医院开的，还吃别的什么吗？\n3. 您自己觉得是什么原因？\n\n第三句最容易被当成客套，却常常问出病人真正担心的事。你漏得最多的是哪一句？后来是怎么记住的？',
    category: '经验分享',
    views: 2140,
    likes: 163,
    more: { is_official: true, is_pinned: true },
    said: [
      {
        by: '许听雨',
        text: '保健品。问“吃药吗”都说没有，问“吃保健品吗”能拿出五瓶。',
        likers: ['林知远', '白露'],
      },
      { by: '程砚', text: '职业。直到查体看见他手上的铅灰色才想起来问。' },
      { by: '陈一初', text: '末次月经。现在写在问诊本第一页。', likers: ['周小禾'] },
    ],
  },
  {
    id: postIds[1],
    by: '林知远',
    day: 22,
    clock: '12:10',
    title: '心衰出院两周又回来了，问题出在哪一步？',
    content:
      '68 岁，射血分数 32%，药开得齐，宣教也做了。两周后又喘着回来，体重多了 4 公斤。\n\n一问才知道：家里的秤坏了，利尿剂嫌上厕所麻烦，赶集那几天没吃。\n\n现在我出院前多做两件事：让他自己说一遍“体重三天涨两公斤怎么办”；第三天打一个电话。大家还有什么办法？',
    category: '案例讨论',
    pictures: 'chest-big-heart heart-ultrasound-weak',
    views: 874,
    likes: 92,
    more: {
      ref_type: 'consultation',
      ref_id: consultationIds[0],
      ref_snapshot: { title: '活动后气短 · 心内科门诊' },
    },
    said: [
      {
        by: '白露',
        text: '我们给每个人一张体重表贴在冰箱上，复诊时带来。空着的格子比数字更有用。',
        likers: ['林知远'],
      },
      { by: '叶知秋', text: '利尿剂改到早上吃，出门那天可以回家再补，但不能不吃。这句话要写在药盒上。' },
    ],
  },
  {
    id: postIds[2],
    by: '云岐舟编辑部',
    day: 57,
    clock: '18:00',
    title: '病例讨论｜总在冲刺以后晕倒的中学生',
    content:
      '15 岁男生，一年里晕倒三次，都在跑步冲刺以后。平时没有不舒服。舅舅 30 岁时在球场上猝死。\n\n运动中的晕厥和站久了的晕厥是两回事。这位同学先停止一切训练，做了心电图和心脏超声，最后确诊肥厚型心肌病。\n\n讨论已经结束，感谢 46 位同行参与。三个最关键的问题：在运动的哪一刻晕倒、有没有预感、家里有没有人年轻时猝死。',
    category: '案例讨论',
    pictures: 'ecg-plain heart-ultrasound-plain chest-plain',
    views: 3208,
    likes: 241,
    more: { is_official: true, is_locked: true },
    said: [
      { by: '罗以宁', text: '家族史那一句就该让人警觉了。', likers: ['林知远', '周小禾', '陈一初'] },
      { by: '魏来', text: '听诊时让他蹲下再站起来，杂音会变响。' },
    ],
  },
  {
    id: postIds[3],
    by: '顾明川',
    day: 3,
    clock: '07:48',
    title: '读片接龙：十二张图，先别看评论',
    content:
      '从训练里截的十二张图，有正常的，也有不正常的。每张给自己十秒，写下第一印象，再来对答案。\n\n规则：只说看到什么，不说诊断。“右下肺野一片密度增高”比“肺炎”值钱。',
    category: '经验分享',
    pictures:
      'chest-right-lower chest-air abdomen-levels head-crescent head-plain limb-break spine-mri-bulge ultrasound-stone ecg-anterior chest-ct-cave scope-crater lung-curve-low',
    views: 1653,
    likes: 128,
    said: [
      { by: '孟夏', text: '第 2 张盯了二十秒才看见那条线。肺纹理到一半就没了。', likers: ['顾明川'] },
      { by: '江月', text: '第 5 张我写了三行，结果是正常的。', likers: ['顾明川', '周小禾', '孟夏'] },
      { by: '乔木', text: '“只说看到什么”这条太好了，准备带到科里用。' },
    ],
  },
  {
    by: '许听雨',
    day: 2,
    clock: '13:20',
    content:
      '分享一个哄小朋友听诊的办法：先听他的玩具熊，再问“要不要听听你的”。今天三个孩子，零哭声。第四个把听诊器没收了。',
    category: '经验分享',
    views: 921,
    likes: 156,
    said: [{ by: '苏晚', text: '我的熊已经做过三次阑尾手术了。', likers: ['许听雨', '唐棠', '周小禾'] }],
  },
  {
    by: '唐棠',
    day: 4,
    clock: '23:52',
    title: '夜班第七个小时的吐槽',
    content: '凌晨三点，家属问：“医生，他为什么还没睡？”\n\n因为您每十分钟问他一次睡着没有。',
    category: '吐槽',
    views: 1377,
    likes: 204,
    said: [
      { by: '韩松', text: '还有监护仪的报警音量，调小一点，大家都能睡。' },
      { by: '沈岚', text: '夜里能不抽的血挪到早上，也是治疗谵妄的一部分。', likers: ['唐棠', '林知远'] },
    ],
  },
  {
    by: '程砚',
    day: 5,
    clock: '10:05',
    title: '腹痛的老人，肚子是软的',
    content:
      '79 岁，房颤，两个月前自己停了抗凝药。突发全腹痛，疼得在床上打滚，按上去却软软的，没有反跳痛。\n\n“症状重、体征轻”这六个字，课本上看过很多遍，真遇到时还是先想了胃肠炎。乳酸 5.1，增强 CT 看到肠系膜上动脉栓塞。\n\n从疼痛开始到进手术室，六个小时。肠子保住了大半。',
    category: '案例讨论',
    pictures: 'ecg-irregular abdomen-plain abdomen-levels abdomen-ct-loops',
    views: 1120,
    likes: 97,
    said: [{ by: '秦越', text: '停抗凝药的原因问了吗？我这边一半是因为牙龈出血没人告诉他怎么办。' }],
  },
  {
    by: '陈一初',
    day: 6,
    clock: '19:30',
    title: '新护士求助：怎样把交班说清楚？',
    content:
      '每次交班都像背流水账，说完对方只问一句：“所以他现在怎么样？”\n\n有没有简单的框架？最好三十秒能说完一个病人。',
    category: '求助',
    views: 688,
    likes: 41,
    said: [
      {
        by: '白露',
        text: '先说结论：谁、现在最担心什么。再说背景、我的判断、需要你做什么。四句话。',
        likers: ['陈一初', '许听雨'],
      },
      { by: '叶知秋', text: '最后让接班的人复述一遍，漏的地方马上就听出来了。', likers: ['陈一初'] },
    ],
  },
  {
    by: '罗以宁',
    day: 7,
    clock: '08:15',
    title: '推荐一个写现病史的小方法：先画线',
    content:
      '拿到病人先在纸上画一条横线，左边写“最后一次完全正常”，右边写“现在”。每问到一件事就点在线上。\n\n写的时候从左往右抄。时间不会乱，也不会漏掉“中间好过两天”这种关键信息。\n\n线上一般有六个点：起病、加重、就诊、用药、反应、现在。',
    category: '推荐',
    views: 1016,
    likes: 133,
    more: { ref_type: 'exam', ref_id: examIds[0], ref_snapshot: { title: '病史采集与病历书写 · 专项练习' } },
    said: [{ by: '周小禾', text: '试了一次，上级第一次没让我重写。', likers: ['罗以宁', '林知远'] }],
  },
  {
    by: '魏来',
    day: 8,
    clock: '16:42',
    title: '这张头颅 CT，第一眼你会看哪里？',
    content:
      '72 岁，三周前磕过一次头，没在意。这几天走路往一边偏，反应慢，家里人以为是“老了”。\n\n提示：慢性的血不一定白。看看两边的脑沟，是不是一样清楚。',
    category: '案例讨论',
    pictures: 'head-crescent head-plain',
    views: 794,
    likes: 66,
    said: [{ by: '贺北辰', text: '他在吃阿司匹林吗？这题的另一半在用药史里。' }],
  },
  {
    by: '苏晚',
    day: 9,
    clock: '12:28',
    content: '门诊教会我的一件事：病人说“顺便问一下”的时候，手已经放在门把手上了。那句话往往才是他来的原因。',
    views: 1841,
    likes: 312,
    said: [
      { by: '林知远', text: '所以我会在中间先问：今天最想解决的是哪一件？', likers: ['苏晚', '叶知秋'] },
      { by: '韩松', text: '“顺便问一下，大便带血两个月了。”' },
    ],
  },
  {
    by: '叶知秋',
    day: 10,
    clock: '20:11',
    title: '糖尿病足：脱袜子这一步，不能省',
    content:
      '复诊开药的大叔，血糖不错，准备走了。我说把袜子脱了看看。\n\n右脚底一个硬币大的溃疡，他自己不知道，因为不疼。不疼恰恰是问题。\n\n十克尼龙丝、一根棉签、两分钟。每年至少查一次，查完教他用镜子看脚底。',
    category: '经验分享',
    views: 965,
    likes: 118,
    said: [{ by: '孟夏', text: '还有鞋子，把手伸进去摸一圈，摸到过图钉。', likers: ['叶知秋'] }],
  },
  {
    by: '秦越',
    day: 13,
    clock: '06:55',
    title: '胃镜下的三种“红”，你能分清吗？',
    content:
      '条纹样的红、片状的红、围着一个坑的红，意义完全不一样。\n\n看图时先找边界：边缘平不平，周围的黏膜皱襞往哪里走。最后一张如果边缘隆起、皱襞中断，活检要多取几块。',
    category: '经验分享',
    pictures: 'scope-plain scope-stripes scope-crater',
    views: 703,
    likes: 74,
  },
  {
    by: '韩松',
    day: 15,
    clock: '17:33',
    title: '手腕摔伤，片子没骨折，一周后还疼',
    content:
      '鼻烟窝按着疼，第一张片子正常，不等于舟骨没事。先按骨折固定，十到十四天复查，或者直接做磁共振。\n\n漏掉它的代价是骨头坏死，多固定两周的代价是写字慢一点。',
    category: '经验分享',
    pictures: 'limb-plain limb-break',
    views: 612,
    likes: 59,
    said: [
      { by: '吴铭', text: '我就是那个写字慢了两周的人，谢谢当时的急诊医生。', likers: ['韩松', '周小禾'] },
    ],
  },
  {
    by: '吴铭',
    day: 17,
    clock: '22:04',
    title: '考站里遇到不说话的病人怎么办？',
    content:
      '模拟病人只回答“嗯”“还行”“不知道”。我越问越快，最后十分钟只问出了三条。\n\n复盘时发现，我从头到尾没有停下来超过两秒。',
    category: '提问',
    views: 547,
    likes: 35,
    said: [
      { by: '江月', text: '试试把问题换成选择：“更像压着，还是像针扎？”', likers: ['吴铭'] },
      {
        by: '沈岚',
        text: '也可以说出来：“看得出您今天不太想说话，是不是很难受？”然后等。',
        likers: ['吴铭', '苏晚'],
      },
    ],
  },
  {
    by: '云岐舟编辑部',
    day: 19,
    clock: '10:00',
    title: '怎样在社区里讨论病例',
    content:
      '三条约定：\n\n一、去掉姓名、住院号、面部和日期，图片上的也要去掉。\n二、说清楚你已经做了什么、卡在哪里，别人才好帮忙。\n三、这里的讨论用来学习，不能代替面诊和上级医师的决定。\n\n看到不合适的内容，点右上角的小旗告诉我们。',
    views: 4102,
    likes: 187,
    more: { is_official: true, is_pinned: true, is_locked: true },
  },
  {
    by: '乔木',
    day: 21,
    clock: '14:19',
    title: '肾绞痛的病人，为什么也要看主动脉？',
    content:
      '66 岁男性，第一次“肾结石发作”，左腰疼，尿潜血一个加号。\n\n六十岁以后第一次出现的肾绞痛，先想想腹主动脉瘤。床旁超声一分钟，探头往中间挪一挪。这位的主动脉 5.8 厘米。',
    category: '案例讨论',
    views: 1288,
    likes: 140,
    said: [{ by: '林知远', text: '尿潜血很会骗人，动脉瘤压着输尿管也会有。', likers: ['乔木'] }],
  },
  {
    by: '孟夏',
    day: 25,
    clock: '09:47',
    title: '孩子发热，家长最想听到的三句话',
    content:
      '一、发热本身不会烧坏脑子。\n二、退烧药是为了让他舒服，不是为了让体温好看。\n三、出现这些情况马上回来：叫不醒、呼吸费力、半天没尿、出血点压不褪色。\n\n说完第三句，前两句他们才听得进去。',
    category: '经验分享',
    views: 1730,
    likes: 226,
    said: [{ by: '许听雨', text: '第三条我写成便签，贴在病历本封面上。', likers: ['孟夏'] }],
  },
  {
    by: '江月',
    day: 29,
    clock: '11:11',
    title: '求推荐：肺功能报告从哪里学起？',
    content: '曲线看得懂，数字一多就乱。想先搞清楚阻塞和限制怎么分，有没有适合入门的练习？',
    category: '求助',
    pictures: 'lung-curve-plain lung-curve-low',
    views: 433,
    likes: 22,
    said: [
      {
        by: '魏来',
        text: '先看比值，再看总量。比值低是阻塞；比值不低、总量低，才往限制想。',
        likers: ['江月'],
      },
    ],
  },
  {
    by: '沈岚',
    day: 34,
    clock: '18:26',
    title: '镇静之前，我会大声念出来的五件事',
    content:
      '一、他最后一次吃东西是几点。\n二、气道看起来好不好插。\n三、吸引器是响的。\n四、拮抗剂在手边。\n五、谁负责只看着他呼吸。\n\n念出来不是给自己听的，是让旁边的人有机会说“等一下”。',
    category: '经验分享',
    views: 1194,
    likes: 171,
  },
  {
    by: '白露',
    day: 41,
    clock: '15:08',
    title: '读片最难的，是敢说“正常”',
    content:
      '九张片子，每一张都是正常的。请不要找问题，请说出你凭什么觉得它没有问题。\n\n说得出“肋膈角锐利、心影不大、两侧肺纹理一样清楚”，以后才看得出哪里不一样。',
    category: '推荐',
    pictures:
      'chest-plain abdomen-plain limb-plain spine-plain joint-mri-plain head-plain ecg-plain ultrasound-plain scope-plain',
    views: 856,
    likes: 83,
  },
  {
    by: '林知远',
    day: 48,
    clock: '21:40',
    title: '带教第三年，我不再问“懂了吗”',
    content:
      '“懂了吗？”得到的永远是“懂了”。\n\n现在换成：“如果今晚他血压掉到 80，你第一件事做什么？”答得出来，才是真的懂了；答不出来，我们还有时间。',
    category: '经验分享',
    views: 2260,
    likes: 298,
    said: [
      {
        by: '周小禾',
        text: '被问过。当时答的是“叫您”，您说对了一半。',
        likers: ['林知远', '陈一初', '吴铭'],
        answers: [
          { by: '罗以宁', text: '另一半是什么？' },
          { by: '林知远', text: '把床头放平，看一眼病人。', likers: ['周小禾', '罗以宁'] },
        ],
      },
    ],
  },
]

/** The latest first, with what was said under each. */
const drafts = (seed: Seed) =>
  DRAFTS.toSorted((one, other) => one.day - other.day).map(
    ({ id, by, day, clock, pictures, views, likes, more, said = [], ...texts }, index) => ({
      said,
      post: newPost({
        id: id ?? `post${201 + index}`,
        by,
        ...texts,
        images: pictures?.split(' ').map(pictureAddress) ?? [],
        created_at: clock ? seed.at(-day, clock) : seed.ago({ hours: 3 }),
        view_count: views,
        early_likes: likes,
        ...more,
      }),
    }),
  )

/** The oldest first. */
export const seedPosts = (seed: Seed) =>
  drafts(seed)
    .map(({ post }) => post)
    .toReversed()
/**
 * Builds the drafts a second time instead of taking the finished posts, which works because ids
 * and times depend only on DRAFTS and the seed. The result is shaped for talk, with id as the
 * parent, and runs from latest to oldest, the reverse of seedPosts, so match the two by id and not
 * by position. With since at 21:36, talk dates three remarks 22:01, 22:26 and 22:51, unless that
 * would lie in the future.
 */
export const postTalk = (seed: Seed) =>
  drafts(seed).map(({ post, said }) => ({ id: post.id, since: post.created_at, said }))
