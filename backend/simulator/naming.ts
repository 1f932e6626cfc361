/*
 * Turns the name of an examination, typed or spoken, into items of the catalogue. Names of items,
 * names of lab values and the lists of other names are all reduced by `plain` to bare keys, and
 * one index per type, built once at load, maps a key to what it stands for. `named` takes an order
 * and looks its text up as a key; `mentioned` goes the other way and searches a sentence for the
 * keys. Both pass their text through `plain` as well, so a change there moves both sides together.
 * What isn't known gives an empty list.
 */
import type { ExamType } from './case'
import { EXAM_CATALOGUE } from './catalogue'
import { ANALYTES, isAnalyte, PANELS, SIGNS, type AnalyteId, type SignId } from './labs'

/** Other names of the catalogue's items, as doctors write them. A name may stand at several items. */
const NAMES: Record<ExamType, Record<string, string>> = {
  physical: {
    体温: 'T 测体温 量体温 温度 生命体征 一般检查 体格检查',
    脉搏: 'P HR 心率 脉率 心跳 生命体征 一般检查 体格检查',
    呼吸: 'R RR 呼吸频率 呼吸次数 生命体征 一般检查 体格检查',
    血压: 'BP 测血压 量血压 生命体征 一般检查 体格检查 四肢血压 双上肢血压',
    指脉氧饱和度: 'SpO2 血氧 血氧饱和度 氧饱和度 指氧 指脉氧 氧饱 末梢血氧 经皮血氧饱和度 生命体征',
    一般情况:
      '一般状况 精神状态 面容 面色 体位 营养 营养状态 营养状况 发育 全身情况 脱水征 囟门 一般检查 体格检查 脱水程度 前囟',
    皮肤黏膜: '皮肤 全身皮肤 脱水征 黏膜 肤色 出血点 瘀斑 瘀点 紫癜 蜘蛛痣 肝掌 口唇 口唇颜色 皮肤弹性 指甲',
    浅表淋巴结: '淋巴结 颌下淋巴结 颈部淋巴结 锁骨上淋巴结 腋窝淋巴结 全身浅表淋巴结 颈部',
    身高体重: 'BMI 体重 身高 体重指数 腰围 体质指数',
    巩膜与结膜: '巩膜 结膜 睑结膜 眼睑 眼睑结膜 巩膜黄染 黄染 黄疸 贫血貌 眼部 眼睛',
    瞳孔: '瞳孔大小 双侧瞳孔 对光反射 瞳孔对光反射 光反射 瞳孔反射 眼部 眼睛 神经系统',
    咽喉部: '咽 咽部 咽喉 扁桃体 喉咙 嗓子 喉头',
    甲状腺: '甲状腺肿大 颈部',
    颈静脉: '颈静脉怒张 颈静脉充盈 肝颈静脉回流征 肝颈征 颈部 心脏 心血管系统',
    外耳道与鼓膜: '外耳道 鼓膜 耳镜 耳部 耳朵 耳 耳内镜 电耳镜',
    鼻腔与鼻窦: '鼻腔 鼻窦 鼻镜 前鼻镜 鼻黏膜 鼻甲 鼻部 鼻窦压痛 鼻 鼻内镜',
    口腔: '口腔黏膜 牙齿 牙龈 牙 张口度 舌 智齿 口腔科',
    胸廓视诊: '胸廓 胸部视诊 呼吸动度 桶状胸 胸部 肺部 肺 肺脏 呼吸系统 胸肺部',
    语音震颤: '语颤 触觉语颤 肺部触诊 胸部触诊 胸部 肺部 肺 肺脏 呼吸系统 胸肺部',
    胸部叩诊: '肺部叩诊 肺叩诊 双肺叩诊 胸部 肺部 肺 肺脏 呼吸系统 胸肺部',
    肺部听诊:
      '肺听诊 双肺听诊 听诊肺部 听诊双肺 听肺 呼吸音 双肺呼吸音 啰音 肺部啰音 湿啰音 干啰音 哮鸣音 胸部听诊 胸部 肺部 肺 肺脏 呼吸系统 胸肺部 心肺听诊 心肺',
    心界叩诊: '心界 心脏叩诊 叩心界 心浊音界 心脏 心血管系统',
    心脏听诊:
      '心音 心律 杂音 心脏杂音 心脏瓣膜听诊 瓣膜听诊 听诊心脏 听心脏 听心 心尖部听诊 心脏 心血管系统 心肺听诊 心肺',
    乳房触诊: '乳房 乳腺 乳腺触诊',
    腹部视诊: '腹部外形 肠型 胃肠型 蠕动波 腹壁静脉 腹部',
    腹部压痛:
      '压痛 腹部触痛 腹部按压 按压腹部 右下腹压痛 右上腹压痛 左下腹压痛 左上腹压痛 上腹压痛 上腹部压痛 下腹压痛 下腹部压痛 剑突下压痛 脐周压痛 腹部触诊 腹部 输尿管点压痛',
    反跳痛与肌紧张: '反跳痛 肌紧张 腹肌紧张 腹膜刺激征 板状腹 压痛反跳痛 腹部触诊 腹部',
    麦氏点压痛: '麦氏点 麦克伯尼点 麦氏征 McBurney点 McBurney征 阑尾点 腹部触诊 腹部',
    墨菲征: '墨菲氏征 莫菲征 莫非氏征 莫菲氏征 Murphy征 Murphys征 Murphy 胆囊触痛 胆囊点压痛 腹部触诊 腹部',
    肝脾触诊: '肝脾 肝脏 脾脏 肝脏触诊 脾脏触诊 肝大 脾大 肝脾肿大 肝脾大小 肝触诊 脾触诊 腹部触诊 腹部',
    肾区叩击痛: '肾区叩痛 肾叩痛 肾叩击痛 双肾区叩击痛 双肾区叩痛 肋脊角叩痛 肋脊角叩击痛 肾区 腹部叩诊 腹部',
    移动性浊音: '移浊 腹水 腹水征 移动浊音 腹部叩诊 腹部',
    肠鸣音: '肠鸣 听肠鸣音 气过水声 腹部听诊 腹部',
    腹股沟区: '腹股沟 疝 疝气 腹股沟包块 咳嗽冲击试验 腹股沟疝 腹部',
    直肠指检: '指检 肛门指检 肛门指诊 直肠指诊 直肠 肛诊 肛查 指肛 肛门 肛指 DRE 前列腺指检 前列腺触诊',
    脊柱: '腰椎 腰椎压痛 棘突压痛 脊柱压痛 脊柱叩痛 脊柱叩击痛 脊柱活动度 腰部 脊柱四肢',
    关节: '关节活动度 关节肿胀压痛 关节肿胀 关节压痛 膝关节 腕关节 踝关节 手腕 手指关节 手关节 双手关节 跖趾关节 足趾 四肢关节 四肢 脊柱四肢 腕部',
    双下肢水肿: '下肢水肿 水肿 浮肿 下肢 双下肢 凹陷性水肿 下肢浮肿 四肢 脊柱四肢',
    肢体血运:
      '血运 末梢 皮温 末梢血运 末梢循环 足背动脉 足背动脉搏动 桡动脉 桡动脉搏动 毛细血管充盈 毛细血管充盈时间 手指血运 四肢 脊柱四肢',
    直腿抬高试验: '直腿抬高 直腿抬高加强试验 Lasegue征 拉塞格征 拉赛格征',
    意识与定向: '意识 神志 意识状态 神志状态 定向力 GCS GCS评分 格拉斯哥评分 格拉斯哥昏迷评分 神经系统',
    面纹与伸舌: '面瘫 鼻唇沟 伸舌 面神经 颅神经 脑神经 口角 口角歪斜 中枢性面瘫 神经系统',
    肌力: '肢体活动 四肢活动 四肢肌力 肢体肌力 上肢肌力 下肢肌力 肌力分级 神经系统 四肢',
    感觉: '痛觉 触觉 痛温觉 浅感觉 深感觉 针刺觉 感觉功能 尼龙丝试验 10g尼龙丝 足部感觉 神经系统',
    病理征: '病理反射 巴宾斯基征 巴彬斯基征 巴氏征 Babinski征 Babinski 霍夫曼征 查多克征 神经系统',
    脑膜刺激征: '颈抵抗 颈强直 颈项强直 颈强 克氏征 布氏征 克尼格征 Kernig征 Brudzinski征 神经系统',
    共济运动: '共济失调 指鼻试验 跟膝胫试验 闭目难立征 Romberg征 轮替动作 神经系统',
    妇科检查:
      '妇检 双合诊 三合诊 内诊 宫颈 宫颈举痛 宫颈举痛摇摆痛 阴道 阴道窥诊 妇科内诊 盆腔 附件 子宫 妇科',
    眼底检查: '眼底 眼底镜 视网膜 视盘',
    裂隙灯检查: '裂隙灯 前房 前房深度 角膜 眼部 眼睛',
    眼压: '眼内压 测眼压 IOP 眼部 眼睛',
    皮损检查: '皮损 全身皮肤 皮疹 疱疹 水疱 风团 皮肤划痕 皮肤划痕征 皮肤划痕试验 皮肤 皮肤科',
    精神检查: '精神状况 精神状况检查 精神科检查 精神心理检查 情绪 情感 心境 精神评估',
    外生殖器: '生殖器 阴囊 睾丸',
  },
  lab: {
    血常规: '血象 血细胞分析 全血细胞计数 全血细胞分析 CBC 血分析 血常规五分类 白细胞分类',
    尿常规: '尿液分析 尿分析 小便常规 尿检 尿沉渣 尿液 尿常规沉渣',
    '粪便常规+隐血':
      '大便常规 粪便常规 便常规 大便 粪便 隐血 潜血 便隐血 便潜血 大便隐血 大便潜血 粪便潜血 OB 大便OB 大便常规隐血 大便常规潜血 便常规潜血 大便隐血试验 粪便隐血试验',
    肝功能:
      '肝功 肝肾功能 肝肾功 肝功八项 肝功全套 肝酶 转氨酶 肝功能全套 生化 生化全套 血生化 生化全项 急诊生化 大生化',
    肾功能: '肾功 肝肾功能 肝肾功 肾功三项 肾功全套 生化 生化全套 血生化 生化全项 急诊生化 大生化',
    电解质:
      '血电解质 离子 离子六项 血离子 电解质四项 电解质六项 钾钠氯钙 钾钠氯 生化 生化全套 血生化 生化全项 急诊生化 大生化',
    空腹血糖:
      '血糖 随机血糖 葡萄糖 血葡萄糖 指尖血糖 末梢血糖 快速血糖 测血糖 FBG FPG 静脉血糖 生化 生化全套 血生化 生化全项 急诊生化 大生化',
    糖化血红蛋白: '糖化 HbA1c A1c',
    血脂: '血脂四项 血脂全套 血脂全项 生化全套 生化全项 大生化',
    胰酶: '淀粉酶脂肪酶 血淀粉酶脂肪酶 血清淀粉酶脂肪酶 胰腺炎两项',
    胰岛功能: '胰岛素释放试验 C肽释放试验 胰岛素C肽 胰岛素',
    C反应蛋白: 'CRP 超敏C反应蛋白 hsCRP 超敏CRP 炎症指标',
    降钙素原: 'PCT 炎症指标',
    血沉: 'ESR 红细胞沉降率 炎症指标',
    血培养: '血液培养 血培养药敏 血培养及药敏',
    痰培养:
      '痰检 痰涂片 痰抗酸染色 抗酸染色 痰找抗酸杆菌 痰抗酸杆菌 痰涂片抗酸染色 痰结核菌 痰培养药敏 痰查结核菌',
    流感病毒抗原: '流感 甲流 甲乙流 流感抗原 甲流抗原 甲乙流抗原 流感病毒 流感筛查 甲型流感病毒抗原',
    'γ-干扰素释放试验': 'TSPOT T-SPOT.TB 结核感染T细胞 结核T细胞 IGRA 结核感染T细胞斑点试验',
    乙肝表面抗原:
      'HBsAg 乙肝 乙肝五项 乙肝两对半 两对半 乙肝三系 传染病四项 感染四项 输血四项 传染病八项 术前四项 术前八项 感染八项',
    碳13呼气试验:
      '呼气试验 吹气试验 碳13 碳14 碳14呼气试验 C13 C14 C13呼气试验 C14呼气试验 13C呼气试验 14C呼气试验 尿素呼气试验 幽门螺杆菌 幽门螺旋杆菌 HP',
    肌钙蛋白:
      'cTnI cTnT TnI TnT 肌钙蛋白T 超敏肌钙蛋白 高敏肌钙蛋白 超敏肌钙蛋白I 高敏肌钙蛋白I hscTnI 心梗三项 心肌梗死三项 心肌标志物 心肌损伤标志物',
    心肌酶谱: '心肌酶 心酶 心梗三项 心肌梗死三项 心肌标志物 心肌损伤标志物',
    B型钠尿肽: 'BNP NTproBNP proBNP 脑钠肽 利钠肽 钠尿肽 N末端脑钠肽 脑利钠肽 脑钠肽前体',
    'D-二聚体': 'D二聚体 DDimer DD D2聚体',
    凝血功能: '凝血 凝血四项 凝血全套 凝血常规 凝血六项 凝血时间 出凝血时间 INR',
    血气分析: '血气 动脉血气 动脉血气分析 ABG 酸碱平衡',
    血型: 'ABO血型 血型鉴定 交叉配血 配血 备血 血型交叉配血 输血前检查',
    甲状腺功能: '甲功 甲功三项 甲功五项 甲功七项 甲状腺激素 甲状腺功能五项 甲状腺功能三项',
    '血β-HCG': 'HCG βHCG 血HCG 人绒毛膜促性腺激素 绒毛膜促性腺激素 血绒毛膜促性腺激素 血妊娠试验',
    尿妊娠试验: '尿HCG 尿妊娠 妊娠试验 早孕试验 早孕试纸 验孕 验孕棒 尿早孕',
    风湿三项: '类风湿三项 风湿全套 类风湿 风湿因子 风湿免疫 风湿',
    抗核抗体: 'ANA 自身抗体 抗核抗体谱 ANA谱 自身免疫抗体 自身抗体谱 免疫全套',
    铁蛋白: '血清铁蛋白 SF 铁代谢 铁三项 贫血三项',
    过敏原检测:
      '过敏原 过敏源 过敏源检测 过敏原筛查 过敏原筛查试验 IgE 总IgE 特异性IgE 食物过敏原 吸入性过敏原',
    肿瘤标志物: '肿标 肿瘤标记物 肿瘤指标 肿瘤标志物全套 肿瘤全套',
    前列腺特异性抗原: 'PSA tPSA 总PSA 前列腺抗原',
    脑脊液检查: '脑脊液 腰穿 腰椎穿刺 CSF 脑脊液常规 脑脊液生化',
  },
  imaging: {
    胸部X线: '胸片 胸部平片 胸X线 胸部片',
    腹部立位平片: '腹平片 立位腹平片 腹部平片 腹部立位片 腹部X线 腹部片 立位平片',
    四肢X线:
      '腕关节X线 手腕X线 腕部X线 腕X线 手X线 手部X线 双手X线 足X线 足部X线 膝关节X线 踝关节X线 关节X线 关节片 手腕片 腕关节片 骨科X线 桡骨X线 脚趾X线 骨片',
    脊柱X线: '腰椎X线 腰椎片 颈椎X线 胸椎X线 腰椎平片',
    头颅CT: '头CT 脑CT 头部CT 颅脑CT 脑部CT 颅CT',
    胸部CT: '胸CT 肺CT 肺部CT 胸部HRCT 肺部HRCT 胸部高分辨CT 肺高分辨CT 胸部薄层CT',
    腹部CT:
      '腹CT 全腹CT 全腹部CT 上腹CT 上腹部CT 下腹CT 下腹部CT 腹盆CT 腹盆腔CT 盆腔CT 阑尾CT 胰腺CT 胆囊CT 肝脏CT 肝胆CT 泌尿系CT 肾CT 双肾CT 输尿管CT 肠道CT',
    头颅MRI: '头MRI 脑MRI 头部MRI 颅脑MRI 脑部MRI 头颅MRIDWI 头颅DWI 颅脑DWI DWI 脑DWI',
    腰椎MRI: '脊柱MRI 腰椎间盘MRI 腰部MRI',
    关节MRI: '膝关节MRI 踝关节MRI 腕关节MRI 肩关节MRI 髋关节MRI 手腕MRI',
    腹部超声:
      '腹超声 肝胆超声 肝胆胰脾超声 肝胆脾胰超声 肝胆胰脾肾超声 胆囊超声 肝脏超声 胰腺超声 脾脏超声 阑尾超声 上腹超声 上腹部超声 全腹超声 腹水超声 右下腹超声 腹腔超声 胆道超声 肠道超声',
    泌尿系超声:
      '泌尿超声 泌尿系统超声 肾超声 双肾超声 肾脏超声 输尿管超声 膀胱超声 前列腺超声 双肾输尿管膀胱超声 双肾输尿管膀胱前列腺超声 残余尿 残余尿测定 残余尿超声',
    心脏超声: '心超 心超声 超声心动图 超声心动 UCG ECHO 心脏多普勒',
    甲状腺超声: '颈部超声 甲状腺及颈部淋巴结超声',
    妇科超声:
      '盆腔超声 阴道超声 经阴道超声 子宫超声 附件超声 子宫附件超声 子宫双附件超声 妇超 输卵管超声 早孕超声',
    下肢血管超声:
      '下肢静脉超声 下肢深静脉超声 下肢动静脉超声 下肢动脉超声 双下肢血管超声 双下肢静脉超声 双下肢深静脉超声 双下肢动静脉超声',
    心电图: '心电 ECG EKG 十二导联心电图 12导联心电图 18导联心电图 十八导联心电图 常规心电图 心电图十二导联',
    动态心电图: 'Holter 24小时心电图 24小时动态心电图 24h动态心电图',
    肺功能: '肺通气功能 支气管舒张试验 舒张试验 肺功能舒张试验 肺功能支气管舒张试验',
    脑电图: 'EEG 视频脑电图',
    胃镜: '胃十二指肠镜 上消化道内镜 消化内镜 胃内镜 急诊胃镜',
    肠镜: '结肠镜 全结肠镜 电子结肠镜 下消化道内镜',
    支气管镜: '纤支镜 气管镜 纤维支气管镜 支纤镜',
    喉镜: '纤维喉镜 鼻咽喉镜 间接喉镜 鼻咽镜',
  },
}

/** Short names and abbreviations of single values; their full names are known anyway. */
const VALUES: Partial<Record<AnalyteId | SignId, string>> = {
  WBC: '白细胞 白细胞数',
  NEUT: '中性粒 中性粒细胞 中性粒细胞比例 N%',
  LYMPH: '淋巴细胞 淋巴细胞比例',
  HGB: 'Hb 血红蛋白浓度 血色素',
  PLT: '血小板',
  EOS: '嗜酸性粒细胞 嗜酸粒细胞 嗜酸细胞',
  ALT: '谷丙转氨酶 谷丙',
  AST: '谷草转氨酶 谷草',
  TBIL: '胆红素',
  GGT: '谷氨酰转肽酶 转肽酶',
  ALB: '血清白蛋白 血浆白蛋白 人血白蛋白',
  CREA: '血肌酐 Cr Scr',
  UREA: '尿素氮 血尿素氮 BUN',
  UA: '血尿酸 血清尿酸',
  K: '钾 血清钾 钾离子',
  NA: '钠 血清钠 钠离子',
  CL: '氯 血清氯',
  CA: '钙 血清钙 钙离子',
  CPEP: 'C肽',
  CHOL: '胆固醇 TC',
  TG: '三酰甘油',
  LDL: '低密度脂蛋白 LDLC',
  AMY: '淀粉酶 血清淀粉酶',
  LIP: '脂肪酶 血清脂肪酶',
  CK: '肌酸磷酸激酶 CPK',
  CKMB: 'CK-MB',
  PT: '凝血酶原',
  APTT: '部分凝血活酶时间',
  PO2: '血氧分压 动脉血氧分压',
  PCO2: '动脉血二氧化碳分压',
  HCO3: '碳酸氢盐',
  COHB: 'HbCO 碳氧血红蛋白浓度 碳氧血红蛋白定量 一氧化碳定性',
  LAC: '血乳酸 动脉血乳酸',
  TSH: '促甲状腺素',
  FT3: '游离T3',
  FT4: '游离T4',
  RF: '类风湿因子定量',
  CCP: '抗CCP 抗环瓜氨酸肽抗体 抗环瓜氨酸抗体',
  AFP: '甲胎',
  尿蛋白: '蛋白尿',
  尿酮体: '尿酮 酮体',
  尿红细胞: '尿潜血 尿隐血',
}

/** Spelling, side, urgency and method say nothing about which examination it is. */
const plain = (name: string) =>
  name
    .normalize('NFKC')
    .toUpperCase()
    .replace(/[\s\-—_.·()（）+、，,/]/g, '')
    .replace(/粘/g, '黏')
    .replace(/彩色多普勒超声|彩色多普勒|彩超|B超/g, '超声')
    .replace(/核磁共振成像|核磁共振|磁共振成像|磁共振|核磁|MR(?!I)/g, 'MRI')
    .replace(/(X光|X射线|X线|DR|正侧位|正位|侧位)+片?/g, 'X线')
    .replace(/^(查|测|做|开|抽|验|拍|复查|急查|急诊|床旁|床边|电子|无痛)+(?=.{2})/, '')
    .replace(/平扫|增强|扫描|双侧|左侧|右侧|^[左右](?!上|下)/g, '')
    .replace(/(检查|测定|检测|化验|检验|定量|查体|体检)$/, '')

/**
 * One meaning of a name. Without `value` the whole item is meant; a region or a group of tests is
 * a list of several of these.
 */
export interface Named {
  type: ExamType
  item: string
  /** Only this value out of a panel. */
  value?: AnalyteId | SignId
}

/**
 * The first panel that holds the value, in the order of PANELS. A value that stands in no panel is
 * its own item.
 */
const panelOf = (id: AnalyteId | SignId) =>
  Object.keys(PANELS).find((panel) => PANELS[panel]?.includes(id)) ?? id

/**
 * This order counts: it decides which type is tried next in `named` and which type wins a tie in
 * `mentioned`.
 */
const TYPES = Object.keys(NAMES) as ExamType[]
/**
 * Runs while the module loads. `indexOf` may stand further down because functions are hoisted, but
 * the constants it reads (`NAMES`, `VALUES`, `plain`, `panelOf`) must be set above this line.
 */
const INDEX = Object.fromEntries(TYPES.map((type) => [type, indexOf(type)])) as Record<
  ExamType,
  Map<string, Named[]>
>

/**
 * Fills the index in order of precedence: items of the catalogue, then single lab values, then
 * other names. The later steps check what is there already, so swapping them would change what a
 * name means.
 */
function indexOf(type: ExamType) {
  const index = new Map<string, Named[]>()
  const items = EXAM_CATALOGUE[type].flatMap((group) => group.items)
  for (const item of items) index.set(plain(item), [{ type, item }])
  if (type === 'lab') {
    const ids = [...Object.keys(ANALYTES), ...Object.keys(SIGNS)] as Array<AnalyteId | SignId>
    for (const id of ids) {
      // A sign has no separate name, so its id stands twice here; the check below makes that
      // harmless.
      const names = [isAnalyte(id) ? ANALYTES[id].name : id, id, ...(VALUES[id]?.split(' ') ?? [])]
      // The first to claim a key keeps it. A value never takes the place of an item of the same
      // name, nor of an earlier value.
      for (const name of names)
        if (!index.has(plain(name))) index.set(plain(name), [{ type, item: panelOf(id), value: id }])
    }
  }
  // A copy of the keys taken before other names come in. Those may gather several items under one
  // key, but must not widen a name that already means one exact thing.
  const own = new Set(index.keys())
  for (const item of items)
    for (const name of NAMES[type][item]?.split(' ') ?? []) {
      // Many spellings end as the item's own key and are then passed over: "测体温" becomes 体温.
      const key = plain(name)
      const known = index.get(key) ?? []
      // "生命体征" stands at 体温, 脉搏, 呼吸, 血压 and 指脉氧饱和度, so its list grows by one with each of them, in
      // the order of the catalogue. The check on the item keeps doubles out: "精神状况" and "精神状况检查"
      // are the same key and would add 精神检查 twice.
      if (!own.has(key) && !known.some((one) => one.item === item)) index.set(key, [...known, { type, item }])
    }
  return index
}

/**
 * Endings that may be dropped when the full key is unknown: "甲状腺触诊" is then looked up as 甲状腺. Only
 * one ending goes, and only at the very end.
 */
const METHOD = /(听诊|触诊|叩诊|视诊|区|试验)$/

/** What an order means in the catalogue, also when it was typed by hand; a region brings all that belongs to it. */
export function named(type: ExamType, name: string): Named[] {
  // Tries the type that was asked for first, then the others, so the answer may carry another
  // type: "胸片" ordered as a lab test comes back as imaging. The list found is the index's own, not
  // a copy, so callers must not change it.
  const look = (text: string) => {
    const key = plain(text)
    for (const one of [type, ...TYPES.filter((other) => other !== type)]) {
      // The exact key goes first, because names such as 肺部听诊 and 腹部压痛 need their full wording to
      // stay apart from the region.
      const found = INDEX[one].get(key) ?? INDEX[one].get(key.replace(METHOD, ''))
      if (found) return found
    }
    return []
  }
  // The whole name comes before any splitting, since some names contain a separator. "粪便常规+隐血" is
  // one item; cut at the plus, both halves would lead to it and it would be listed twice.
  const whole = look(name)
  if (whole.length) return whole
  // "血常规、CRP" is no key as a whole, so its two parts are looked up one by one.
  const parts = name.split(/[+、，,/]|及|和/).filter(Boolean)
  const found = parts.length > 1 ? parts.map(look) : []
  // All or nothing: one unknown part empties the answer, so an order is never half understood. A
  // single unknown name has no parts to try and also ends as an empty list. Parts that mean the
  // same item are not merged.
  return found.every((one) => one.length) ? found.flat() : []
}

/** The examinations that a sentence speaks of: "血压多少，白细胞高不高". */
export function mentioned(text: string): Named[] {
  // Spaces and commas are gone after this, so positions below refer to the reduced text:
  // "血压多少白细胞高不高" has 血压 at 0 and 白细胞 at 4.
  const said = plain(text)
  const found = TYPES.flatMap((type) =>
    [...INDEX[type]].flatMap(([key, items]) => {
      // Keys of one character, such as T, P or K, would turn up inside other words and are left
      // out. Only the first place of a key counts.
      const at = key.length > 1 ? said.indexOf(key) : -1
      return at < 0 ? [] : [{ key, at, items }]
    }),
  ).sort((one, other) => other.key.length - one.key.length)
  // Longer keys were sorted to the front and claim their letters first. In "胸部CT" the full name
  // wins, and the region 胸部 inside it doesn't bring in all the chest examinations. Keys that
  // merely touch are both kept.
  const kept: typeof found = []
  for (const one of found)
    if (kept.every(({ at, key }) => one.at + one.key.length <= at || one.at >= at + key.length))
      kept.push(one)
  // Back to the order of the sentence. A key for a region unfolds into all its items here, and an
  // item reached by two different keys appears twice.
  return kept.sort((one, other) => one.at - other.at).flatMap(({ items }) => items)
}
