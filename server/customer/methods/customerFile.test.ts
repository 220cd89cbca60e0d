/*
 * Checks a customer's figures, file and membership card against the records of the demo shop. The
 * figures of three handlers are compared with each other and with the bills they stem from, and
 * are then asked for by a user with fewer rights. The later tests save customers and move cards,
 * looking at the result through the same requests a page would use. All tests share one shop, so a
 * changed role is put back at the end of its test, and customers added here have names or numbers
 * of their own.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Generals } from '../../../src/core/rights/Generals';
import type { Form } from '../../core/people/session';
import { sum } from '../../core/records/amounts';
import { closeDb, value } from '../../core/records/db';
import { dateText, records, roundMoney, update } from '../../core/records/record';
import { openDemoShop } from '../../demo/demoShop';
import { logIn } from '../../testShop';

beforeAll(() => openDemoShop());
afterAll(closeDb);

const OWNER = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const OWN_SHOP_ONLY = '13800000011';
const SALES = '1,2,12,13,5,15,9,17';

/**
 * A row without the field counts as 0. The sum is rounded once at the end, so that fractions from
 * adding don't break the exact comparisons.
 */
const sumOf = (list: Form[], field: string) =>
  roundMoney(list.reduce((sum, row) => sum + Number(row[field] ?? 0), 0));

/** Whoever bought in the first shop most often. */
const busiest = () =>
  value<number>(`SELECT compId FROM sold WHERE compId > 0 AND shopId = 11 AND unitId = 1
    GROUP BY compId ORDER BY sum(backNum > 0) DESC, count(*) DESC`) as number;

// Shop -1 asks for all shops together, the others for one each.
test.each([['-1'], ['11'], ['12']])('figures are those of the bills, in shop %s', (shopId) => {
  const { ask } = logIn();
  // The query ranks by sales with returns first and by the number of sales after that, so the
  // figures are tried on somebody who brought things back.
  const compId = busiest();
  // Page size 0 fetches all bills, as the sums below would be short with just a first page.
  const asked = { compId, shopIds: shopId, flag: 1, pageSize: 0, srcTypeIn: SALES };
  const bills: Form[] = ask('vx-rofa-sales-bill-list', asked).rows;
  const stat = ask('vx-mdm-user-cust-stat', undefined, { compId, shopId });
  const portrait = ask('vx-bi-cust-impression-combDataForSaas', undefined, { compId, shopId });
  expect(stat.totalMoney).toBe(sumOf(bills, 'totalMoney'));
  // The bills count pieces net of returns, while the figures keep bought and returned apart; the
  // difference must agree.
  expect(stat.buySum - stat.backNum).toBe(sumOf(bills, 'totalNum'));
  expect(portrait.custStat).toMatchObject({ totalMoney: stat.totalMoney, buySum: stat.buySum });
  // A bill with nothing but returns is no purchase and must not move the last day.
  const bought = bills.filter(({ salesNum }) => salesNum > 0).map(({ proDate }) => proDate);
  expect(stat.lastDate).toBe(bought.sort().at(-1)?.slice(0, 10) ?? '');
  expect(sumOf(portrait.salesTrend, 'buyMoney')).toBe(stat.totalMoney);
  const { colorPreference, sizePreference, classPreference } = portrait.preferences;
  for (const kept of [colorPreference, sizePreference, classPreference]) {
    // A lower bound: a preference may count more than the pieces that were kept, but none of those
    // may be missing.
    expect(sumOf(kept, 'count')).toBeGreaterThanOrEqual(stat.buySum - stat.backNum);
  }
});

test('another size for a piece is the same purchase', () => {
  const { ask } = logIn();
  const compId = ask('vx-mdm-saveCustomer', { userName: '换码', mobile: '13700990012' }).val;
  const [sku] = records('dres_style_detail', {}, OWNER);
  const { tenantSpuId, colorId, sizeId } = sku;
  // Makes one bill with a line of 50 for each number given. A negative number is a piece taken
  // back, so -1 and 1 come to a total of 0.
  const trade = (hashKey: string, ...nums: number[]) =>
    ask('vx-rofa-saveBill', {
      isPend: 0,
      main: { hashKey, compId, shopId: 11, proDate: dateText(), totalMoney: 50 * sum(nums) },
      details: nums.map((num) => {
        return { tenantSpuId, colorId, sizeId, num, price: 50, realPrice: 50, money: 50 * num };
      }),
      payways: [],
      fin: {},
    });
  trade('two', 2);
  trade('another size', -1, 1);
  const figures = ask('vx-bi-cust-impression-combDataForSaas', undefined, { compId });
  // 2 pieces for 100 on one purchase. Were the exchange counted as a second one, the average would
  // fall to 100 / 2 = 50.
  expect(figures.salesIndex).toMatchObject({ avgTransValue: 100, buySumAvg: 2 });
  const asked = { proDateGte: dateText(), proDateLte: dateText(), searchToken: '换码' };
  const ranking = ask('vx-rofa-fetchStatisticsCustomerAnalyseData', asked);
  // The ranking is worked out by another handler and has to treat the exchange in the same way.
  expect(ranking.rows).toMatchObject([{ salesCount: 1, avgTransValue: 100 }]);
});

test('who never bought has figures of nothing, and no last day', () => {
  const { ask } = logIn();
  const compId = ask('vx-mdm-saveCustomer', { userName: '新客', mobile: '13700990011' }).val;
  const { custStat, salesTrend, preferences } = ask(
    'vx-bi-cust-impression-combDataForSaas',
    undefined,
    { compId },
  );
  // A rate of returns over no purchases would divide by 0; it has to be 0 here.
  expect(custStat).toMatchObject({ totalMoney: 0, buySum: 0, backRate: 0, lastDate: '' });
  expect(salesTrend).toEqual([]);
  expect(preferences.colorPreference).toEqual([]);
  expect(ask('vx-mdm-fetchCouponsAndTimesCard', undefined, { compId })).toMatchObject({
    // Each new customer is given one.
    couponsNum: 1,
    lastDate: '',
  });
});

test('who may see one shop gets its figures, whatever he asks for, and no hidden ones', () => {
  const compId = busiest();
  const own = logIn().ask('vx-mdm-user-cust-stat', undefined, { compId, shopId: 11 });
  const deputy = logIn(OWN_SHOP_ONLY);
  const role = records('role', { code: 'deputy' }, OWNER)[0];
  const cols = [{ colAlias: Generals.custProfit, mode: 0 }];
  // Two rights are taken from the role, and the column with the profit is hidden from it. The
  // checks below expect neither the mobile number nor the profit.
  const without = role.funcs.filter(({ id }: Form) => id !== '405-10-70' && id !== '405-10-30');
  update('role', role.id, { funcs: without, cols }, OWNER);
  // Whether the own shop, another or all are asked for, the answer has the figures of shop 11. The
  // fields must be missing altogether, as a value sent along could be read even if no page showed
  // it.
  for (const shopId of [11, 12, -1]) {
    const seen = deputy.ask('vx-mdm-user-cust-stat', undefined, { compId, shopId });
    expect(seen).toMatchObject({ totalMoney: own.totalMoney, buySum: own.buySum });
    expect(seen).not.toHaveProperty('profit');
  }
  const { userCust } = deputy.ask('vx-mdm-user-cust-getFullDtoById', undefined, { id: compId });
  expect(userCust).not.toHaveProperty('mobile');
  // Puts the role back as it was read before the change.
  update('role', role.id, { funcs: role.funcs, cols: role.cols }, OWNER);
});

test('a save changes what it names, and neither card, picture nor other properties', () => {
  const { ask } = logIn();
  const [staff] = records('hr_staff', { flag: 1 }, OWNER);
  const prop = (name: string, propVal: string) => ({ propName: name, propVal });
  const { val: id } = ask('vx-mdm-saveCustomer', {
    userCust: { userName: '周到', mobile: '13700990022', staffId: staff.id, bodyHeight: '168' },
    address: { detailAddr: '文三路' },
    extProps: [prop('prop1', '油性'), prop('prop2', '棉')],
  });
  // Written straight to the record, since a save of the customer is just what must not touch these
  // fields.
  update('sc_user_cust', id, { vipId: 7, cardNo: 'K7', avatar: 'face' }, OWNER);
  // Sends the card and picture as empty, as a form without them might. They have to survive, and
  // so do the name and address, which aren't mentioned. Of the properties, prop1 is replaced and
  // prop2 stays.
  ask('vx-mdm-saveCustomer', {
    userCust: { id, gender: 2, cardNo: '', vipId: 0, avatar: '' },
    extProps: [prop('prop1', '干性')],
  });
  const full = () => ask('vx-mdm-user-cust-getFullDtoById', undefined, { id });
  expect(full()).toMatchObject({
    userCust: {
      userName: '周到',
      gender: 2,
      bodyHeight: '168',
      cardNo: 'K7',
      avatar: 'face',
      vxCaption: { staffId: staff.userName },
    },
    address: { detailAddr: '文三路' },
    extProps: [prop('prop1', '干性'), prop('prop2', '棉')],
  });
  // The customer holds card 7, so a request for card 8 comes from an outdated page and must not
  // take off the present one.
  expect(() => ask('vx-mdm-unbindVip', undefined, { custId: id, vipId: 8 })).toThrow('已解绑');
  ask('vx-mdm-unbindVip', undefined, { custId: id, vipId: 7 });
  expect(full().userCust).toMatchObject({ cardNo: '', vipId: 0 });
  const party = { traderKind: 2, traderId: id };
  expect(ask('vx-acct-get-balanceAndScore', party)).toMatchObject({ cardNo: '', vipId: 0 });
});

test('a card moves on to somebody without one, once, and with its number', () => {
  const { ask } = logIn();
  const [first, second, third] = [1, 2, 3].map(
    (index) =>
      ask('vx-mdm-saveCustomer', {
        userCust: { userName: `换卡${index}`, mobile: `1370099003${index}` },
      }).val,
  );
  const card = { vipId: 9001, omcFlag: 1, memberCode: 'MALL9001' };
  update('sc_user_cust', first, card, OWNER);
  // The third has a card already, which leaves the second as the only one free to take another.
  update('sc_user_cust', third, { vipId: 9002 }, OWNER);
  const free = () =>
    ask('vx-mdm-listCustWithoutVip', { searchToken: '换卡', pageNo: 1, pageSize: 20 }).rows.map(
      ({ id }: Form) => id,
    );
  const cardOf = (id: number) => ask('vx-mdm-user-cust-getFullDtoById', undefined, { id }).userCust;
  expect(free()).toEqual([second]);
  // Names the card and the holder the user believes it has, so the handler can tell when either is
  // outdated.
  const move = (custId: number, vipId = 9001) =>
    ask('vx-mdm-changeBindVip', { vipId, holderId: first, custId });
  expect(() => move(third)).toThrow('该客户已有会员卡');
  expect(() => move(second, 9003)).toThrow('该会员卡已解绑');
  move(second);
  // The first answer got lost.
  move(second);
  // The repeated move raises no error and changes nothing more: the second has the card with its
  // code, and the first has lost both.
  expect(cardOf(second)).toMatchObject(card);
  expect(cardOf(first)).toMatchObject({ vipId: 0, omcFlag: 0, memberCode: '' });
  expect(free()).toEqual([first]);
  // Who still sees it with the first customer doesn't take it from the second.
  update('sc_user_cust', third, { vipId: 0 }, OWNER);
  expect(() => move(third)).toThrow('已换绑给其他客户');
  const warehouse = logIn('13800000009');
  expect(() => warehouse.ask('vx-mdm-changeBindVip', { vipId: 9001, custId: first })).toThrow(
    '权限',
  );
});
