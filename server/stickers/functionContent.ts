import {
  faultOf,
  MOST_COUPONS,
  MOST_SUGGESTIONS,
  type Section,
  type StickerFunction,
  sectionsOf,
} from '../../src/stickers/stickerFunctions';
import { refuse, type Session } from '../core/people/session';
import { givenKind } from '../marketing/couponKinds';
import type { StoredFunction } from './stickers';

const MOST_LETTERS = 500;
const MOST_ENTRIES = 20;

const text = (given: unknown) => String(given ?? '').slice(0, MOST_LETTERS);
const list = (given: unknown) =>
  (Array.isArray(given) ? given : []).slice(0, MOST_ENTRIES).map(text);

type Part = Record<string, unknown>;

/** What a part leaves out stays as it was. */
const texts =
  (...names: string[]) =>
  (given?: Part, former?: Part) =>
    Object.fromEntries(names.map((name) => [name, text(given?.[name] ?? former?.[name])]));

type Clean = (given: never, former: never) => unknown;

const TITLES: Record<string, Clean> = { title: text, subTitle: text };

/** What a section consists of, as it is stored. */
const FIELDS: Record<Section, Record<string, Clean>> = {
  wechat: { docId: text, text },
  shopInfo: { shopInfo: texts('shopName', 'shopAddr', 'shopCategory') },
  content: {
    aiPromptConfig: (given?: Part, former?: Part) => ({
      ...texts('wordCnt', 'theme')(given, former),
      keyWords: list(given?.keyWords ?? former?.keyWords),
    }),
    aiImages: list,
  },
  suggestions: {
    suggestions: (given) =>
      list(given)
        .filter((one) => one.trim())
        .slice(0, MOST_SUGGESTIONS),
  },
  link: { link: text },
  wifi: { wifiInfo: texts('wifiName', 'wifiPassword') },
  channel: { channel: texts('channelId', 'channelVideoId') },
  coupons: {},
};

const FAULTS = {
  stickerTitleMissing: '请输入标题',
  stickerCodeMissing: '请上传微信二维码',
  stickerShopInfoMissing: '请填写完整的门店信息',
  stickerLinkWrong: '请粘贴对应平台的链接',
};

/** One that was stopped since it was chosen may stay: customers don't see it. */
function couponIdsIn(coupons: { id: number }[], former: number[], session: Session) {
  if (coupons.length > MOST_COUPONS) refuse(`最多选择${MOST_COUPONS}张优惠券`);
  const ids = coupons.map(({ id }) => (former.includes(id) ? id : givenKind(id, session).id));
  return [...new Set(ids)];
}

/** A function with what a form says of it; whatever the form leaves out stays. */
export function withContent(
  func: StoredFunction,
  form: Partial<StickerFunction>,
  session: Session,
) {
  const sections = sectionsOf(func.type);
  const fields = Object.assign({}, TITLES, ...sections.map((section) => FIELDS[section]));
  const given = Object.entries(form).filter(([name]) => Object.hasOwn(fields, name));
  const content = Object.fromEntries(
    given.map(([name, value]) => [name, fields[name](value, func[name as keyof StoredFunction])]),
  );
  const coupons = sections.includes('coupons') && form.coupons;
  const changed: StoredFunction = {
    ...func,
    ...content,
    ...(coupons && { couponIds: couponIdsIn(coupons, func.couponIds ?? [], session) }),
  };
  const fault = faultOf(changed);
  return fault ? refuse(FAULTS[fault]) : changed;
}
