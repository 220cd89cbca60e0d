/*
 * Checks what the limits of a position do to somebody who logs in: whose sales he sees, how far
 * back he looks, which day he may put on a bill and what is copied to his device. The owner and a
 * seller ask the same methods, and their answers are compared. All tests share one shop and one
 * position, whose functions are put back before each test. Bills and parameters stay, so the order
 * of the tests matters.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { ParameterOwner } from '../../../src/core/parameters/parameters';
import { RoleParamKeys } from '../../../src/core/parameters/RoleParamKeys';
import { Features } from '../../../src/core/rights/Features';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { saveParam } from '../params';
import { dateText, get, insert, update } from '../records/record';
import type { Form, Session } from './session';

let boss: ReturnType<typeof logIn>;
let seller: ReturnType<typeof logIn>;
let session: Session;
let role: Form;
let sku: Form;
let cash: number;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  // Made by hand for reading and writing records directly, past the methods that the tests are
  // about.
  session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  role = boss.ask('vx-om-getPositionList').rows.find(({ code }: Form) => code === 'seller');
  // The list only serves to find the id. The record itself is kept, because its funcs are the
  // starting point to which each test returns.
  role = get('role', role.id, session);
  // This position shows only what somebody sold himself.
  update('hr_staff', 103, { roleIds: String(role.id), roleCodes: 'seller' }, session);
  seller = logIn('13800000003');
  [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const accounts: Form[] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  cash = accounts.find(({ name }) => name === '现金')?.id;
});
afterAll(closeTestShop);

const { diary, homePage, sale } = Features;
/**
 * Builds on the functions read at the start, not on the present ones, so a second call replaces
 * the first. After granting A and then B, the position has its first functions and B, but no
 * longer A. Called with nothing, it puts back the beginning; parameters are not touched.
 */
const grant = (...rights: string[]) =>
  update('role', role.id, { funcs: [...role.funcs, ...rights.map((id) => ({ id }))] }, session);
beforeEach(() => {
  grant();
});

/**
 * One piece at its standard price, paid in full from the cash account, so that nothing stays
 * owing. Each call has a hashKey of its own, which makes two equal sales two bills.
 */
function saleOf(by: typeof boss, proDate = dateText()) {
  const { tenantSpuId, colorId, sizeId } = sku;
  const price = get('dres_style', tenantSpuId, session).stdprice1;
  const line = { tenantSpuId, colorId, sizeId, num: 1, price, realPrice: price, money: price };
  const { userId: ownerId } = by.record;
  const main = { hashKey: randomUUID(), shopId: 11, ownerId, proDate, totalMoney: price };
  const way = { typeId: 1, accountId: cash, money: price, payFlag: 1, tallyType: 1 };
  return { isPend: 0, main, details: [line], payways: [way], fin: { balance: 0 } };
}

/** Who has a goal stands in the ranking of sellers before he has sold anything. */
const haveSold = (rows: { billNum: number }[]) => rows.filter(({ billNum }) => billNum).length;

const sell = (by: typeof boss, proDate?: string): number =>
  by.ask('vx-rofa-saveBill', saleOf(by, proDate)).val;

test('who sees only his own sales sees no others in figures, rankings and single bills', () => {
  // One sale each, and the figures below count all of today's. Another sale of today made before
  // this test would upset them, so it has to stay ahead of the tests that sell.
  const [others, own] = [sell(boss), sell(seller)];
  grant(diary.staffPerformance, diary.sale, diary.profit, homePage.saleSum);
  const day = { proDateGte: dateText(), proDateLte: dateText() };
  const seen = ({ ask }: typeof boss) => [
    ask('vx-rofa-index-diary', { startDate: dateText() }).salesDiary.salesBillNum,
    haveSold(ask('vx-rofa-fetchStatisticsStaffPerformanceData', day).rows),
    ask('vx-rofa-fetchProfitByBill', day).rows.length,
    ask('vx-rofa-area-diary-for-diary', { startDate: dateText(), endDate: dateText() }).salesDiary
      .billNum,
  ];
  // The four numbers are bills in the diary, sellers with sales, bills in the profit list and
  // bills in the summary of shops. With one sale by each of the two, the owner finds 2 everywhere
  // and the seller 1.
  expect(seen(boss)).toEqual([2, 2, 2, 2]);
  expect(seen(seller)).toEqual([1, 1, 1, 1]);
  const open = (id: number) => seller.post('vx-rofa-getBillFull', { id }).msg;
  expect([open(own), open(others)]).toEqual(['', expect.stringContaining('权限')]);
  // What comes back may have been sold by anybody.
  grant(sale.refund);
  expect(open(others)).toBe('');
});

test.each([
  ['sees only his own sales', [diary.staffPerformance], '1'],
  ['may not read about the staff', [], '0'],
])(
  'who %s reads his own figures, and nobody else’s by a shared sale',
  (_who, rights, isOwnOnly) => {
    // A sale with two sellers belongs to both, and so could bring the colleague's row or his share
    // into what the seller reads.
    const shared = saleOf(boss);
    const main = { ...shared.main, ownerIds: `${boss.record.userId},${seller.record.userId}` };
    boss.ask('vx-rofa-saveBill', { ...shared, main });
    grant(...rights);
    // The two cases reach the same result by different ways: in one the parameter limits him
    // though he has the right, in the other it is off and the missing right does.
    saveParam('role', role.id, RoleParamKeys.ONLY_SHOW_OWN_SALES, isOwnOnly, session);
    const day = { proDateGte: dateText(), proDateLte: dateText() };
    const read = (who: typeof boss) => who.ask('vx-rofa-fetchStatisticsStaffPerformanceData', day);
    const own = read(boss).rows.find(({ id }: Form) => id === seller.record.userId);
    const { rows, sum } = read(seller);
    expect(rows.map(({ id }: Form) => id)).toEqual([seller.record.userId]);
    // His row and the sum must both equal what the owner reads for him. A sum over the whole bill
    // would give away the colleague's share.
    expect([rows[0].performance, sum.performance]).toEqual([own.performance, own.performance]);
    const colleague = { staffId: boss.record.userId, proDate: dateText() };
    expect(seller.post('vx-rofa-sellerAchieve-get', colleague).msg).toContain('权限');
    // Put back by hand, since the step before each test restores only the functions.
    saveParam('role', role.id, RoleParamKeys.ONLY_SHOW_OWN_SALES, '1', session);
  },
);

test('who may look back some days gets no figure and no bill of earlier ones', () => {
  // Twenty days back is well beyond the 7 set below, so the change of day during a run makes no
  // difference.
  const proDate = dateText(new Date(Date.now() - 20 * 86_400_000));
  const early = sell(seller, proDate);
  grant(diary.staffPerformance, homePage.saleSum);
  const seen = () => [
    seller.ask('vx-rofa-index-diary', { startDate: proDate, endDate: proDate }).salesDiary
      .salesBillNum,
    haveSold(
      seller.ask('vx-rofa-fetchStatisticsStaffPerformanceData', {
        proDateGte: proDate,
        proDateLte: proDate,
      }).rows,
    ),
    seller.post('vx-rofa-getBillFull', { id: early }).code,
  ];
  // Shows first that the bill can be found at all. Otherwise the zeros after the limit is set
  // would prove nothing.
  expect(seen()).toEqual([1, 1, 0]);
  // This limit stays for the tests below. The day they use lies three days back and so within it.
  const data = [{ ownerId: role.id, code: 'search_prodate_his', val: '7' }];
  boss.ask('vx-config-saveSystemParam', { ownerKind: ParameterOwner.role, data });
  expect(seen()).toEqual([0, 0, -1]);
});

test.each([Features.customer.charge, Features.customer.chargeAdd])(
  'the right %s lets somebody top up a customer',
  (right) => {
    const compId = insert('sc_user_cust', { userName: '充值客户' }, session).id;
    // A function, so that the second try has a hashKey of its own and isn't taken for a repetition
    // of the refused one.
    const recharge = () => ({
      isPend: 0,
      main: { hashKey: randomUUID(), shopId: 11, compId, rechargeMoney: 50 },
      payways: [{ typeId: 1, accountId: cash, money: 50, payFlag: 1, tallyType: 1 }],
      fin: {},
    });
    const { charge, chargeAdd } = Features.customer;
    // Both rights are taken away first, because the position may have either from the start. Only
    // then does the second try show that one of them is enough.
    const others = role.funcs.filter(({ id }: Form) => ![charge, chargeAdd].includes(id));
    update('role', role.id, { funcs: others }, session);
    expect(seller.post('vx-mdm-payForRechargeMoney', recharge()).msg).toContain('权限');
    update('role', role.id, { funcs: [...others, { id: right }] }, session);
    expect(seller.post('vx-mdm-payForRechargeMoney', recharge()).code).toBe(0);
  },
);

test('who may not choose the day dates new bills today, and leaves saved ones on theirs', () => {
  const { sale: sales, customer } = Features;
  grant(sales.add, sales.update, customer.chargeAdd, customer.receiveMoney);
  const cust = insert('sc_user_cust', { userName: '周一' }, session).id;
  const early = dateText(new Date(Date.now() - 3 * 86_400_000));
  const way = { typeId: 1, accountId: cash, money: 50, payFlag: 1, tallyType: 1 };
  const main = (fields: Form) => ({ hashKey: randomUUID(), shopId: 11, compId: cust, ...fields });
  const paid = (fields: Form) => ({
    isPend: 0,
    details: [],
    payways: [way],
    fin: {},
    main: main({ totalMoney: 0, totalNum: 0, rechargeMoney: 50, ...fields }),
  });
  // A sale brings the customer gift money, which has the day of the sale.
  const execVal = { execType: 31, execOther: [{ num: 0, value: 10 }] };
  boss.ask('vx-act-billedCashPlan-save', { execVal, roundMode: -1 });
  boss.ask('vx-act-billedCashPlan-enable', { id: boss.ask('vx-act-billedCashPlan-get').id });
  // The customer has to stand in the head of the bill, since gift money needs somebody to receive
  // it.
  const soldOn = (proDate: string) => {
    const { main: head, ...sale } = saleOf(seller, proDate);
    return { ...sale, giveBilledCash: 1, main: { ...head, compId: cust } };
  };
  const ways: Record<string, (proDate: string) => Form> = {
    sale: (proDate) => seller.post('vx-rofa-saveBill', soldOn(proDate)),
    topUp: (proDate) => seller.post('vx-mdm-payForRechargeMoney', paid({ proDate })),
    collection: (proDate) => seller.post('vx-rofa-saveBill', paid({ proDate, srcType: 8 })),
  };
  // Only a refusal that speaks of the day counts. The names come in the order of the entries
  // above, which is the order the expected lists follow.
  const refused = (proDate: string) =>
    Object.keys(ways).filter((name) => ways[name](proDate).msg.includes('业务日期'));
  const fix = (code: string, val: string) => {
    const data = [{ ownerId: role.id, code, val }];
    boss.ask('vx-config-saveSystemParam', { ownerKind: ParameterOwner.role, data });
  };
  expect(refused(early)).toEqual([]);
  // Saved while any day is still allowed, so that there is an older bill to change once the limits
  // are set.
  const saved = saleOf(seller, early);
  const { val: id, ver } = seller.ask('vx-rofa-saveBill', saved);

  // One parameter rules top-ups and collections, the other sales. With only this one off, the
  // early sale still goes through although it brings gift money: that follows the day of the sale
  // and isn't refused as a top-up.
  fix('permit_modifying_bill_pro_date', '0');
  expect(refused(early)).toEqual(['topUp', 'collection']);
  fix('permit_modifying_bill_pro_date', '1');
  fix('modify_sale_bill_prodate_enable', '0');
  expect(refused(early)).toEqual(['sale']);
  fix('permit_modifying_bill_pro_date', '0');
  expect(refused(early)).toEqual(['sale', 'topUp', 'collection']);
  expect(refused(dateText())).toEqual([]);
  // The same early day, but with the id and version of the saved bill. The limit is for choosing a
  // day, so a changed remark must not fail on the one it already has.
  const changed = { ...saved, main: { ...saved.main, hashKey: randomUUID(), id, ver, rem: '改' } };
  expect(seller.post('vx-rofa-saveBill', changed).msg).toBe('');
  for (const code of ['modify_sale_bill_prodate_enable', 'permit_modifying_bill_pro_date']) {
    fix(code, '1');
  }
});

test('who may do nothing still has a page of his own sales', () => {
  sell(seller);
  update('role', role.id, { funcs: [] }, session);
  const sales = (ownerId: number) => seller.post('vx-mdm-getSalesBillList', { ownerId }).msg;
  // Without any function his own list still opens, and the owner's is refused.
  expect([sales(103), sales(101)]).toEqual(['', expect.stringContaining('权限')]);
});

test('a device gets another copy with other rights', () => {
  const copy = (table: string, lastSyncTime?: string) =>
    seller.ask('vx-syncdata', { table, lastSyncTime });
  insert('sc_user_cust', { userName: '林一', mobile: '13912345678' }, session);
  const numbers = () => (copy('sc_user_cust').rows as Form[]).map(({ mobile }) => mobile);
  const { checkPhone } = Features.customer;
  expect(numbers()).toContain('13912345678');
  const { lastSyncTime } = copy('sc_user_cust');
  // With unchanged rights a device gets only what is new since its last copy, here nothing. This
  // is the measure for the next call, which sends the same time again.
  expect(copy('sc_user_cust', lastSyncTime)).toMatchObject({ rows: [], isFromStart: false });

  update(
    'role',
    role.id,
    { funcs: role.funcs.filter(({ id }: Form) => id !== checkPhone) },
    session,
  );
  // No customer has changed, only the rights, and yet everything must be sent again. Otherwise the
  // device would keep the full numbers it got before.
  expect(copy('sc_user_cust', lastSyncTime).isFromStart).toBe(true);
  expect(numbers()).toContain('***5678');
  // Covers all customers, not just the one added here: a number is either empty or three stars and
  // at most four characters.
  expect(numbers().filter((mobile) => mobile && !/^\*\*\*.{1,4}$/.test(mobile))).toEqual([]);

  expect(copy('sc_org_supp').rows).toEqual([]);
  const receiver = logIn('13800000009');
  // Somebody else does get suppliers, so the seller's empty list comes from his rights and not
  // from an empty table.
  expect(receiver.ask('vx-syncdata', { table: 'sc_org_supp' }).rows).not.toEqual([]);
});
