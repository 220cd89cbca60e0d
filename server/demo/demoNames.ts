// What the demonstration shop sells, and to whom.

export const COLORS: [name: string, rgb: string][] = [
  ['黑色', '2b2b30'],
  ['白色', 'f4f4f0'],
  ['米白', 'efe6d5'],
  ['浅灰', 'c3c7cb'],
  ['深灰', '6b7077'],
  ['藏青', '2b3a5c'],
  ['天蓝', '86b6dd'],
  ['牛仔蓝', '4f719c'],
  ['雾霾蓝', '8fa3b5'],
  ['墨绿', '2f5a4c'],
  ['军绿', '6f7350'],
  ['抹茶绿', 'a9bd8b'],
  ['驼色', 'b98d62'],
  ['卡其', 'c8b089'],
  ['咖啡', '6a4a3a'],
  ['焦糖', 'a9622f'],
  ['姜黄', 'd9a441'],
  ['杏色', 'e9cdb0'],
  ['酒红', '7c2638'],
  ['砖红', 'a94f3d'],
  ['樱花粉', 'eab6c0'],
  ['香芋紫', 'b6a2cc'],
];

/**
 * Sizes run from small to large. The keys are typed as plain strings, so the compiler accepts a
 * misspelt group in CLASSES; a lookup with it would give undefined.
 */
export const SIZE_GROUPS: Record<string, string[]> = {
  字母码: ['XS', 'S', 'M', 'L', 'XL', 'XXL'],
  腰围码: ['26', '27', '28', '29', '30', '31'],
  鞋码: ['35', '36', '37', '38', '39', '40'],
};

/**
 * Describes one class of goods. Classes with the same parent text belong together, as the four
 * with 上装 do, so a parent must be spelt alike in each of them.
 */
interface ClassSpec {
  name: string;
  parent: string;
  shape: string;
  sizes: keyof typeof SIZE_GROUPS;
  /** Retail prices from and to. */
  price: [number, number];
  /**
   * Describes single styles within the class; each entry below has five, and they fit only their
   * own class.
   */
  words: string[];
}

/**
 * The names of T恤 and 连衣裙 are also keys in SUBCLASSES. Whoever renames one here must rename it
 * there, or its subclasses lose their class.
 */
export const CLASSES: ClassSpec[] = [
  {
    name: 'T恤',
    parent: '上装',
    shape: 'top',
    sizes: '字母码',
    price: [59, 159],
    words: ['圆领纯棉', '字母印花', '宽松落肩', '条纹短款', '刺绣小熊'],
  },
  {
    name: '衬衫',
    parent: '上装',
    shape: 'top',
    sizes: '字母码',
    price: [119, 289],
    words: ['法式泡泡袖', '牛津纺', '垂感缎面', '细格纹', '职业修身'],
  },
  {
    name: '卫衣',
    parent: '上装',
    shape: 'top',
    sizes: '字母码',
    price: [139, 299],
    words: ['连帽加绒', '复古圆领', '拼色运动', '短款拉链', '美式印花'],
  },
  {
    name: '毛衣',
    parent: '上装',
    shape: 'top',
    sizes: '字母码',
    price: [159, 429],
    words: ['羊毛半高领', '麻花粗针', '软糯开衫', '菱格V领', '马海毛'],
  },
  {
    name: '牛仔裤',
    parent: '下装',
    shape: 'trousers',
    sizes: '腰围码',
    price: [139, 329],
    words: ['高腰直筒', '微喇显瘦', '复古阔腿', '磨毛烟管', '加绒小脚'],
  },
  {
    name: '休闲裤',
    parent: '下装',
    shape: 'trousers',
    sizes: '腰围码',
    price: [119, 299],
    words: ['垂感西装', '束脚工装', '灯芯绒', '冰丝阔腿', '九分锥形'],
  },
  {
    name: '半身裙',
    parent: '下装',
    shape: 'skirt',
    sizes: '字母码',
    price: [129, 299],
    words: ['百褶中长', '针织包臀', '格纹A字', '缎面鱼尾', '牛仔开叉'],
  },
  {
    name: '连衣裙',
    parent: '裙装',
    shape: 'dress',
    sizes: '字母码',
    price: [199, 599],
    words: ['碎花收腰', '赫本小黑', '针织修身', '茶歇法式', '娃娃领'],
  },
  {
    name: '风衣',
    parent: '外套',
    shape: 'coat',
    sizes: '字母码',
    price: [399, 899],
    words: ['双排扣经典', '短款收腰', '翻领宽松', '廓形中长', '连帽防风'],
  },
  {
    name: '羽绒服',
    parent: '外套',
    shape: 'coat',
    sizes: '字母码',
    price: [499, 1299],
    words: ['白鸭绒短款', '长款过膝', '轻薄立领', '面包服', '毛领收腰'],
  },
  {
    name: '单鞋',
    parent: '鞋包',
    shape: 'shoe',
    sizes: '鞋码',
    price: [159, 399],
    words: ['方头粗跟', '平底乐福', '尖头细跟', '玛丽珍', '小白板鞋'],
  },
  {
    name: '手提包',
    parent: '鞋包',
    shape: 'bag',
    sizes: '字母码',
    price: [129, 599],
    words: ['通勤托特', '链条小方', '复古腋下', '帆布大容量', '水桶抽绳'],
  },
];

/**
 * Whole names, unlike the single syllables below, which are there to be put together.
 */
export const BRANDS = ['木子衣橱', '云裳记', '素锦', '森屿', '拾光里', '白露', '青禾', '南枝'];

/** A chooser must cope with more brands than anybody reads through. */
export const BRAND_SYLLABLES = ['安', '贝', '晨', '朵', '菲', '格', '禾', '锦', '兰', '米'];

/**
 * In the order of the year, from spring to winter.
 */
export const SEASONS = ['春季', '夏季', '秋季', '冬季'];

/** A class of goods may be divided once more. */
export const SUBCLASSES: Record<string, string[]> = {
  T恤: ['短袖T恤', '长袖T恤'],
  连衣裙: ['吊带裙'],
};

/** What else describes goods, by the field of a style that holds it. */
export const PROPERTIES = {
  liningId: ['棉', '亚麻', '羊毛', '涤纶', '真丝', '牛仔布'],
  styleId: ['通勤', '休闲', '法式', '运动', '甜美'],
  gradeId: ['优等品', '一等品', '合格品'],
  safetyCatId: ['A类 婴幼儿用品', 'B类 直接接触皮肤', 'C类 非直接接触皮肤'],
  execStdId: ['FZ/T 73020-2019', 'GB/T 2660-2017', 'FZ/T 81007-2012'],
  originId: ['浙江杭州', '广东东莞', '江苏常熟'],
  inspecterId: ['检验员01', '检验员02'],
};

/** A style can have several of these. */
export const MATERIALS = {
  inmaterial: ['聚酯纤维', '棉布', '绸缎'],
  ingredients: ['棉95% 氨纶5%', '棉100%', '羊毛70% 锦纶30%', '聚酯纤维100%'],
};

/**
 * Spreading the string gives one entry for each character, twenty in all. A surname of two
 * characters would be torn apart here and would need an array entry of its own.
 */
export const SURNAMES = [...'王李张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗'];
/**
 * One or two characters, without the surname. With 20 surnames and these 26 there are 520
 * different full names, so a longer list of people must repeat some.
 */
export const GIVEN_NAMES = [
  '芳',
  '娜',
  '敏',
  '静',
  '丽',
  '艳',
  '秀英',
  '雪梅',
  '婷婷',
  '晓燕',
  '佳怡',
  '雨桐',
  '欣怡',
  '梓涵',
  '诗雅',
  '思琪',
  '慧玲',
  '海燕',
  '春梅',
  '文静',
  '倩',
  '颖',
  '洁',
  '莉',
  '伟',
  '磊',
];

/**
 * Eighteen different names, each a place followed by a market or a trade. Any code that chooses by
 * position gets other suppliers once the order changes, so new ones are best added at the end.
 */
export const SUPPLIERS = [
  '杭州四季青服装',
  '广州沙河制衣',
  '虎门富民服饰',
  '常熟招商城针织',
  '株洲芦淞牛仔',
  '绍兴柯桥纺织',
  '石狮休闲服饰',
  '濮院羊毛衫',
  '平湖羽绒制衣',
  '温州鞋业',
  '白沟箱包',
  '深圳南油女装',
  '武汉汉正街服装',
  '成都荷花池服饰',
  '义乌饰品',
  '织里童装',
  '辛集皮革',
  '海宁皮衣',
];
