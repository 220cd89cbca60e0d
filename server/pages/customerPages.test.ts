import { beforeAll, expect, test, vi } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { linesOf } from '../bill/billLines';
import { playServices } from '../core/outside';
import { linkTo } from '../core/people/customerLinks';
import type { Form } from '../core/people/session';
import { changeSmsBalance } from '../core/people/smsBalance';
import { sentCode } from '../core/people/smsCodes';
import { insert, type Rec, records, update } from '../core/records/record';
import { saveSmsConfig } from '../customer/crowdMessages';
import { customerBehind } from '../customer/ownPage';
import { payByScan } from '../demo/payByScan';
import { demoLogins } from '../demo/seed';
import { walletOf } from '../finance/wallet';
import { logIn, openTestShop } from '../testShop';
import { cardHistory } from './cardHistory';
import { newPhone } from './testPhone';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const HAN = /[\u4e00-\u9fff]/;

playServices('sms');
let boss: ReturnType<typeof logIn>;

beforeAll(() => {
  openTestShop({ sales: 30 });
  boss = logIn();
});

/** What a phone shows that no page knows. */
const open: ReturnType<typeof newPhone>['open'] = (...asked) => newPhone().open(...asked);

/** What a new phone shows once it has proved a number on a page. */
function prove(address: string, mobile: string) {
  const phone = newPhone();
  expect(phone.open(address, { mobile })).toContain(`验证码已发送到</p><b>${mobile}`);
  return { page: phone.prove(address, mobile), phone };
}

const soldTo = () =>
  records('sale', { flag: 1 }, BOSS).findLast(({ compId, shopId }) => compId && shopId === 11);
const ticketOf = (billId: unknown) => boss.ask('vx-config-loadElectronQRCode', { billId });

test('a ticket opens by what its code says, as the paper, and tells nothing that a number would', () => {
  const sale = soldTo();
  const { qrCode } = ticketOf(sale?.id);
  expect(ticketOf(sale?.id).qrCode).toBe(qrCode);
  expect(qrCode).not.toContain(String(sale?.id));
  const letters = (page: string) => page.replace(/<[^>]+>/g, '');
  expect(letters(open(qrCode))).toContain(sale?.billNo);
  expect(letters(open(qrCode))).toContain('销售单');
  expect(letters(open(qrCode, undefined, 'en'))).toMatch(/Sale[\s\S]*Received/);
  for (const guessed of [`?pk=${sale?.id}`, `?ticket=${sale?.id}`, '?ticket=', '']) {
    expect(open(`/web/eTicket${guessed}`)).toContain('此小票不存在');
  }
});

test('who proves the number that the shop knows gets later tickets too, until that is ended', () => {
  const sale = soldTo();
  const [{ id: compId, mobile }] = records('sc_user_cust', { id: sale?.compId }, BOSS);
  const { qrCode } = ticketOf(sale?.id);
  expect(prove(qrCode, '13912340077').page).toContain('这不是您在店里登记的手机号');
  expect(ticketOf(sale?.id).ebUserShopId).toBe('');

  const { page, phone } = prove(qrCode, mobile);
  expect(page).toContain(sale?.billNo);
  expect(phone.open()).toContain(sale?.billNo);
  const { ebUserShopId } = ticketOf(sale?.id);
  expect(ebUserShopId).toBeTruthy();

  // The number is somebody else's from now on.
  update('sc_user_cust', compId, { mobile: '13912340078' }, BOSS);
  expect(phone.open()).not.toContain(sale?.billNo);
  update('sc_user_cust', compId, { mobile }, BOSS);
  expect(phone.open()).toContain(sale?.billNo);

  boss.ask('vx-config-unBindElectronTicket', { ebUserShopId, compId });
  expect(phone.open()).not.toContain(sale?.billNo);
});

test('the card’s code gives the card to known and new customers, once, and the owner sees who has it', () => {
  const address = boss.ask('vx-amkt-fetchVIPCardShareURL', { cardId: 0 }).val;
  const holders = () => boss.ask('vx-mdm-loadVisitorList', { withKnown: 1 }).rows;
  const before = holders().length;
  const known = records('sc_user_cust', { flag: 1 }, BOSS).find(({ vipId }) => !vipId);
  for (const mobile of [known?.mobile, '13912340088']) {
    const { page, phone } = prove(address, mobile);
    const [{ id, cardNo }] = records('sc_user_cust', { mobile }, BOSS);
    expect(page).toContain(cardNo);
    expect(phone.open()).toContain(cardNo);
    expect(prove(address, mobile).page).toContain(cardNo);
    // The till reads the code.
    expect(boss.ask('vx-amkt-fetchCustomer', { cardNo }).id).toBe(id);
    expect(holders()).toContainEqual(expect.objectContaining({ custId: id, cardNo, flag: 0 }));
  }
  expect(holders()).toHaveLength(before + 2);
  // One that was taken from him is given anew.
  const [{ id: custId, vipId }] = records('sc_user_cust', { mobile: '13912340088' }, BOSS);
  boss.ask('vx-mdm-unbindVip', { custId, vipId });
  expect(prove(address, '13912340088').page).not.toContain(String(vipId));
  expect(holders()).toHaveLength(before + 2);
  expect(open('/web/memberCard?shop=11')).toContain('已停止领取');
});

test('the till reads the code on each card, and one of plastic that he had before', () => {
  const address = boss.ask('vx-amkt-fetchVIPCardShareURL', { cardId: 0 }).val;
  const customers = records('sc_user_cust', { flag: 1 }, BOSS);
  const ofMall = customers.find(({ omcFlag }) => omcFlag);
  const ofPlastic = customers.findLast(({ vipId }) => !vipId);
  update('sc_user_cust', Number(ofPlastic?.id), { cardNo: '60021' }, BOSS);
  for (const customer of [ofMall, ofPlastic]) {
    const { page } = prove(address, customer?.mobile);
    const [, cardNo] = /<code>(.+?)</.exec(page) ?? [];
    expect(boss.ask('vx-amkt-fetchCustomer', { cardNo }).id).toBe(customer?.id);
  }
  expect(boss.ask('vx-amkt-fetchCustomer', { cardNo: '60021' }).id).toBe(ofPlastic?.id);
});

test('a card that went on to somebody else stands with him among the holders', () => {
  const address = boss.ask('vx-amkt-fetchVIPCardShareURL', { cardId: 0 }).val;
  const holders = () =>
    boss.ask('vx-mdm-loadVisitorList', { withKnown: 1 }).rows.map(({ custId }: Form) => custId);
  prove(address, '13912340066');
  const [{ id: holderId, vipId }] = records('sc_user_cust', { mobile: '13912340066' }, BOSS);
  const { val: custId } = boss.ask('vx-mdm-saveCustomer', { userName: '接卡人' });
  boss.ask('vx-mdm-changeBindVip', { vipId, holderId, custId });
  expect(holders()).toContain(custId);
  expect(holders()).not.toContain(holderId);
  // He takes a new one for himself.
  prove(address, '13912340066');
  expect(holders()).toEqual(expect.arrayContaining([custId, holderId]));
});

test('an order’s ticket leads to his own ones too, with the order among them', () => {
  const [order] = records('order', { flag: 1 }, BOSS);
  const [{ mobile }] = records('sc_user_cust', { id: order.compId }, BOSS);
  const { qrCode } = boss.ask('vx-config-loadElectronQRCode', { billId: order.id, bizType: 1200 });
  expect(prove(qrCode, mobile).page).toContain(`${order.billNo}</small>`);
});

test.each([
  ['599 12-34-56', '599123456', '0599123456'],
  ['+995 599 12 34 57', '+995599123457', '00995599123457'],
])('the number %s gets its card, which may wait there already', (typed, mobile, waitingAs) => {
  const waiting = { nickName: '木子', mobile: waitingAs, cardNo: `V${mobile}`, vipId: 55 };
  const { id } = insert('cardVisitor', waiting, BOSS);
  const address = boss.ask('vx-amkt-fetchVIPCardShareURL', { cardId: 0 }).val;
  expect(open(address, { mobile: typed })).toContain(`验证码已发送到</p><b>${mobile}`);
  const code = sentCode(mobile, 'card');
  const [, cardNo] = /<code>(.+?)</.exec(open(address, { mobile, code })) ?? [];
  const [customer] = records('sc_user_cust', { mobile }, BOSS);
  expect([cardNo, customer.cardNo]).toEqual([waiting.cardNo, waiting.cardNo]);
  expect(records('cardVisitor', { id }, BOSS)).toMatchObject([{ flag: 0, custId: customer.id }]);
});

test.each(['1391234567', '139123456789', '00000'])(
  'no code is sent to %s, which is no mobile number',
  (mobile) => {
    const address = boss.ask('vx-amkt-fetchVIPCardShareURL', { cardId: 0 }).val;
    expect(open(address, { mobile })).toMatch(RegExp(`手机号不正确[^]*value="${mobile}"`));
  },
);

test('a style that somebody shares shows its picture, name and today’s price, as long as it is sold', () => {
  const style = records('dres_style', { flag: 1 }, BOSS).find(({ docId }) => docId);
  const tenantSpuId = Number(style?.id);
  const share = (who = boss) => who.ask('vx-dres-getShareId', { tenantSpuId });
  const { shareId, shareUrl } = share();
  expect(share().shareId).toBe(shareId);
  update('dres_style', tenantSpuId, { stdprice1: 321 }, BOSS);
  update('shop', 11, { telephone: '0571-8888' }, BOSS);
  expect(open(shareUrl)).toMatch(
    RegExp(`人民路店.*0571-8888.*<img src.*${style?.name}.*¥321`, 's'),
  );
  expect(open(shareUrl, undefined, 'en')).toContain('You are welcome');
  expect(open(shareUrl, undefined, 'es-ES,es;q=0.9')).toContain('321,00\u00a0¥');
  // The till asks for what it costs this week.
  const spuList = [{ spuId: tenantSpuId, execVal: { execType: 1, execNum: 8 } }];
  const discount = { actType: 9, spuRange: 3, spuList, shopIds: '-1', flag: 1 };
  const { id: actId } = insert('activity', discount, BOSS);
  expect(open(shareUrl)).toContain('¥256.80');
  update('activity', actId, { flag: 0 }, BOSS);
  update('dres_style', tenantSpuId, { stdprice1: 0 }, BOSS);
  expect(open(shareUrl)).not.toContain('¥');
  update('dres_style', tenantSpuId, { stdprice1: 321 }, BOSS);
  // Who may not see the price doesn't read it there either.
  const receiver = logIn(demoLogins.find(({ who }) => who === '收货员')?.account);
  expect(open(share(receiver).shareUrl)).toContain(style?.name);
  expect(open(share(receiver).shareUrl)).not.toContain('321');

  update('dres_style', tenantSpuId, { flag: 0 }, BOSS);
  expect(share()).toEqual({});
  for (const address of [shareUrl, `/web/goods?shareId=${tenantSpuId}`, '/web/goods']) {
    expect(open(address)).toContain('已失效');
  }
});

test('each page of a shop begins with its picture and name', () => {
  const sale = soldTo();
  const style = records('dres_style', { flag: 1 }, BOSS)[0];
  update('shop', 11, { logoFileId: 'own-logo' }, BOSS);
  for (const address of [
    ticketOf(sale?.id).qrCode,
    boss.ask('vx-dres-getShareId', { tenantSpuId: style.id }).shareUrl,
    boss.ask('vx-amkt-fetchVIPCardShareURL', { cardId: 0 }).val,
    boss.ask('vx-mdm-attendance-code', {}).val,
  ]) {
    expect.soft(open(address), address).toMatch(/<body>.{0,200}own-logo.{0,60}人民路店/s);
  }
});

test('a shared coupon says in which shops it holds, and for which goods where not for all', () => {
  const [{ id }] = boss.ask('vx-rofa-fetchListForSeller').rows;
  const share = { jsonString: JSON.stringify({ couponId: id }) };
  const { id: shareId } = boss.ask('vx-amkt-getShareId', {}, share);
  const address = boss.ask('vx-rofa-coupon-shareUrl', { shareId }).val;
  update('coupon', id, { shopIds: [-1], spuRange: 1 }, BOSS);
  expect(open(address)).not.toMatch(/适用门店|限部分货品/);
  update('coupon', id, { shopIds: [12], spuRange: 3 }, BOSS);
  expect(open(address)).toMatch(/限部分货品.*适用门店：<bdi>万象城店</s);
});

test('abroad a shared coupon says in the shop’s own money from which amount on it holds', () => {
  const [{ id }] = boss.ask('vx-rofa-fetchListForSeller').rows;
  const share = { jsonString: JSON.stringify({ couponId: id }) };
  const { id: shareId } = boss.ask('vx-amkt-getShareId', {}, share);
  const address = boss.ask('vx-rofa-coupon-shareUrl', { shareId }).val;
  update('coupon', id, { groupValueLimit: 50 }, BOSS);
  update('unit', 1, { currency: 'EUR' }, BOSS);
  expect(open(address, undefined, 'en')).toContain('from €50 on');
  update('unit', 1, { currency: 'CNY' }, BOSS);
});

test('points on a card have the marks of the money beside them', () => {
  const card = boss.ask('vx-amkt-fetchVIPCardShareURL', { cardId: 0 }).val;
  const { phone } = prove(card, '13912340066');
  const [{ id: custId }] = records('sc_user_cust', { mobile: '13912340066' }, BOSS);
  boss.ask('vx-mdm-saveScoreChange', { traderId: custId, score: 125_100.5 });
  update('unit', 1, { currency: 'MXN' }, BOSS);
  expect(phone.open(card, undefined, 'es-MX,es;q=0.9')).toContain('125,100.5');
  update('unit', 1, { currency: 'CNY' }, BOSS);
});

test('a customer’s card says what his coupons are worth, whatever they are called', () => {
  const [{ id }] = boss.ask('vx-rofa-fetchListForSeller').rows;
  update('coupon', id, { title: '老客礼券' }, BOSS);
  const share = { jsonString: JSON.stringify({ couponId: id }) };
  const { id: shareId } = boss.ask('vx-amkt-getShareId', {}, share);
  prove(boss.ask('vx-rofa-coupon-shareUrl', { shareId }).val, '13912340066');
  const card = boss.ask('vx-amkt-fetchVIPCardShareURL', { cardId: 0 }).val;
  expect(prove(card, '13912340066').page).toMatch(/老客礼券.*<span>(满\d+|无门槛)(减|打)\d/);
});

test('a customer’s card says from when on, where and for which goods his coupons hold', () => {
  const card = boss.ask('vx-amkt-fetchVIPCardShareURL', { cardId: 0 }).val;
  const [holder] = records('sc_user_cust', { mobile: '13912340066' }, BOSS);
  const custId = holder.id;
  const terms = { execDto: { execType: 5, execNum: 20 }, groupValueLimit: 0 };
  const [day] = new Date(Date.now() + 2 * 86_400_000).toISOString().split('T');
  const days = { effectiveDate: `${day} 00:00:00`, expiresDate: `${day} 23:59:59` };
  const limits = { spuRange: 3, spuList: [], shopIds: [12] };
  insert('custCoupon', { custId, title: '以后的券', ...terms, ...limits, ...days, flag: 1 }, BOSS);
  const ended = { effectiveDate: '2020-01-01', expiresDate: '2020-01-02' };
  insert('custCoupon', { custId, title: '过期的券', ...terms, ...ended, flag: 1 }, BOSS);
  const page = newPhone(holder).open(card);
  expect(page).toMatch(
    RegExp(`以后的券.*${day}起可用.*有效期至${day}.*限部分货品.*适用门店：<bdi>万象城店<`, 's'),
  );
  expect(page).not.toContain('过期的券');
});

test('a card shows of his past what the shop’s switches leave open, with pictures only where they are on', () => {
  const sale = soldTo() as Rec<'sale'>;
  const [{ mobile }] = records('sc_user_cust', { id: sale.compId }, BOSS);
  const [payway] = sale.form.payways;
  const paid = [{ ...payway, typeId: 1, money: 300, payFlag: 1 }];
  const main = { compId: sale.compId, rechargeMoney: 300 };
  boss.ask('vx-mdm-payForRechargeMoney', { main, payways: paid, details: [], hashKey: 'up' });
  const { phone } = prove(boss.ask('vx-amkt-fetchVIPCardShareURL', { cardId: 0 }).val, mobile);
  expect(phone.open()).toMatch(/积分明细.*余额明细.*储值充值.*\+¥300\.00.*消费记录.*×\d/s);
  expect(phone.open()).not.toContain('class="picture"');
  boss.ask('vx-amkt-saveVipCardParams', { rofa_vip_card_hide_bill_pics: '0' });
  expect(phone.open()).toContain('class="picture"');
  const ofServer = phone
    .open(undefined, undefined, 'en')
    .replace(/<(bdi|svg|script)[\s\S]*?<\/\1>/g, '');
  expect(ofServer).not.toMatch(HAN);

  const card = { shopName: '人民路店', logoDocId: 'goods-dress-aa3355' };
  const hidden = { showScoreFlow: 0, showBalFlow: 0, showConsRecord: 0, showBal: 1, showScore: 1 };
  boss.ask('vx-amkt-saveTemplate', { ...card, setting: hidden });
  expect(phone.open()).toContain('余额');
  expect(phone.open()).not.toMatch(/明细|消费记录/);
});

test('a card’s holder hears of purchases and top-ups once each, where the shop wants that', () => {
  const [{ id: compId }] = records('sc_user_cust', { mobile: '13912340088' }, BOSS);
  const sold = soldTo() as Rec<'sale'>;
  const [{ tenantSpuId, colorId, sizeId }] = linesOf(sold.id);
  const line = { tenantSpuId, colorId, sizeId, num: 1, price: 80, realPrice: 80, money: 80 };
  const payway = { typeId: 1, accountId: sold.form.payways[0].accountId, payFlag: 1 };
  const sell = (hashKey: string, money = 80, more: Form = {}) =>
    boss.ask('vx-rofa-saveBill', {
      main: { compId, totalNum: 1, totalMoney: money },
      details: [line],
      payways: money ? [{ ...payway, money }] : [],
      hashKey,
      ...more,
    });
  const sent = () => records('smsSent', {}, BOSS).map(({ content }) => content);
  const before = sent().length;
  sell('unheard');
  expect(sent()).toHaveLength(before);

  saveSmsConfig({ sign: '木子' }, BOSS);
  changeSmsBalance(10, '充值', BOSS);
  const on = { rofa_vip_send_recharge_msg: '1', rofa_vip_send_sales_bill_msg: '1' };
  boss.ask('vx-amkt-saveVipCardParams', on);
  sell('heard');
  sell('heard');
  // What he owed from before is no part of the next purchase.
  const { val: debt } = sell('owed', 80, { payways: [] });
  sell('both', 160, { fin: { verifyBillIds: String(debt) } });
  const recharge = { main: { compId, rechargeMoney: 500, giftsMoney: 50 }, details: [] };
  const payways = [{ ...payway, money: 500 }];
  boss.ask('vx-mdm-payForRechargeMoney', { ...recharge, payways, hashKey: 'top-up' });
  const main = { compId, rechargeMoney: 0, giftsMoney: 550 };
  boss.ask('vx-mdm-payForRechargeMoney', { ...recharge, main, payways, hashKey: 'in one sum' });
  const debtor = { userName: '欠款客户', mobile: '13912340077', vipId: 1 };
  const owing = { compId: insert('sc_user_cust', debtor, BOSS).id, totalNum: 1, totalMoney: 80 };
  sell('owing', 80, { main: owing, payways: [] });
  const first = { ...recharge, main: { ...recharge.main, compId: owing.compId } };
  boss.ask('vx-mdm-payForRechargeMoney', { ...first, payways, hashKey: 'debt first' });
  expect(sent().slice(before)).toEqual([
    ...Array(3).fill('【木子】您在人民路店消费¥80.00'),
    ...Array(2).fill('【木子】您在人民路店充值¥500.00，赠送¥50.00'),
    '【木子】您在人民路店消费¥80.00',
    '【木子】您在人民路店充值¥500.00，其中¥80.00抵扣欠款，赠送¥50.00',
  ]);
});

test('where traditional signs are read, all of a page has them but the names of the shop', () => {
  const card = boss.ask('vx-amkt-fetchVIPCardShareURL', { cardId: 0 }).val;
  const own = open(card, { mobile: '13912340099' }, 'zh-TW');
  expect(own).toMatch(/人民路店.*驗證碼已發送到.*領取會員卡.*一分鐘後/s);
});

test('pages for customers speak English to who reads no Chinese', () => {
  const sale = soldTo();
  const card = boss.ask('vx-amkt-fetchVIPCardShareURL', { cardId: 0 }).val;
  const names = records('shop', {}, BOSS).map(({ name }) => name);
  for (const address of [
    ticketOf(sale?.id).qrCode,
    card,
    boss.ask('vx-amkt-loadVipShopUrl', {}).val,
    boss.ask('vx-mdm-attendance-code', {}).val,
  ]) {
    const page = open(address, undefined, 'en').replace(/<(script|svg)[\s\S]*?<\/\1>/g, '');
    const own = names.reduce((text, name) => text.replaceAll(name, ''), page);
    expect.soft(own, address).not.toMatch(HAN);
  }
});

test('a customer has no ticket of what his phone is still to pay', () => {
  const sold = soldTo() as Rec<'sale'>;
  const [{ mobile }] = records('sc_user_cust', { id: sold.compId }, BOSS);
  const [{ tenantSpuId, colorId, sizeId }] = linesOf(sold.id);
  const payways = [
    { typeId: 16384, accountId: walletOf(11, BOSS)?.id, money: 77, payFlag: 0, tallyType: 2 },
  ];
  const { val: id } = boss.ask('vx-rofa-saveBill', {
    main: { compId: sold.compId, totalNum: 1, totalMoney: 77 },
    details: [{ tenantSpuId, colorId, sizeId, num: 1, price: 77, realPrice: 77, money: 77 }],
    payways,
    hashKey: 'by phone',
  });
  const { phone } = prove(ticketOf(sold.id).qrCode, mobile);
  expect(phone.open()).not.toContain('¥77.00');
  payByScan(boss.ask, id);
  expect(phone.open()).toContain('¥77.00');
});

test('a customer’s tickets say what he paid of his debt, and what a visit was worth', () => {
  const buyer = { userName: '常客', mobile: '13912340055', ebUserShopId: 'his phone', vipId: 1 };
  const customer = insert('sc_user_cust', buyer, BOSS);
  const [{ id: accountId }] = records('account', { shopId: 11, name: '现金' }, BOSS);
  const payways = [{ typeId: 1, accountId, money: 100, payFlag: 1, tallyType: 1 }];
  const main = { compId: customer.id, totalMoney: 0, srcType: BillRecordType.CollectionBill };
  boss.ask('vx-rofa-saveBill', { main, payways, details: [], fin: {}, hashKey: 'his debt' });

  const [servGoods] = records('dres_style', { servFlag: 1 }, BOSS);
  const card = { title: '改衣卡', price: 100, times: 4, servGoods, hashKey: 'a card' };
  const { val: timesCardId } = boss.ask('vx-rofa-timesCard-save', card);
  const { val: id } = boss.ask('vx-rofa-timesCardRecharge-saveBill', {
    main: { compId: customer.id, totalMoney: 100, shopId: 11, hashkey: 'his card' },
    details: [{ timesCardId, price: 100, num: 1, money: 100 }],
    payways,
  });
  boss.ask('vx-rofa-timesCard-use', { id, useTimes: 1, hashKey: 'a visit' });
  const page = newPhone(customer).open(`/web/eTicket?of=${linkTo('sc_user_cust', customer.id)}`);
  expect(page.match(/¥[\d.]+/g)).toEqual(['¥25.00', '¥100.00']);
  expect(cardHistory(customer, {}, BOSS)).toMatch(/<h3>.*¥25\.00<\/h3>.*次卡抵扣.*¥25\.00/s);
});

test('whoever has a phone abroad with the digits of a customer’s gets a card of his own', () => {
  // The codes of the tests above have used up those of their minute.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 120_000 });
  const address = boss.ask('vx-amkt-fetchVIPCardShareURL', { cardId: 0 }).val;
  const [{ id, mobile }] = records('sc_user_cust', { id: soldTo()?.compId }, BOSS);
  const { page, phone } = prove(address, `+${mobile}`);
  const [abroad] = records('sc_user_cust', { mobile: `+${mobile}` }, BOSS);
  expect(abroad?.id).not.toBe(id);
  expect(page).toContain(abroad?.cardNo);
  expect(phone.open()).toContain(abroad?.cardNo);
  expect(prove(address, mobile).page).not.toContain(abroad?.cardNo);
  vi.useRealTimers();
});

test('a card says what its holder has in one sum, as the shop sees it, with his gift money beside it', () => {
  const card = boss.ask('vx-amkt-fetchVIPCardShareURL', { cardId: 0 }).val;
  const [holder] = records('sc_user_cust', { mobile: '13912340066' }, BOSS);
  const { id: compId } = holder;
  const [{ id: accountId }] = records('account', { name: '现金' }, BOSS);
  const cash = (money: number) => [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }];
  const recharge = { compId, rechargeMoney: 300, giftsMoney: 50 };
  boss.ask('vx-mdm-payForRechargeMoney', {
    main: recharge,
    payways: cash(300),
    details: [],
    hashKey: 'stored',
  });
  boss.ask('vx-rofa-saveBill', {
    main: { compId, srcType: 8, totalMoney: 0 },
    payways: cash(36),
    details: [],
    hashKey: 'credit',
  });
  const sums = newPhone(holder)
    .open(card)
    .matchAll(/<dt>([^<]+)<\/dt><dd>(?:<[^>]+>)*(¥[\d.,]+)/g);
  expect(Array.from(sums, ([, title, money]) => `${title} ${money}`)).toEqual([
    '余额 ¥336.00',
    '赠金 ¥50.00',
  ]);
});

/** The addresses on a page: of its links, its forms, and the one that it puts above itself. */
const addressesOn = (page: string) =>
  Array.from(page.matchAll(/(?:href=|action=|replaceState\(null, '', )"([^"]+)/g), ([, address]) =>
    address.replaceAll('&#38;', '&'),
  );

test('a phone proves its number once, and no address on its pages opens elsewhere what is its owner’s', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 240_000 });
  const card = boss.ask('vx-amkt-fetchVIPCardShareURL', { cardId: 0 }).val;
  const ticket = ticketOf(soldTo()?.id).qrCode;
  const [{ id: couponId }] = boss.ask('vx-rofa-fetchListForSeller').rows;
  const share = { jsonString: JSON.stringify({ couponId }) };
  const shareId = boss.ask('vx-amkt-getShareId', {}, share).id;
  const coupon = boss.ask('vx-rofa-coupon-shareUrl', { shareId }).val;
  const [{ id: custId, mobile }] = records('sc_user_cust', { id: soldTo()?.compId }, BOSS);
  const phone = newPhone();
  phone.prove(card, mobile);
  const [{ cardNo, vipId }] = records('sc_user_cust', { mobile }, BOSS);
  const pages = [
    phone.open(card),
    phone.open(coupon),
    phone.open(coupon, { mobile }),
    phone.open(ticket),
    phone.open(ticket, { mobile }),
    phone.open(),
  ];
  const isOwn = (page: string) =>
    [cardNo, mobile, '我的小票</h2>'].some((own) => page.includes(own));
  expect(pages.map(isOwn)).toEqual(pages.map(() => true));
  expect(pages[2]).toContain('已领取');
  const addresses = [...new Set(pages.flatMap(addressesOn))];
  expect(addresses.length).toBeGreaterThan(3);
  expect(addresses.filter((address) => isOwn(open(address)))).toEqual([]);

  boss.ask('vx-mdm-unbindVip', { custId, vipId });
  expect(isOwn(phone.open(card))).toBe(false);
  expect(phone.prove(card, mobile)).toContain('请出示此码');
  vi.useRealTimers();
});

test('somebody else takes his card on a phone that knows its owner, whose own asks for a code again', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 480_000 });
  const card = boss.ask('vx-amkt-fetchVIPCardShareURL', { cardId: 0 }).val;
  const [hers, his] = ['13912340061', '13912340062'];
  const phone = newPhone();
  const own = phone.prove(card, hers);
  // She has it.
  expect(own).not.toContain('领取会员卡');
  const [other = ''] = addressesOn(own).filter((at) => at.includes('other'));
  expect(phone.open(other)).not.toContain(hers);
  expect(addressesOn(phone.open(other, { mobile: his }))).toContain(other);
  phone.prove(other, his);
  const [{ cardNo }] = records('sc_user_cust', { mobile: his }, BOSS);
  expect(phone.open()).toContain(cardNo);
  expect(phone.open(card, { mobile: hers })).toContain('验证码');
  vi.useRealTimers();
});

test('addresses with a key that customers kept from before ask for the number', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 600_000 });
  const [{ id, mobile }] = records('sc_user_cust', { id: soldTo()?.compId }, BOSS);
  const key = linkTo('sc_user_cust', id, mobile);
  expect(customerBehind(key)).toBeUndefined();
  const phone = newPhone();
  const tickets = `/web/eTicket?of=${key}`;
  expect(phone.open(tickets)).not.toContain(soldTo()?.billNo);
  phone.prove(tickets, mobile);
  expect(phone.open(tickets)).toContain(soldTo()?.billNo);
  vi.useRealTimers();
});
