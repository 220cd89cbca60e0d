/*
 * Creates the demo's stickers, gives three of them an owner, functions and a past of visits, and
 * leaves the rest unbound. seedStickers drives it: for a bound code it builds one function per
 * type from titles and contentOf, saves them, and hands the same list to visitFor, which books
 * openings and uses by day. The owner's session goes through these steps, so shop data and coupons
 * are read with the session of the business that holds the sticker.
 */
import texts from '../../src/resource/texts/zhHansCn/stickers';
import {
  ALL_FUNC_TYPES,
  LINK_HOSTS,
  PasterType,
  type StickerFunction,
  sectionsOf,
} from '../../src/stickers/stickerFunctions';
import { savePicture } from '../core/documents/pictures';
import { qrSvg } from '../core/documents/qrSvg';
import type { Session } from '../core/people/session';
import { seededRandom } from '../core/random';
import { dateText, records, update } from '../core/records/record';
import { COUPON_KIND_STATE, couponState } from '../marketing/couponKinds';
import { bindSticker, makeStickers, ownSticker, saveFunctions } from '../stickers/stickers';
import { countVisit, OPENING } from '../stickers/visits';

const DAY_MS = 24 * 60 * 60 * 1000;
/**
 * Counted down to and including 0, so the visits cover 25 days, today among them.
 */
const WEEKS_DAYS = 24;

const NEW = ['VT260101', 'VT260102', 'VT260103', 'VT260104', 'VT260105'];
const BOUND = { everything: 'VT250001', wifi: 'VT250002', elsewhere: 'VT250003' };

const titles = (type: PasterType) => ({
  type,
  title: texts[`sticker_${type}`],
  subTitle: texts[`sticker_${type}_note`],
});

function photoOfCode(text: string) {
  // Loaded on the call, so that importing the seeder does not load the renderer; the type import
  // leaves nothing at run time.
  const { Resvg }: typeof import('@resvg/resvg-js') = require('@resvg/resvg-js');
  return new Resvg(qrSvg(text), { fitTo: { mode: 'width', value: 400 } }).render().asPng();
}

/**
 * A section that the type lacks spreads false, which adds no key, so the result holds just the
 * fields of the sections found.
 */
function contentOf(type: string, session: Session) {
  const sections = sectionsOf(type);
  const [shop] = records('shop', { id: session.shopId }, session);
  // Coupons not in force are dropped before the first two are taken below; with fewer in force the
  // list is simply shorter.
  const coupons = records('coupon', { bizType: 0 }, session).filter(
    (coupon) => couponState(coupon) === COUPON_KIND_STATE.inForce,
  );
  return {
    ...(sections.includes('wechat') && {
      docId: savePicture('image/png', photoOfCode('https://u.wechat.com/demo-muzi')),
      text: '备注“会员”，优先通过',
    }),
    ...(sections.includes('shopInfo') && {
      shopInfo: { shopName: shop.name, shopAddr: shop.detailAddr, shopCategory: '女装' },
      aiPromptConfig: { wordCnt: '80', theme: '秋冬新款', keyWords: ['显瘦', '百搭', '通勤'] },
      aiImages: ['goods-dress-b6a2cc', 'goods-coat-b98d62', 'goods-bag-b98d62'],
    }),
    ...(sections.includes('link') && { link: `https://www.${LINK_HOSTS[type]?.[0]}/demo` }),
    ...(sections.includes('wifi') && {
      wifiInfo: { wifiName: 'Muzi-Guest', wifiPassword: 'welcome168' },
    }),
    ...(sections.includes('channel') && { channel: { channelId: 'muzi2026', channelVideoId: '' } }),
    ...(sections.includes('coupons') && { couponIds: coupons.slice(0, 2).map(({ id }) => id) }),
  };
}

/** Some customers hold their phones to it every day. */
function visitFor(code: string, funcs: StickerFunction[]) {
  // The codes bound here have 8 characters each, so the number of functions sets the seed: 9 for
  // one, 10 for two. The draws repeat from run to run, though the days move with the clock.
  const random = seededRandom(code.length + funcs.length);
  for (let ago = WEEKS_DAYS; ago >= 0; ago -= 1) {
    const day = dateText(new Date(Date.now() - ago * DAY_MS));
    // Today, when ago is 0, is not over yet and draws from a lower range than the days before it.
    const opened = random.int(ago ? 6 : 2, ago ? 28 : 5);
    countVisit(code, OPENING, day, opened);
    for (const { type } of funcs) {
      // With 20 openings a draw of 0.6 gives 6 uses. What rounds to 0 is not booked.
      const num = Math.round((opened * random.next()) / 2);
      if (num) countVisit(code, type, day, num);
    }
  }
}

/** Stickers that offer everything, the Wi-Fi only, or belong to another business; five are new. */
export function seedStickers(session: Session, elsewhere: Session) {
  // The codes have to be made before bind uses them; those of NEW are never passed to it.
  makeStickers([...Object.values(BOUND), ...NEW]);
  const bind = (
    code: string,
    types: PasterType[],
    words: { name?: string; subTitle?: string },
    owner: Session,
  ) => {
    bindSticker({ code, shopId: owner.shopId }, owner);
    const funcs = types.map((type) => ({ ...titles(type), ...contentOf(type, owner) }));
    saveFunctions(ownSticker(code, owner), funcs, owner);
    update('touchSticker', ownSticker(code, owner).id, words, owner);
    visitFor(code, funcs);
  };
  bind(
    BOUND.everything,
    ALL_FUNC_TYPES,
    { name: '欢迎光临', subTitle: '连 Wi-Fi、领优惠券，都在这里' },
    session,
  );
  bind(BOUND.wifi, [PasterType.Wifi], { name: '试衣间 Wi-Fi' }, session);
  bind(BOUND.elsewhere, [PasterType.Wifi, PasterType.ShowVip], {}, elsewhere);
}
