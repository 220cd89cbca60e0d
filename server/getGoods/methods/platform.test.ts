/*
 * Tests the buyer's view of his wholesaler through whole requests: a boss who buys, a seller in
 * another business, and the customer record that stands for the buyer there. The tests sell as the
 * seller and then ask as the boss, mostly through `platform`, which goes by the address and
 * session that `trustLogin` hands out. They share one test shop and run in order, so bills pile
 * up; that is why figures are compared with what was there before.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { call, callAs } from '../../call';
import type { Form, Session } from '../../core/people/session';
import { findSession } from '../../core/people/sessions';
import { insert, records, roundMoney, update } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

let boss: ReturnType<typeof logIn>;
let seller: Session;
let buyer: Form;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  // The seller acts through his session itself, while the boss asks through `ask`, as an
  // application would.
  seller = findSession(logIn('13800000031').record.sessionId, 'http://shop.test') as Session;
  // The seller's customer who is really the boss's business; bills made out to him are what the
  // boss sees as bought.
  [buyer] = records('sc_user_cust', { buyerUnitId: 1 }, seller);
});
afterAll(closeTestShop);

/**
 * Leaves errors in the reply instead of throwing, for tests that look at the code itself.
 */
const at = (url: string, apiKey: string, form: Form) =>
  call({ apiKey, ...form }, 'http://shop.test', url);
const trust = () => boss.ask('vx-rofa-eb-trustLogin', {}, { productCode: 'ticketQk' });

/**
 * Gets a new platform session for each call and throws the server's message on failure, so that a
 * test can expect it with `toThrow`.
 */
function platform(apiKey: string, form: Form = {}) {
  const { slbUrl, sessionId } = trust();
  const reply = at(`${slbUrl}/api.do`, apiKey, { sessionId, wrapper: 'true', ...form });
  if (reply.code) throw new Error(reply.msg);
  return reply.data as Form;
}

/**
 * Counted in the seller's own books, to have a figure that doesn't come from what is being tested.
 */
const sales = () => records('sale', { compId: buyer.id, flag: 1 }, seller);
const shop = () => platform('vx-mp-shopList').dataList[0] as Form;

let key = 0;
/** He sells, delivers of an order, or takes an order. */
function sell(num: number, more: Form = {}, method = 'vx-rofa-saveBill') {
  // Gives each bill a `hashKey` of its own, also when the same number is sold again.
  key += 1;
  const [{ tenantSpuId, colorId, sizeId }] = records('dres_style_detail', {}, seller);
  const money = num * 10;
  const line = { tenantSpuId, colorId, sizeId, num, price: 10, realPrice: 10, money };
  // The link to an order's line belongs to the detail; everything else in `more` goes into the
  // head of the bill.
  const { relBillDetId, ...main } = more;
  // Nothing is paid, so the whole sum stays open: 5 pieces at 10 make a total of 50 and a balance
  // of -50.
  const { code, msg, data } = callAs(seller, method, {
    main: { hashKey: `get goods ${key}`, compId: buyer.id, totalMoney: money, ...main },
    isPend: 0,
    details: [{ ...line, relBillDetId }],
    payways: [],
    fin: { balance: -money },
  });
  if (code) throw new Error(msg);
  return { ...data, styleId: tenantSpuId } as Form;
}

test('the platform has sessions of its own, which end with the shop’s', () => {
  const { slbUrl, sessionId } = trust();
  const own = boss.record.sessionId;
  const url = `${slbUrl}/api.do`;
  // In turn: the platform's session in its place, the shop's session on the platform, the
  // platform's session at the shop, and then each session where it belongs but with a method of
  // the other side. A wrong session gives -1, a method that isn't there -404.
  const codes = [
    at(url, 'vx-mp-shopList', { sessionId }),
    at(url, 'vx-mp-shopList', { sessionId: own }),
    at('/api.do', 'vx-rofa-index-diary', { sessionId }),
    at('/api.do', 'vx-mp-shopList', { sessionId: own }),
    at(url, 'vx-rofa-index-diary', { sessionId }),
  ].map(({ code }) => code);
  expect(codes).toEqual([0, -1, -1, -404, -404]);
  // A second login, because logging out the boss would spoil the tests that follow.
  const other = logIn();
  const granted = other.ask('vx-rofa-eb-trustLogin');
  other.ask('vx-mdm-user-logout');
  expect(at(url, 'vx-mp-shopList', { sessionId: granted.sessionId }).msg).toContain('会话已失效');
});

test('every figure is that of the wholesaler’s bills, also after he has sold more', () => {
  // The same quantity from five places: the list of suppliers, the months, the ranking, the shared
  // bills and the shop's own diary.
  const figures = () => {
    const { mpErpId, epid, sn, shopid, ...sums } = shop();
    const year = new Date().getFullYear();
    // The figure by months comes a year at a time, so three years are added up to compare with all
    // sales.
    const months = [year - 2, year - 1, year].flatMap(
      (each) => platform('vx-mp-buyMonthStat', { year: each }).rows as Form[],
    );
    const ranking = platform('vx-mp-sumEsBillStyleInfo', { mpErpId, pageNo: 1, pageSize: 20 });
    const bills = platform('vx-mp-shareBillList', { shopid, epid, sn, pageRows: 20 });
    return {
      list: sums.totalNum,
      months: months.reduce((sum, { totalCount }) => sum + totalCount, 0),
      ranking: ranking.sum.purNum,
      bills: bills.sum.totalNum,
      diary: boss
        .ask('vx-rofa-ticketBrief-list', { ignoreTicketAlbum: 1, allDeliveries: 1, pageSize: 0 })
        .rows.reduce((sum: number, { totalNum }: Form) => sum + totalNum, 0),
    };
  };
  const counted = () => roundMoney(sales().reduce((sum, { totalNum }) => sum + totalNum, 0));
  const same = (num: number) => ({ list: num, months: num, ranking: num, bills: num, diary: num });
  const before = counted();
  expect(figures()).toEqual(same(before));
  const days = () => platform('vx-mp-buyDayStat').rows as Form[];
  const today = () => days().at(-1)?.totalNum;
  sell(5);
  // Taken after the 5 were sold, so that only the 7 that follow make the difference.
  const first = today();
  sell(7);
  expect(figures()).toEqual(same(before + 12));
  // The first 7 is the goods just sold, the second the number of days listed, of which the last is
  // today.
  expect([today() - first, days().length]).toEqual([7, 7]);
});

test('what the form says of the user or another business opens nothing', () => {
  const { shopid, epid, sn } = shop();
  const asked = { shopid, epid, sn, pageRows: 5 };
  const own = platform('vx-mp-shareBillList', { ...asked, mpUserId: 101 });
  // Another user's number in the form changes nothing: the session decides who is asking.
  expect(platform('vx-mp-shareBillList', { ...asked, mpUserId: 301 })).toEqual(own);
  // A shop that isn't among the caller's suppliers gives an empty list, but a form that names none
  // is refused.
  expect(platform('vx-mp-shareBillList', { shopid: 21 }).count).toBe(0);
  expect(() => platform('vx-mp-shareBillList', {})).toThrow('请选择供应商');
});

test('what he sends he owes no longer, nor what an order was closed without', () => {
  const { suppEpid: epid, suppSn: sn } = shop();
  const owed = () => boss.ask('vx-config-loadCheckGoodsForOwe', {}, { epid, sn, pageRows: 20 });
  const detail = (styleId: number) =>
    boss.ask('vx-config-loadCheckGoodsForOweDetail', {}, { epid, sn, styleId }).rows as Form[];
  // The test shop may owe already, so each step is measured against this sum.
  const before = owed().sum;
  const unknown = { epid, sn, styleName: '没有' };
  expect(boss.ask('vx-config-loadCheckGoodsForOwe', {}, unknown).sum).toEqual({
    billCount: 0,
    restNum: 0,
  });
  const { val: id, styleId } = sell(9, {}, 'vx-rofa-saveSaleOrder');
  expect(owed().sum).toEqual({
    billCount: before.billCount + 1,
    restNum: before.restNum + 9,
  });
  // Delivery is booked against a line of the order, and only the seller can load the ids of those
  // lines.
  const [line] = callAs(seller, 'vx-rofa-loadOrderDetails', { id }).data.details as Form[];
  sell(4, { relBillId: id, srcType: 2, relBillDetId: line.id });
  // 9 ordered less 4 sent leaves 5.
  expect(owed().sum.restNum).toBe(before.restNum + 5);
  // The older order has the same colour and size.
  expect(detail(styleId).map(({ restNum }) => restNum)).toContain(5);
  // Closes the order with 5 still unsent, which must then be owed no longer.
  update('order', id, { doneFlag: 3 }, seller);
  expect(owed().sum).toEqual(before);
});

test('the ranking counts what the shop sold of his goods, less what came back', () => {
  const { mpErpId } = shop();
  const best = () =>
    platform('vx-mp-sumEsBillStyleInfo', { mpErpId, sortField: 'salesNum', pageSize: 3 }).rows[0];
  expect(best().salesNum).toBe(0);
  const session = boss.record as Session;
  const [sku] = records('dres_style_detail', { flag: 1 }, session);
  const [{ tenantSpuId: origin }] = records('dres_style_detail', {}, seller);
  // Ties a style of the shop to the wholesaler's; without this its sales couldn't be counted as
  // his goods.
  update('dres_style', sku.tenantSpuId, { suppSpuId: origin }, session);
  // A negative number is a return: -2 gives the customer 40 back. Each trade is paid in full, so
  // the balance stays 0.
  const trade = (num: number) =>
    boss.ask('vx-rofa-saveBill', {
      main: { hashKey: `sold ${num}`, shopId: 11, totalMoney: num * 20 },
      details: [
        {
          tenantSpuId: sku.tenantSpuId,
          colorId: sku.colorId,
          sizeId: sku.sizeId,
          num,
          price: 20,
          realPrice: 20,
          money: num * 20,
        },
      ],
      payways: [
        {
          typeId: 1,
          money: num * 20,
          payFlag: 1,
          tallyType: 1,
          accountId: records('account', { chanId: 0, shopId: 11 }, session)[0].id,
        },
      ],
      isPend: 0,
      fin: { balance: 0 },
    });
  trade(5);
  trade(-2);
  const { salesNum, purNum, sellThroughRate } = best();
  // 5 sold less 2 returned.
  expect(salesNum).toBe(3);
  // Goods that came as a delivery of the chain know it by another name.
  update('dres_style', sku.tenantSpuId, { suppSpuId: 0, chainSpuId: origin }, session);
  expect(best().salesNum).toBe(3);
  expect(sellThroughRate).toBeCloseTo(3 / purNum, 4);
});

test('one supplier of the shop stands for one wholesaler, and bears his business', () => {
  const session = boss.record as Session;
  const { suppSn, suppId: former } = shop();
  const name = '新供应商';
  const { id } = insert('sc_org_supp', { name, targetSn: '', traderKind: 1 }, session);
  boss.ask('vx-rofa-serviceAccount-bind', { suppSn, suppId: id });
  expect(shop()).toMatchObject({ suppId: id, suppName: name });
  // Read by id, as the list of suppliers shows only the one that is bound now. Binding the new one
  // must also have cleared the former.
  const [one, other] = [id, former].map((each) => records('sc_org_supp', { id: each }, session)[0]);
  expect([one.targetSn, one.targetUnitId]).toEqual([suppSn, 3]);
  expect([other.targetSn, other.targetUnitId]).toEqual(['', null]);
  // Puts the former supplier back for whatever runs afterwards.
  boss.ask('vx-rofa-serviceAccount-bind', { suppSn, suppId: former });
});

test('pictures of what was bought come by style and by bill, and no others', () => {
  const { dataList, sum } = platform('vx-mp-styleList', { pageRows: 2 });
  const [{ styleId, picCount }] = dataList as Form[];
  expect(dataList).toHaveLength(2);
  expect(sum.picCount).toBeGreaterThan(sum.styleCount);
  // The number promised in the list has to be the number of pictures that the style then shows.
  expect(platform('vx-mp-stylePics', { styleId }).rows[0].pictures).toHaveLength(picCount);
  const [{ id: billId }] = sales();
  expect(platform('vx-mp-stylePics', { billId }).rows.length).toBeGreaterThan(0);
  // A style of the shop's own business, which it didn't buy from this wholesaler under that id.
  const [strange] = records('dres_style', { flag: 1 }, boss.record as Session);
  expect(() => platform('vx-mp-stylePics', { styleId: strange.id })).toThrow('货品不存在');
});
