/*
 * Checks which takings count for a seller in the staff rankings. Everything runs through one
 * logged-in session against one test shop that is opened once, so bills pile up from test to test,
 * and the seller's figures are compared with what they were just before. The helper save writes a
 * bill and its payment, and WAYS_BACK holds two routes by which goods return. The first test
 * crosses both routes with how the goods were paid and how the refund is paid out; the second
 * sells a membership and looks for it in both rankings.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import type { Form } from '../core/people/session';
import { dateText } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const SHOP = 11;
const SELLER = 103;

/**
 * Filled in beforeAll, so these may be read only once the tests run; the helpers below are
 * functions for that reason.
 */
let boss: ReturnType<typeof logIn>;
let shirt: Form;
let cash: Form;
const stored = { typeId: 16, payFlag: 1, tallyType: 1 };

beforeAll(() => {
  openTestShop();
  boss = logIn();
  const [{ id }] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: SHOP, name: '现金' }).rows;
  cash = { typeId: 1, accountId: id, payFlag: 1, tallyType: 1 };
  const [{ tenantSpuId, colorId, sizeId }] = boss.ask('vx-syncdata', {
    table: 'dres_style_detail',
  }).rows;
  shirt = { tenantSpuId, colorId, sizeId, price: 100, realPrice: 100 };
});
afterAll(closeTestShop);

const days = { proDateGte: dateText(), proDateLte: dateText(), shopIds: `${SHOP}`, pageSize: 0 };
/**
 * A seller without a row in the ranking counts as 0, so a difference can be taken even before his
 * first sale.
 */
const rankingOf = (method: string, field: string): number =>
  boss.ask(`vx-rofa-${method}`, undefined, days).rows.find(({ id }: Form) => id === SELLER)?.[
    field
  ] ?? 0;
const performance = () => rankingOf('fetchStatisticsStaffPerformanceData', 'performance');

function save(compId: number, details: Form[], payways: Form[], main: Form = {}) {
  // Every piece costs 100, as in shirt: num 2 gives 200 and num -1 gives -100. The payways are not
  // worked out here, so the caller has to pass money that matches.
  const totalMoney = details.reduce((all, { num }) => all + num * 100, 0);
  const lines = details.map((line) => ({ ...shirt, ...line, money: line.num * 100 }));
  const head = { hashKey: randomUUID(), shopId: SHOP, proDate: dateText(), ownerId: SELLER };
  return boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { ...head, compId, totalMoney, ...main },
    details: lines,
    payways,
    fin: {},
  });
}

/** Two pieces come back, one after the other. */
const WAYS_BACK: Record<string, (saleId: number, compId: number, way: Form) => void> = {
  'the sale’s page'(relBillId, compId, way) {
    // The return needs the id of the sold line. Both pieces name the same line, which was sold
    // with num 2, so each of the two bills takes back one of them.
    const { details } = boss.ask('vx-rofa-getBillFull', { id: relBillId });
    const origin = { srcType: BillRecordType.SaleReturnBill, relBillId };
    const back = [{ num: -1, relBillDetId: details[0].id }];
    for (const _piece of [1, 2]) save(compId, back, [{ ...way, money: -100 }], origin);
  },
  'a bill of their own'(_saleId, compId, way) {
    for (const _piece of [1, 2]) save(compId, [{ num: -1 }], [{ ...way, money: -100 }]);
  },
};

test.each(
  Object.keys(WAYS_BACK).flatMap((way) =>
    (['cash', 'stored money'] as const).flatMap((paid) =>
      (['cash', 'the balance'] as const).map((out) => [paid, way, out] as const),
    ),
  ),
)(
  'goods that %s paid and that come back by %s count for nobody, paid out to %s',
  (paid, way, out) => {
    // A new customer for each case keeps balances apart, and the 500 put in covers the 200 spent
    // when stored money pays.
    const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: `客户${randomUUID()}` });
    const main = { hashKey: randomUUID(), shopId: SHOP, compId, rechargeMoney: 500 };
    boss.ask('vx-mdm-payForRechargeMoney', {
      main: { ...main, proDate: dateText() },
      payways: [{ ...cash, money: 500 }],
    });
    // Read after the recharge, so that the recharge itself cannot show in the difference.
    const before = performance();
    const payway = paid === 'cash' ? cash : stored;
    const { val } = save(compId, [{ num: 2 }], [{ ...payway, money: 200 }]);
    expect(performance() - before).toBe(paid === 'cash' ? 200 : 0);
    WAYS_BACK[way](val, compId, out === 'cash' ? cash : stored);
    // After a cash sale the two returns must take off the 200 again; after one from stored money
    // nothing was added, so nothing may be taken off, even if the refund is in cash.
    expect(performance()).toBe(before);
  },
);

test('a paid membership stands in both rankings, as a visit pass does', () => {
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '会员客' });
  const rank = { name: '银卡', price: 100, effectiveMonths: 1, benefits: { score: 5 } };
  const { val: svipId } = boss.ask('vx-rofa-svip-save', { hashKey: randomUUID(), ...rank });
  const taken = () => rankingOf('fetchRechargeRankingData', 'cardRechargeMoney');
  const before = taken();
  boss.ask('vx-rofa-svipBill-saveBill', {
    main: { compId, svipId, price: 100, shopId: SHOP, hashkey: randomUUID(), ownerId: SELLER },
    payways: [{ ...cash, money: 100 }],
    fin: {},
  });
  expect(taken() - before).toBe(100);
  const { rows } = boss.ask('vx-rofa-fetchCustomerAnalyseDataWithRecharge', undefined, days);
  // The customer was made in this test, so his row is compared with 100 itself, while the seller's
  // figure needs the one from before.
  const buyer = rows.find((row: Form) => row.compId === compId);
  expect(buyer?.cardRechargeMoney).toBe(100);
});
