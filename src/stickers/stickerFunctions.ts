/** What a sticker can offer to customers; the values are the server's. */
export const PasterType = {
  AddWechat: 'add_wechat',
  Moments: 'moments',
  FollowDouyin: 'follow_douyin',
  BuyGroup: 'buy_group',
  FollowXhs: 'follow_xhs',
  XhsNote: 'xhs_note',
  Wifi: 'wifi',
  ChannelsLike: 'channels_like',
  ShowVip: 'show_vip',
  GetCoupons: 'get_coupons',
  DianpingFav: 'dianping_fav',
  DianpingReview: 'dianping_review',
  SubscribeAccount: 'subscribe_account',
  DouyinReview: 'douyin_review',
  FollowKuaishou: 'follow_kuaishou',
} as const;
export type PasterType = (typeof PasterType)[keyof typeof PasterType];

/** In the order in which they are offered to the shop. */
export const ALL_FUNC_TYPES: PasterType[] = [
  PasterType.AddWechat,
  PasterType.Moments,
  PasterType.FollowDouyin,
  PasterType.BuyGroup,
  PasterType.FollowXhs,
  PasterType.XhsNote,
  PasterType.Wifi,
  PasterType.ChannelsLike,
  PasterType.ShowVip,
  PasterType.GetCoupons,
  PasterType.DianpingReview,
  PasterType.DianpingFav,
  PasterType.SubscribeAccount,
  PasterType.DouyinReview,
  PasterType.FollowKuaishou,
];

/** Another version of the application may know more of them. */
export const isKnownType = (type: unknown): type is PasterType =>
  ALL_FUNC_TYPES.includes(type as PasterType);

export interface ShopInfo {
  shopName: string;
  shopAddr: string;
  shopCategory: string;
}

/** What texts that customers write about the shop are to be like. */
export interface AiPromptConfig {
  wordCnt: string;
  theme: string;
  keyWords: string[];
}

export interface WifiInfo {
  wifiName: string;
  wifiPassword: string;
}

export interface Channel {
  channelId: string;
  channelVideoId: string;
}

interface OfferedCoupon {
  id: number;
  /** 0 while it is in force. */
  flag?: number;
}

/** One thing that a sticker offers. What it consists of follows from its type. */
export interface StickerFunction<Coupon extends OfferedCoupon = OfferedCoupon> {
  type: string;
  title: string;
  subTitle: string;
  /** The shop's code in the chat application, as a picture. */
  docId?: string;
  text?: string;
  shopInfo?: ShopInfo;
  aiPromptConfig?: AiPromptConfig;
  aiImages?: string[];
  /** What customers may write, as the shop proposes it. */
  suggestions?: string[];
  link?: string;
  wifiInfo?: WifiInfo;
  channel?: Channel;
  coupons?: Coupon[];
}

export type Section =
  'wechat' | 'shopInfo' | 'content' | 'suggestions' | 'link' | 'wifi' | 'channel' | 'coupons';

/** What others take for a customer's own judgement he writes alone. */
const review: Section[] = ['shopInfo', 'content'];
const post: Section[] = [...review, 'suggestions'];

/** What is set up for each function beside its title. */
const SECTIONS: Record<PasterType, Section[]> = {
  add_wechat: ['wechat'],
  moments: post,
  follow_douyin: ['link'],
  buy_group: ['link'],
  follow_xhs: ['link'],
  xhs_note: post,
  wifi: ['wifi'],
  channels_like: ['channel'],
  show_vip: [],
  get_coupons: ['coupons'],
  dianping_fav: ['link'],
  dianping_review: review,
  subscribe_account: ['link'],
  douyin_review: review,
  follow_kuaishou: ['link'],
};

export const sectionsOf = (type: string): Section[] => (isKnownType(type) ? SECTIONS[type] : []);

/** A link leads to the service that the function is about. */
export const LINK_HOSTS: { [type: string]: string[] | undefined } = {
  follow_douyin: ['douyin.com'],
  buy_group: ['meituan.com', 'dianping.com', 'dpurl.cn', 'douyin.com'],
  follow_xhs: ['xiaohongshu.com', 'xhslink.com'],
  dianping_fav: ['dianping.com', 'dpurl.cn'],
  subscribe_account: ['weixin.qq.com'],
  follow_kuaishou: ['kuaishou.com'],
};

export const MOST_COUPONS = 10;
export const MOST_SUGGESTIONS = 10;

const LINK = /https?:\/\/[\w\-.~:/?#[\]@!$&'()*+,;=%]+/gi;

function hostOf(link: string) {
  try {
    return new URL(link).hostname;
  } catch {
    return '';
  }
}

/** What other applications share is a text with a link in it: gives that link, if it is one of these hosts. */
export const linkIn = (text: string, hosts: string[] = []) =>
  text
    .match(LINK)
    ?.find((link) => hosts.some((host) => `.${hostOf(link).toLowerCase()}`.endsWith(`.${host}`)));

/** Whoever pastes another link beside the one that stands there means the new one. */
export const pastedLink = (text: string, former: string, hosts?: string[]) =>
  linkIn(text.replace(former, ' '), hosts) ?? linkIn(text, hosts);

const hasLink = ({ type, link = '' }: StickerFunction) => linkIn(link, LINK_HOSTS[type]) === link;

const isGiven = (text?: string) => Boolean(text?.trim());

/** Why a function can't be saved as it is: the name of a text. */
export function faultOf(func: StickerFunction) {
  const sections = sectionsOf(func.type);
  const { shopName, shopAddr, shopCategory } = func.shopInfo ?? {};
  if (!isGiven(func.title)) return 'stickerTitleMissing';
  if (sections.includes('wechat') && !func.docId) return 'stickerCodeMissing';
  if (sections.includes('shopInfo') && ![shopName, shopAddr, shopCategory].every(isGiven)) {
    return 'stickerShopInfoMissing';
  }
  if (sections.includes('link') && !hasLink(func)) return 'stickerLinkWrong';
}

/** Whether customers would find something: only then is a function shown to them. */
export function isSetUp(func: StickerFunction) {
  const { wifiInfo, channel, coupons } = func;
  const sections = sectionsOf(func.type);
  if (!isKnownType(func.type) || faultOf(func)) return false;
  if (sections.includes('wifi')) return isGiven(wifiInfo?.wifiName);
  if (sections.includes('channel')) {
    return isGiven(channel?.channelId) || isGiven(channel?.channelVideoId);
  }
  return !sections.includes('coupons') || Boolean(coupons?.some(({ flag = 0 }) => flag === 0));
}
