/*
 * Checks what a shop says and does where no bank, carrier or text message service answers, and how
 * codes then reach customers through the shop's people. Each test opens a shop of its own and
 * works on it as staff through `ask` and `post`; the customers' pages are called as functions,
 * with the address that staff would share. What no request could bring about is written into the
 * records directly.
 */
import { randomUUID } from 'node:crypto';
import { afterEach, expect, test, vi } from 'vitest';
import { beginOwnShop } from '../demo/ownShop';
import { couponPage } from '../pages/couponPage';
import { memberCardPage } from '../pages/memberCardPage';
import { smsPayPage } from '../pages/smsPayPage';
import { logIn, openTestShop } from '../testShop';
import type { Form } from './people/session';
import { sendCode, sentCode } from './people/smsCodes';
import { closeDb, openDb } from './records/db';
import { insert, records, update } from './records/record';

/**
 * For reading and writing records without a request; unit and shop are those in which `logIn`
 * works in the test shop.
 */
const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const PHONE = '13700001111';

function openOwnShop() {
  openDb(':memory:');
  const shop = { name: '阿芳服饰', phone: PHONE, language: 'zh', currency: 'CNY' } as const;
  return logIn(PHONE, beginOwnShop(shop));
}

afterEach(() => {
  // One test moves the clock, which would otherwise stay moved for those after it.
  vi.useRealTimers();
  closeDb();
});

/** What the application is told before anybody types anything. */
function told({ ask }: ReturnType<typeof logIn>) {
  // The answer holds JSON as text, and its keys are the names of the services.
  const form = { codes: 'unreached_services', ownerKind: '9', ownerId: '11' };
  return Object.keys(JSON.parse(ask('vx-config-param-getParamVals', form).unreached_services));
}

test('a shop of one’s own has no bank, and hears so before it applies; the demonstration plays one until it is cleared', () => {
  const own = openOwnShop();
  const missing = ['sms', 'bank', 'messenger', 'mall', 'express', 'partners', 'reader', 'manual'];
  // The order counts here, too.
  expect(told(own)).toEqual(missing);
  const step = { ownerName: '阿芳', ownerIdCard: '330100199001010017', ownerIdCardValid: '2038' };
  const photos = { ownerIdCardFront: 'a', ownerIdCardBack: 'b' };
  const application = { ...step, ...photos };
  expect(own.post('vx-mdm-merchant-save', application).msg).toMatch(/没有接通银行.*“微信”/);
  // The refusal leaves no half-made application behind.
  expect(records('merchant', {}, BOSS)).toEqual([]);
  // The second half needs another shop, so the first is closed here; `afterEach` closes only the
  // last.
  closeDb();

  openTestShop();
  const boss = logIn();
  for (const played of ['bank', 'express', 'partners']) expect(told(boss)).not.toContain(played);
  // A function, because the answer has to change once the shop is cleared.
  const isOpen = () => boss.ask('vx-config-ugr-tenant-checkOnlinePayChannel').val;
  expect(isOpen()).toBe(true);
  boss.ask('vx-qtr2-unit-sendVerifyCodeToBoss');
  // Clearing needs the code that has just gone to the owner's phone, so it must be asked for
  // first.
  const verifyCode = sentCode('13800000001', 'clearing');
  boss.ask('vx-qtr2-unit-carryUnit', { codes: ['bills'], verifyCode });
  // Clearing the bills alone is enough to end the played bank: it joins the missing services, and
  // the channel for payments closes.
  expect([told(boss).includes('bank'), isOpen()]).toEqual([true, false]);
});

test('a shop of one’s own orders no parcels of carriers that aren’t there, and takes back what it has ordered', () => {
  openTestShop();
  const { ask, post } = logIn();
  const [sku] = ask('vx-syncdata', { table: 'dres_style_detail' }).rows;
  const { id: compId } = insert('sc_user_cust', { userName: '林小雨', traderKind: 2 }, BOSS);
  // Each call makes another sale, thanks to its new key.
  const sell = () => {
    const line = { ...sku, num: 1, price: 10, realPrice: 10, money: 10 };
    const main = { hashKey: randomUUID(), compId, totalMoney: 10 };
    return ask('vx-rofa-saveBill', { isPend: 0, main, details: [line], payways: [] }).val;
  };
  const receiver = { receiverName: '林小雨', receiverMobile: '13826471935' };
  // `place('sender')` gives `senderProvince`, `senderCity`, `senderArea` and `senderAddress`, all
  // with the same text.
  const place = (side: string) =>
    Object.fromEntries(
      ['Province', 'City', 'Area', 'Address'].map((part) => [`${side}${part}`, '广州']),
    );
  const parcel = {
    providerId: 1,
    weight: 1,
    ...receiver,
    ...place('receiver'),
    ...place('sender'),
  };
  // `post` gives the whole reply, so that a refusal can be looked at, too.
  const order = (id: number) => post('vx-amkt-logis-createOrder', { id, ...parcel });
  // Both are sold while carriers are still played; only the first gets its parcel then.
  const [before, afterwards] = [sell(), sell()];
  expect(order(before).code).toBe(0);
  // Ten minutes later the played carrier has delivered, and what is delivered can't be cancelled.
  vi.setSystemTime(Date.now() + 600_000);
  expect(ask('vx-logis-details', { billId: before })).toMatchObject({
    state: '已签收',
    canCancel: false,
  });
  // From here on it is a shop of one's own. The parcel ordered before stays on record but loses
  // its played journey, so it can be cancelled after all.
  update('unit', 1, { isOwn: 1 }, BOSS);
  expect(order(afterwards).msg).toContain('没有接通快递公司');
  expect(ask('vx-logis-details', { billId: before })).toMatchObject({
    state: '快递公司没有收到此单',
    canCancel: true,
  });
  expect(ask('vx-logis-findTrackList', { billId: before }).rows).toEqual([]);
  ask('vx-amkt-logis-cancelOrder', { billId: before });
  // Cancelling takes the order off the sale, so asking for its details is now refused.
  expect(post('vx-logis-details', { billId: before }).msg).toBe('单据没有快递订单');
});

test('nobody buys or sends text messages that reach nobody', () => {
  openTestShop();
  const { post, ask } = logIn();
  const packages = () => ask('vx-mdm-getUnitSmsBalance').val;
  const before = packages();
  expect(post('vx-mdm-branch-rechargeSmsBycrm', { productId: 931 }).msg).toContain('短信不会发出');
  // Written directly, since buying has just been refused: even an order that exists already gets
  // the warning on its page.
  const order = insert('smsOrder', { token: 'paid', flag: 1, money: 50, count: 500 }, BOSS);
  expect(smsPayPage(order.token, true)).toContain('短信不会发出');
  // Neither the refused purchase nor the opened page has added to the balance.
  expect(packages()).toBe(before);
});

test('who takes the card on her phone gets its code from the shop’s people, who see whose it is', () => {
  openTestShop();
  const { ask } = logIn();
  const mobile = '13711118888';
  const { id: custId } = insert('sc_user_cust', { userName: '林晓', mobile, traderKind: 2 }, BOSS);
  // Codes for other purposes go to the same phone first, and staff must not see them.
  for (const purpose of ['login', 'pay', 'claim'] as const) sendCode(mobile, purpose);
  const codes = () => ask('vx-mdm-cardCodes').rows;
  expect(codes()).toEqual([]);
  const address = new URL(ask('vx-amkt-fetchVIPCardShareURL', {}).val, 'http://shop.test');
  // Without a code the page makes one and sends her to the staff; it must not claim to have sent
  // it.
  const page = memberCardPage(address, '', { mobile });
  expect(page).toContain('请向店员要验证码');
  expect(page).not.toContain('已发送');
  const [{ code, ...whose }] = codes();
  // `toEqual` on the rest shows that staff see these fields beside the code and no others.
  expect(whose).toEqual({ mobile, purpose: 'card', custId, userName: '林晓' });
  expect(memberCardPage(address, '', { mobile, code })).toContain('结账时请出示此码');
});

test('who takes a coupon on her phone, too, gets its code from the shop’s people, and no more coupons than it gives', () => {
  openTestShop();
  const { ask } = logIn();
  const terms = { title: '分享券', groupValueLimit: 0, execDto: { execType: 5, execNum: 20 } };
  const validity = { effectPeriodType: 1, receiveEffectPeriod: 30, receiveEffectPeriodUnit: 2 };
  // Two coupons in all, one for each customer: the third customer must go without.
  const limits = { sendType: 2, totalQuantity: 2, getLimit: 1, bizType: 0, spuRange: 1 };
  const { val: couponId } = ask('vx-rofa-saveCoup', { ...terms, ...validity, ...limits });
  // Each step needs the one before: the share names the saved coupon, and the address names the
  // share.
  const { id: shareId } = ask('vx-amkt-getShareId', { jsonString: { couponId } });
  const address = new URL(ask('vx-rofa-coupon-shareUrl', { shareId }).val, 'http://shop.test');
  // Opening the page without a code creates one, which is then picked from the staff's list by
  // phone and purpose.
  const codeOf = (mobile: string) => {
    expect(couponPage(address, { mobile })).toContain('请向店员要验证码');
    const codes: Form[] = ask('vx-mdm-cardCodes').rows;
    return codes.find((one) => one.mobile === mobile && one.purpose === 'claim')?.code;
  };
  const [anna, ben, cleo] = ['13711110001', '13711110002', '13711110003'];
  const code = codeOf(anna);
  // A wrong code doesn't use up the right one, which works on the next line. Used again, it brings
  // no second coupon.
  expect(couponPage(address, { mobile: anna, code: '1' })).toContain('验证码错误');
  expect(couponPage(address, { mobile: anna, code })).toContain('已领取1张');
  expect(couponPage(address, { mobile: anna, code })).toContain('您已领取过');
  // A code for coupons opens nobody's card.
  const card = new URL(ask('vx-amkt-fetchVIPCardShareURL', {}).val, 'http://shop.test');
  expect(memberCardPage(card, '', { mobile: anna, code })).toContain('验证码已失效');
  // Cleo gets her code while one of the two coupons is left, and Ben takes that one before she
  // uses it. So it is the claim itself that must count what is left.
  const late = codeOf(cleo);
  expect(couponPage(address, { mobile: ben, code: codeOf(ben) })).toContain('已领取1张');
  expect(couponPage(address, { mobile: cleo, code: late })).toContain('优惠券已领完');
});

test('a code that one business reads opens no card in another one', () => {
  openTestShop();
  const shop = logIn();
  const other = logIn();
  // Both log in alike, so the second has to change to the other business.
  other.ask('vx-mdm-rofa-change-unit', { unitId: 2, shopId: 21 });
  const mobile = '13711117777';
  // Without a code this is her first visit, which asks for one; with it, her second.
  const typed = ({ ask }: typeof shop, code?: string) => {
    const address = new URL(ask('vx-amkt-fetchVIPCardShareURL', {}).val, 'http://shop.test');
    return memberCardPage(address, '', { mobile, code });
  };
  const read = ({ ask }: typeof shop) =>
    ask('vx-mdm-cardCodes').rows.find((one: Form) => one.mobile === mobile).code;
  // She asks in the other business only, and the code read there is then tried here.
  typed(other);
  expect(typed(shop, read(other))).toContain('验证码已失效');
  // Nor does asking there keep her from getting one here.
  typed(shop);
  // Both businesses have now made a code for the same phone, and the one read here opens the card
  // here.
  expect(typed(shop, read(shop))).toContain('结账时请出示此码');
});
