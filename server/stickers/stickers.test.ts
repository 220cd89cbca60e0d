import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { playServices } from '../core/outside';
import { saveParam } from '../core/params';
import type { Form } from '../core/people/session';
import { sentCode } from '../core/people/smsCodes';
import { insert, records } from '../core/records/record';
import { partyIds } from '../customer/parties';
import { claimCoupons } from '../marketing/claimCoupons';
import { couponPage } from '../pages/couponPage';
import { inLanguageOf } from '../pages/inLanguageOf';
import { countTap, stickerPage } from '../pages/stickerPages';
import { closeTestShop, logIn, openTestShop } from '../testShop';
import { makeStickers, unboundCodes } from './stickers';

type Person = ReturnType<typeof logIn>;
let boss: Person;
let stranger: Person;
let receiver: Person;

playServices('sms');
beforeAll(() => {
  openTestShop();
  boss = logIn();
  stranger = logIn('13800000031');
  receiver = logIn('13800000009');
});
afterAll(closeTestShop);

const bound = 'VT250001';
const address = (code: string) =>
  new URL(`http://shop.test/web/amkt/vxtag/link?code=${encodeURIComponent(code)}`);
const open = (code: string) =>
  stickerPage(address(code), 'n').replace(/<(style|script)[\s\S]*?<\/\1>/g, '');
const sticker = (code: string, who = boss) => who.ask('vx-rofa-touchSticker-get', { code });
const funcs = (code: string) => sticker(code).funcs.map(({ type }: Form) => type);

test('a new sticker is bound once, however often its answer gets lost, and begins like another one', () => {
  const [code, copied] = ['VT260101', 'VT260102'];
  expect(sticker(code)).toEqual({ code, flag: 0, ownerType: 'vornex' });
  const bind = (who: Person, form: Form) =>
    who.post('vx-rofa-touchSticker-bind', { code, ...form });
  const { data } = bind(boss, { shopId: 12 });
  expect(bind(boss, { shopId: 12 })).toMatchObject({ code: 0, data });
  expect(bind(boss, { shopId: 11 }).msg).toContain('已绑定到“万象城店”');
  expect(bind(stranger, { shopId: 31 }).msg).toBe('该贴纸已被其他商家绑定');
  expect(bind(boss, { code: 'X', shopId: 11 }).code).toBe(-1);
  expect(sticker(code)).toMatchObject({ flag: 1, shopName: '万象城店', funcs: [] });
  boss.ask('vx-rofa-touchSticker-bind', { code: copied, shopId: 11, fromCode: 'VT250002' });
  expect(funcs(copied)).toEqual(['wifi']);
  expect(open(code)).toContain('店家正在准备内容');
});

test('a sticker that begins like one of another shop leads nobody there', () => {
  const [code] = makeStickers(1);
  boss.ask('vx-rofa-touchSticker-bind', { code, shopId: 12, fromCode: bound });
  expect(funcs(code)).toEqual(funcs(bound));
  const own = sticker(bound).funcs as Form[];
  const text = JSON.stringify(sticker(code).funcs);
  for (const { shopInfo, wifiInfo, docId, type, link } of own) {
    const isOfPlace = ['buy_group', 'dianping_fav'].includes(type);
    const theirs = [shopInfo?.shopAddr, wifiInfo?.wifiPassword, docId, isOfPlace && link];
    for (const one of theirs.filter(Boolean)) expect(text).not.toContain(one);
    if (type === 'follow_douyin') expect(text).toContain(link);
  }
  expect(open(code)).not.toContain(own.find(({ type }) => type === 'wifi')?.wifiInfo.wifiName);
});

test('functions that a sender doesn’t know keep their place', () => {
  const code = 'VT260103';
  boss.ask('vx-rofa-touchSticker-bind', { code, shopId: 11, fromCode: bound });
  const save = (form: Form) => boss.ask('vx-rofa-touchSticker-saveFuncs', { code, ...form });
  save({ removed: funcs(code).slice(4) });
  expect(funcs(code)).toEqual(['add_wechat', 'moments', 'follow_douyin', 'buy_group']);
  const wifi = { type: 'wifi', title: '上网', subTitle: '' };
  save({
    added: [wifi, { type: 'strange', title: '' }],
    order: ['wifi', 'buy_group', 'add_wechat'],
  });
  save({ added: [wifi] });
  expect(funcs(code)).toEqual(['wifi', 'moments', 'follow_douyin', 'buy_group', 'add_wechat']);
  const card = { type: 'show_vip', title: '会员卡', subTitle: '' };
  save({ added: [card, card], removed: ['add_wechat'], order: ['moments', 'moments', 'wifi'] });
  expect(funcs(code)).toEqual(['moments', 'wifi', 'follow_douyin', 'buy_group', 'show_vip']);
});

test('customers read what the shop has typed, and none of it runs', () => {
  const code = 'VT250002';
  const save = (func: Form) =>
    boss.post('vx-rofa-touchSticker-saveFunc', { code, func: { type: 'wifi', ...func } });
  const wifiName = '<img src=x onerror=alert(1)>';
  expect(save({ wifiInfo: { wifiName, wifiPassword: 'a&b"' } }).code).toBe(0);
  expect(open(code)).toContain('&#60;img src=x onerror=alert(1)&#62;');
  expect(open(code)).not.toContain('<img src=x');
  expect(sticker(code).funcs[0].wifiInfo).toEqual({ wifiName, wifiPassword: 'a&b"' });
  expect(save({ title: ' ' }).msg).toBe('请输入标题');
  expect(save({ type: 'follow_xhs' }).msg).toBe('该功能已从贴纸中移除');
  const link = 'javascript:alert(1)//douyin.com';
  const follow = { type: 'follow_douyin', link };
  expect(boss.post('vx-rofa-touchSticker-saveFunc', { code: bound, func: follow }).code).toBe(-1);
});

test('who writes about the shop reads what about, and how much', () => {
  expect(open(bound)).toMatch(/秋冬新款[\s\S]*建议80字左右/);
  // Without pictures there is none to save.
  expect(open(bound).includes('长按图片')).toBe(open(bound).includes('class="pictures"'));
  // The shop's own words stay as they were typed.
  expect(inLanguageOf('zh-TW', open(bound))).toMatch(/显瘦[\s\S]*建議80字左右/);
});

test('what customers open and tap is counted once for each, and only what is offered', () => {
  const figures = () =>
    Object.fromEntries(
      boss
        .ask('vx-rofa-touchSticker-stat', { code: bound })
        .rows.map(({ type, totalCnt }: Form) => [type, totalCnt]),
    );
  const before = figures();
  open(bound);
  countTap(address(bound), { func: 'wifi' });
  countTap(address(bound), { func: 'strange' });
  countTap(address('VT260105'), { func: 'wifi' });
  const seenByShop = new URL(`${address(bound)}&own=1`);
  stickerPage(seenByShop, 'n');
  countTap(seenByShop, { func: 'wifi' });
  expect(figures()).toEqual({ ...before, open: before.open + 1, wifi: before.wifi + 1 });
});

test('what is counted today is tomorrow yesterday’s', () => {
  const code = 'VT260104';
  boss.ask('vx-rofa-touchSticker-bind', { code, shopId: 11, fromCode: 'VT250002' });
  open(code);
  open(code);
  countTap(address(code), { func: 'wifi' });
  const figures = () => boss.ask('vx-rofa-touchSticker-stat', { code }).rows;
  expect(figures()).toMatchObject([{ totalCnt: 2, yesterdayCnt: 0 }, { totalCnt: 1 }]);
  vi.setSystemTime(Date.now() + 24 * 60 * 60 * 1000);
  open(code);
  expect(figures()).toMatchObject([
    { totalCnt: 3, yesterdayCnt: 2 },
    { totalCnt: 1, yesterdayCnt: 1 },
  ]);
  vi.useRealTimers();
});

const claim = (address: string, form?: Form) =>
  couponPage(new URL(address, 'http://shop.test'), form).replace(/<style[\s\S]*?<\/style>/, '');

/** Takes what a page offers, as a customer does who reads the code on his phone. */
function take(address: string, mobile: string) {
  expect(claim(address, { mobile })).toContain('验证码已发送');
  return claim(address, { mobile, code: sentCode(mobile, 'claim') });
}

const holdings = (mobile: string) => {
  const [{ id: custId }] = boss.ask('vx-mdm-user-cust-list', { mobile }).rows;
  const held = boss.ask('vx-rofa-getListBuyerCouponsForSeller', { custId, flags: '1' });
  return held.rows.map(({ title }: Form) => title);
};

test('who opens a sticker’s page takes its coupons with his number, once', () => {
  const { coupons } = sticker(bound).funcs.find(({ type }: Form) => type === 'get_coupons');
  const titles = coupons.map(({ title }: Form) => title);
  const address = /action="([^"]+)"/.exec(open(bound))?.[1] as string;
  const mobile = '13912345678';
  expect(claim(address, { mobile: '139' })).toContain('手机号不正确');
  expect(claim(address, { mobile, code: '1' })).toContain('验证码已失效');
  claim(address, { mobile });
  expect(inLanguageOf('en', claim(address, { mobile, code: 'x' }))).toContain('The code is wrong');
  expect(take(address, mobile)).toContain('已领取2张');
  const code = sentCode(mobile, 'claim');
  for (const before of ['+86 ', '86', '0086', '+0086', '0']) {
    const written = `${before}139-1234-5678`;
    expect(claim(address, { mobile: written, code })).toContain('您已领取过');
  }
  expect(holdings(mobile)).toEqual(expect.arrayContaining(titles));
  const { rows } = boss.ask('vx-mdm-user-cust-list', { mobile });
  expect(rows).toMatchObject([{ userName: '139****5678', shopId: sticker(bound).shopId }]);
});

test.each([
  ['13912340010', '+8613912340010'],
  ['13912340011', '013912340011'],
  ['995599123456', '00995599123456'],
])('who writes %s and is known by %s stays the customer who he is', (mobile, known) => {
  boss.ask('vx-mdm-saveCustomer', { userName: '通讯录客户', mobile: known });
  expect(take(`/web/coupon?sticker=${bound}`, mobile)).toContain('已领取2张');
  expect(boss.ask('vx-mdm-user-cust-list', { mobile }).total).toBe(0);
  expect(holdings(known)).toContain('满300减40');

  // Somebody made him again, and has taken the former record out of use.
  const [{ id }] = boss.ask('vx-mdm-user-cust-list', { mobile: known }).rows;
  boss.ask('vx-mdm-user-cust-disable', { id });
  const owner = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  insert('sc_user_cust', { userName: '重新录入', mobile }, owner);
  expect(take(`/web/coupon?sticker=${bound}`, mobile)).toContain('已领取2张');
});

test('where shops keep their customers apart, who takes a coupon belongs to its shop too', () => {
  const owner = { id: '', unitId: 1, shopId: 12, userId: 101, isBoss: true, origin: '' };
  saveParam('unit', 1, 'client_search_diffby_shop', '1', owner);
  const mobile = '13912340009';
  const { val: id } = boss.ask('vx-mdm-saveCustomer', { userName: '两店客户', mobile });
  const inShop = () => partyIds('sc_user_cust', { mobile }, owner);
  expect(inShop()).toEqual([]);
  const coupons = records('coupon', { title: '满300减40' }, owner);
  claimCoupons({ unitId: 1, shopId: 12, coupons }, mobile);
  expect(inShop()).toEqual([id]);
  saveParam('unit', 1, 'client_search_diffby_shop', '0', owner);
});

test('of a coupon that was shared no more are taken than the shop has said', () => {
  const terms = { title: '分享券', groupValueLimit: 0, execDto: { execType: 5, execNum: 20 } };
  const validity = { effectPeriodType: 1, receiveEffectPeriod: 30, receiveEffectPeriodUnit: 2 };
  const limits = { sendType: 2, totalQuantity: 3, getLimit: 2, bizType: 0, spuRange: 1 };
  const couponId = boss.ask('vx-rofa-saveCoup', { ...terms, ...validity, ...limits }).val;
  const { id: shareId } = boss.ask('vx-amkt-getShareId', { jsonString: { couponId } });
  const address = boss.ask('vx-rofa-coupon-shareUrl', { shareId }).val;
  const [anna, ben] = ['13912340001', '13912340002'];
  const said = [anna, anna, anna, ben].map((mobile) => take(address, mobile));
  expect(claim(address, { mobile: ben, code: sentCode(ben, 'claim') })).toContain('您已领取过');
  // Nobody gives his number for nothing.
  said.push(claim(address));
  expect(claim(address)).not.toContain('<form');
  const found = said.map((page) => /role="status">([^<]+)/.exec(page)?.[1].slice(0, 6));
  expect(found).toEqual([
    '已领取1张优',
    '已领取1张优',
    '您已领取过，',
    '已领取1张优',
    '优惠券已领完',
  ]);
});

test('a shared link can’t be guessed, and one that names only its number still opens', () => {
  const owner = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  const [{ id: couponId }] = records('coupon', { title: '扫码领20元' }, owner);
  const pageOf = (shareId: unknown) => claim(`/web/coupon?shareId=${shareId}`);
  const { id: shareId } = boss.ask('vx-amkt-getShareId', { jsonString: { couponId } });
  const former = insert('share', { couponId }, owner);
  expect(pageOf(shareId)).toContain('扫码领20元');
  expect(pageOf(former.id)).toContain('扫码领20元');
  for (const guessed of [former.id - 1, former.id + 1, '', 'null']) {
    expect(pageOf(guessed)).toContain('已停止领取');
  }
});

test('a coupon that was stopped is no longer offered', () => {
  const coupons = sticker(bound).funcs.find(({ type }: Form) => type === 'get_coupons').coupons;
  expect(coupons).toHaveLength(2);
  expect(open(bound)).toContain(coupons[0].title);
  boss.ask('vx-rofa-coupon-disable', { ids: String(coupons[0].id) });
  expect(open(bound)).not.toContain(coupons[0].title);
  // Others can still be chosen beside it.
  const func = { type: 'get_coupons', coupons: [...coupons].reverse() };
  expect(boss.post('vx-rofa-touchSticker-saveFunc', { code: bound, func }).code).toBe(0);
});

test('only the own business and who may work with stickers reads or changes them', () => {
  const func = { type: 'wifi', title: '上网' };
  expect(sticker(bound, stranger)).toEqual({ code: bound, flag: 1, ownerType: 'vornex' });
  for (const [method, form] of [
    ['get', {}],
    ['list', {}],
    ['save', { name: '别人的' }],
    ['saveFuncs', { removed: ['wifi'] }],
    ['saveFunc', { func }],
    ['stat', {}],
  ] as const) {
    const ask = (who: Person) =>
      who.post(`vx-rofa-touchSticker-${method}`, { code: bound, ...form });
    expect(ask(receiver).msg, method).toContain('权限');
    if (!['get', 'list'].includes(method)) expect(ask(stranger).code, method).toBe(-1);
  }
  const { rows } = stranger.ask('vx-rofa-touchSticker-list', {});
  expect(rows.map(({ code }: Form) => code)).not.toContain(bound);
});

test('a business gets five stickers, and more once all are bound', () => {
  const form = { name: '李木子', mobile: '13800000001', address: '人民路168号' };
  const collect = () => boss.post('vx-rofa-touchSticker-collect', form);
  expect(boss.ask('vx-rofa-touchSticker-list', {})).toMatchObject({
    canPickUp: true,
    printPage: expect.stringMatching(/\/web\/stickers$/),
  });
  expect(collect().code).toBe(0);
  expect(collect().msg).toBe('您的店铺已领取过贴纸');
  expect(boss.ask('vx-rofa-touchSticker-list', {}).canPickUp).toBe(false);
  for (const code of unboundCodes()) boss.ask('vx-rofa-touchSticker-bind', { code, shopId: 11 });
  expect(collect().code).toBe(0);
  expect(unboundCodes()).toHaveLength(5);
});
