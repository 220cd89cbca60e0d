import { afterAll, beforeAll, expect, test } from 'vitest';
import { plus } from '../../src/core/numbers/DecimalMath';
import type { Form } from '../core/people/session';
import { dateText, roundMoney } from '../core/records/record';
import { FIRST, SECOND, type Worker, workIn } from '../demo/busyDay/busyShop';
import { workThrough } from '../demo/busyDay/workThrough';
import { closeTestShop, openTestShop } from '../testShop';

const ALL = -1;
/** The kinds of sales that the list of sales shows: collections are none. */
const SALES = '1,2,12,13,5,15,9,17';

let day: ReturnType<typeof workThrough>;

beforeAll(() => {
  openTestShop();
  day = workThrough(5, 150, undefined as never);
});
afterAll(closeTestShop);

type Place = [method: string, form: Form, figure: (answer: Form) => number | undefined];

const sumOf = (rows: Form[] = [], field: string) => plus(0, ...rows.map((row) => row[field] ?? 0));

/** Ten numbers, with the pages that show each. */
function placesOf(shopId: number): Record<string, Place[]> {
  const today = dateText();
  const days = { proDateGte: today, proDateLte: today, pageSize: 0 };
  const report = { ...days, shopIds: shopId };
  const period = { startDate: today, endDate: today };
  const list = { ...days, shopId, flag: 1 };
  const [custId] = day.customers;
  const [suppId] = day.suppliers;
  const home = 'vx-rofa-index-diary';
  const ofHome = { ...period, shopId: Math.max(0, shopId) };
  const diary = 'vx-rofa-area-diary-for-diary';
  const ofDiary = { ...period, shopIds: shopId };
  const dayEnd = 'vx-rofa-fetchDayEndSum';
  const staff = 'vx-rofa-fetchStatisticsStaffPerformanceData';
  const sales = 'vx-rofa-sales-bill-list';
  const purchases = 'vx-trade-purBill-findBill';
  const purse = 'vx-acct-get-balanceAndScore';
  return {
    'sales money': [
      [home, ofHome, ({ salesDiary }) => salesDiary.salesMoney],
      [diary, ofDiary, ({ salesDiary }) => salesDiary?.salesMoney],
      [dayEnd, report, ({ sales: own }) => own?.salesMoney],
      [staff, report, ({ sum }) => sum.totalMoney],
      [sales, { ...list, srcTypeIn: SALES }, ({ sum }) => sum.totalMoney],
      ['vx-rofa-diary-findProfitSum', report, ({ money }) => money],
      ['vx-rofa-diary-findOperatingProfit', report, ({ netSales }) => netSales],
    ],
    'pieces sold': [
      [home, ofHome, ({ salesDiary }) => salesDiary.salesNum],
      [diary, ofDiary, ({ salesDiary }) => salesDiary?.salesNum],
      [staff, report, ({ sum }) => sum.totalNum],
      [sales, { ...list, srcTypeIn: SALES }, ({ sum }) => sum.totalNum],
    ],
    'number of sales': [
      [home, ofHome, ({ salesDiary }) => salesDiary.salesBillNum],
      [diary, ofDiary, ({ salesDiary }) => salesDiary?.billNum],
      [sales, { ...list, srcTypeIn: SALES }, ({ total }) => total],
    ],
    profit: [
      [diary, ofDiary, ({ profitDiary }) => profitDiary?.profit],
      [dayEnd, report, ({ profit }) => profit?.profit],
      ['vx-rofa-diary-findProfitSum', report, ({ profit }) => profit],
      ['vx-rofa-fetchProfitByBill', report, ({ rows }) => sumOf(rows, 'profit')],
    ],
    'stock of the shop': [
      [home, ofHome, ({ invDiary }) => invDiary.stockNum],
      [diary, ofDiary, ({ goodsDiary }) => goodsDiary?.stockNum],
      [dayEnd, report, ({ goods }) => goods?.stockNum],
    ],
    'pieces bought': [
      [diary, ofDiary, ({ goodsDiary }) => goodsDiary?.purNum],
      [dayEnd, report, ({ goods }) => goods?.purNum],
      [purchases, list, ({ sum }) => sum.totalNum],
    ],
    'new customers': [
      [home, ofHome, ({ userCustSumDiary }) => userCustSumDiary.addNum],
      [diary, ofDiary, ({ custDiary }) => custDiary?.addNum],
      [dayEnd, report, ({ cust }) => cust?.addNum],
    ],
    'money recharged': [
      [diary, ofDiary, ({ custDiary }) => custDiary?.rechargeMoney],
      [dayEnd, report, ({ cust }) => cust?.rechargeMoney],
      ['vx-rofa-fetchRechargeRankingData', report, ({ sum }) => sum.rechargeMoney],
      ['vx-rofa-finInVipRechargeBill-listWithPayWays', list, ({ sum }) => sum.payMoney],
    ],
    'what a customer owes': [
      [purse, { traderKind: 2, traderId: custId }, ({ balance }) => balance],
      ['vx-mdm-user-cust-list', { id: custId }, ({ rows }) => rows[0]?.balance],
      ['vx-mdm-searchCustomerBalanceNoteList', { compId: custId }, ({ endMoney }) => endMoney],
    ],
    'what a supplier is owed': [
      [purse, { traderKind: 1, traderId: suppId }, ({ balance }) => balance],
      ['vx-mdm-fetchSupplierList', { id: suppId, fillData: 1 }, ({ rows }) => rows[0]?.balance],
      ['vx-mdm-searchSupplierBalanceNoteList', { compId: suppId }, ({ endMoney }) => endMoney],
    ],
  };
}

/** Without the right to read about the staff they have one's own figures alone. */
const OF_STAFF = [
  'vx-rofa-fetchStatisticsStaffPerformanceData',
  'vx-rofa-fetchRechargeRankingData',
];

/** What each page that the person may open says; nothing where it keeps the figure to itself. */
function told(at: Worker, places: Place[], seesStaff: boolean) {
  const found = places.flatMap(([method, form, figure]) => {
    const { code, data } = at.post(method, undefined, form);
    const isTold = code === 0 && (seesStaff || !OF_STAFF.includes(method));
    const num = isTold ? figure(data) : undefined;
    return num === undefined ? [] : [[method, roundMoney(num)] as const];
  });
  return Object.fromEntries(found);
}

test.each([
  ['the owner', undefined, FIRST, true],
  ['the manager', '13800000002', SECOND, true],
  ['a clerk', '13800000003', FIRST, false],
])(
  '%s reads the same number on every page, of one shop and of all',
  (_who, account, shopId, seesStaff) => {
    const at = workIn(shopId, account);
    for (const shop of [shopId, ALL]) {
      for (const [name, places] of Object.entries(placesOf(shop))) {
        const numbers = told(at, places, seesStaff);
        const [first] = Object.values(numbers);
        const same = Object.fromEntries(Object.keys(numbers).map((method) => [method, first]));
        expect.soft([shop, name, numbers]).toEqual([shop, name, same]);
        if (!account) expect(Object.keys(numbers)).toHaveLength(places.length);
      }
    }
  },
);
