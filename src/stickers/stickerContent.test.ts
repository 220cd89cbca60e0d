/*
 * Follows each sticker function all the way: typed into the form, saved to the test shop's server,
 * shown on the customers' page and read back through the other set of operations. One sticker
 * holding all the functions is set up once and shared by the tests, which therefore depend on
 * their order. Two more tests cover edits made side by side, and a link or a function that is
 * refused.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { stickerPage } from '../../server/pages/stickerPages';
import { ask, openTestShop } from '../bill/testShop';
import { PasterFuncDetailStore } from './PasterFuncDetailStore';
import { PasterSortStore, standardWords } from './PasterSortStore';
import { formItems } from './pasters/formItems';
import { StickerSvc } from './StickerSvc';
import { ALL_FUNC_TYPES, linkIn, type PasterType } from './stickerFunctions';
import { stickerOperations } from './stickerOperations';
import { TouchStickersConfig } from './TouchStickersConfig';

// It ships its sources, which only the application's bundler reads.
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

const code = 'VT260101';
/** Of the other set of pages. */
const packageOperations = stickerOperations(new TouchStickersConfig().handler);

/** What customers find. */
const customersPage = () =>
  stickerPage(new URL(`http://shop.test/web/amkt/vxtag/link?code=${code}`), 'n')
    .replace(/<(style|script)[\s\S]*?<\/\1>/g, '')
    .replace(/&#(\d+);/g, (_all, number) => String.fromCharCode(number));

// The shop has to be open before anything is asked of it, and the sticker bound before functions
// are saved to it. The coupon case can only be filled in here, as its coupon is a row the shop
// returns; CASES stands further down, but is there by the time this runs.
beforeAll(async () => {
  await openTestShop();
  const { rows } = ask('vx-rofa-fetchListForSeller', { bizType: 0, flags: '0' });
  CASES.get_coupons = [{ 优惠券: [rows[0]] }, rows[0].title];
  await StickerSvc.bind({ code, shopId: 11 });
  const store = new PasterSortStore([]);
  for (const type of ALL_FUNC_TYPES) store.add(type);
  await StickerSvc.saveFuncs(code, store.changes);
});

const text = {
  门店名称: '木子女装',
  门店地址: '人民路168号',
  经营品类: '女装',
  字数: '80',
  主题: '秋冬',
  关键词: ['显瘦', '显瘦'],
  图片: ['goods-dress-b6a2cc'],
};
/**
 * One of the suggestions has markup in it, so text that looks like HTML goes through saving and
 * reading back too.
 */
const post = { ...text, 推荐文案: ['刚入手的大衣，版型很好', '<b>周末</b>去逛了逛'] };
const shared = (link: string) => ({ 链接: `看看 ${link} 吧` });

/** What is typed into the rows, by their titles, and what customers see of it. */
const CASES: Record<PasterType, [typed: object, shown: string]> = {
  add_wechat: [{ 微信二维码: 'picture-1', 说明文字: '备注会员' }, 'doc/stream/picture-1!org'],
  moments: [post, '刚入手的大衣'],
  follow_douyin: [shared('https://v.douyin.com/a/'), 'href="https://v.douyin.com/a/"'],
  buy_group: [shared('https://dpurl.cn/b'), 'href="https://dpurl.cn/b"'],
  follow_xhs: [shared('https://xhslink.com/c'), 'href="https://xhslink.com/c"'],
  xhs_note: [post, '换一条'],
  wifi: [{ 'Wi-Fi 名称': 'Muzi <5G>', 'Wi-Fi 密码': 'a"b&c' }, 'a"b&c'],
  channels_like: [{ '视频号 ID': 'muzi', '视频 ID': 'v1' }, 'muzi'],
  show_vip: [{ 副标题: '会员九五折' }, '会员九五折'],
  get_coupons: [{ 优惠券: [] }, ''],
  dianping_review: [text, '人民路168号'],
  dianping_fav: [shared('https://m.dianping.com/d'), 'href="https://m.dianping.com/d"'],
  subscribe_account: [shared('https://mp.weixin.qq.com/e'), 'href="https://mp.weixin.qq.com/e"'],
  douyin_review: [text, '木子女装'],
  follow_kuaishou: [shared('https://v.kuaishou.com/f'), 'href="https://v.kuaishou.com/f"'],
};

// Runs once for each type, on the same sticker. Each run changes its own function only, so none
// disturbs the next.
test.each(ALL_FUNC_TYPES)(
  '%s: what is typed is shown to customers, and read back by both sets of pages',
  async (type) => {
    const [typed, shown] = CASES[type];
    const store = new PasterFuncDetailStore(code, type);
    await store.load();
    // Before anything is typed, the function holds the standard words it was added with, and
    // loading alone must not count as a change.
    expect(store.func).toMatchObject(standardWords(type));
    expect(store.contentHasChange).toBe(false);
    for (const [title, value] of Object.entries(typed)) {
      // Rows are looked up by the words on the screen, so the keys in CASES have to match the
      // translated titles exactly. They are built anew for each value, from what the store holds
      // by then.
      const item = formItems(store.func).find((one) => one.title === title);
      if (!item) throw new Error(`没有“${title}”`);
      const link = linkIn(String(value), item.limitedLinkHost);
      store.updateValue(item, link ?? value);
    }
    expect(store.contentHasChange).toBe(true);
    await store.save();
    expect(store.contentHasChange).toBe(false);

    // customersPage has dropped styles and scripts, so a match there doesn't count, and has turned
    // numeric character references back into letters, so that a password like a"b&c can be
    // compared as typed.
    expect(customersPage()).toContain(shown);
    // A fresh store that shares nothing with the first but the server, so what it shows must
    // really have been saved.
    const other = new PasterFuncDetailStore(code, type, packageOperations);
    await other.load();
    // Titles and values have to agree row by row. Coupons are compared by their title alone.
    expect(formItems(other.func)).toMatchObject(
      formItems(store.func).map(({ title, value }) => ({
        title,
        value: type === 'get_coupons' && title === '优惠券' ? [{ title: shown }] : value,
      })),
    );
  },
);

test('two people who set up the same network keep what both of them have typed', async () => {
  // Both load before either saves, so neither store knows of the other's edit.
  const [one, other] = [0, 1].map(() => new PasterFuncDetailStore(code, 'wifi'));
  await Promise.all([one.load(), other.load()]);
  one.updateValue({ field: 'wifiInfo', part: 'wifiName' }, 'Muzi-Guest');
  other.updateValue({ field: 'wifiInfo', part: 'wifiPassword' }, 'welcome');
  await one.save();
  await other.save();
  // Loaded again because this store saved first and can't know what came after. The test holds
  // only if the second save leaves alone the name it never changed, though its own copy of it was
  // out of date by then.
  await one.load();
  expect(one.func.wifiInfo).toEqual({ wifiName: 'Muzi-Guest', wifiPassword: 'welcome' });
});

test('a function that somebody has removed can’t be set up, and a link elsewhere isn’t saved', async () => {
  // Needs the function to be there still, so the removal comes last. It also takes it off the
  // shared sticker, which is why this test has to follow the one that goes through all types.
  const store = new PasterFuncDetailStore(code, 'follow_douyin');
  await store.load();
  store.change({ link: 'https://example.com' });
  expect(store.fault).toBe('请粘贴对应平台的链接');
  // The fault isn't just displayed: save itself refuses, with the same words.
  await expect(store.save()).rejects.toThrow('请粘贴对应平台的链接');
  await StickerSvc.saveFuncs(code, { added: [], removed: ['follow_douyin'], order: [] });
  await expect(store.load()).rejects.toThrow('该功能已从贴纸中移除');
});
