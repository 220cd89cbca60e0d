/*
 * Checks what a shop sees of its account with the head office, and what a distributor sees of the
 * goods he passes on. The tests share one test shop that is opened once, so bills saved by one are
 * still there for the next. Their order therefore matters: the second test expects the two bills
 * that the first has saved for shop 11.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { CustomerBillType } from '../../../src/customer/customerTypes';
import type { Form, Session } from '../../core/people/session';
import { get, insert, records, update } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { upstreamsOf } from '../upstreams';

/**
 * Serves to read and write records directly, whereas boss goes through the handlers.
 */
const BOSS: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
let boss: ReturnType<typeof logIn>;

beforeAll(() => {
  openTestShop();
  boss = logIn();
});
afterAll(closeTestShop);

/**
 * Builds an unpaid purchase from the head office, so all its money goes into the balance with the
 * sign turned: 3 pieces at 0.1 give 0.3 and a balance of -0.3. The rounding is needed because 3 *
 * 0.1 is slightly more than 0.3 in floating point. A negative num makes a return.
 */
function purchaseOf(num: number, price: number, shopId = 11) {
  const [{ suppId: compId }] = upstreamsOf(BOSS, 'chain');
  const [{ id: tenantSpuId }] = records('dres_style', { flag: 1, servFlag: 0 }, BOSS);
  const [{ colorId, sizeId }] = records('dres_style_detail', { tenantSpuId }, BOSS);
  const money = Math.round(num * price * 100) / 100;
  return {
    isPend: 0,
    main: { hashKey: `note ${shopId} ${num}`, shopId, compId, totalMoney: money },
    details: [{ tenantSpuId, colorId, sizeId, num, price, realPrice: price, money }],
    payways: [],
    fin: { balance: -money },
  };
}

test('the note ends with the balance of the supplier, whatever kind of bill is looked at', () => {
  const [{ suppId }] = upstreamsOf(BOSS, 'chain');
  boss.ask('vx-rofa-savePurchaseBill', purchaseOf(3, 0.1));
  boss.ask('vx-rofa-savePurchaseBill', purchaseOf(-1, 0.2));
  const note = (form: Form = {}) => boss.ask('vx-rofa-chain-settle-list', form);
  const { balance } = boss.ask('vx-rofa-chain-settle-list').sum;
  expect(balance).toBe(-0.1);
  const party = { traderKind: 1, traderCap: 2, traderId: suppId, shopId: 11 };
  expect(boss.ask('vx-acct-get-balanceAndScore', party).realBalance).toBe(balance);
  // Newest first: the purchase leads to -0.3, and the return of 0.2 brings that to -0.1.
  expect(note().rows.map((row: Form) => row.balance)).toEqual([-0.1, -0.3]);
  // The filter leaves only the return in the rows and in totalMoney, while the balance remains
  // that of the whole account.
  const returns = note({ bizType: CustomerBillType.purchaseReturn });
  expect(returns).toMatchObject({ total: 1, sum: { totalMoney: -0.2, balance: -0.1 } });
});

test('who may not know the balance sees no rows that are about nothing else', () => {
  const second = logIn();
  second.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: 12 });
  second.ask('vx-rofa-savePurchaseBill', purchaseOf(2, 5, 12));
  // The purchase just saved in shop 12 appears in the statement of shop 11 as a row with
  // otherShopsMoney.
  const elsewhere = ({ otherShopsMoney }: Form) => otherShopsMoney !== undefined;
  expect(boss.ask('vx-rofa-chain-settle-list', { shopId: 11 }).rows.some(elsewhere)).toBe(true);
  const clerk = logIn('13800000003');
  const role = get('role', Number(String(clerk.record.roleIds).split(',')[0]), BOSS);
  // The clerk gets the right to open the statement, but the balance column is closed to him with
  // mode 0.
  const funcs = [...role.funcs, { id: Features.diary.chainCheckBalanceNote }];
  const cols = [{ colAlias: Generals.providerBalance, mode: 0 }];
  update('role', role.id, { funcs, cols }, BOSS);
  const { rows, total } = clerk.ask('vx-rofa-chain-settle-list', { shopId: 11 });
  // The role is put back before the checks, so a failing one doesn't leave it changed for the
  // tests after it.
  update('role', role.id, { funcs: role.funcs, cols: role.cols }, BOSS);
  expect(rows.map((row: Form) => Boolean(row.billNo))).toEqual([true, true]);
  expect(total).toBe(2);
});

test('a distributor sees what he has handed on to those below him, and no others', () => {
  const send = (inShopId: number, inOutFlag: number, totalMoney: number) =>
    insert(
      'chainTransfer',
      {
        side: 'out',
        outShopId: 11,
        inShopId,
        inOutFlag,
        totalMoney,
        totalNum: 2,
        billNo: `LD${inShopId}${inOutFlag}`,
        bizDate: '2026-01-02',
      },
      BOSS,
    );
  // Shop 21 gets 40 and 30, which make the 70 of the pick-up list; only the 40 with inOutFlag 2
  // counts in the settlement list. The 99 for shop 31 must show up in neither.
  send(21, 2, 40);
  send(21, 1, 30);
  send(31, 2, 99);
  const day = { bizDateGte: '2026-01-02', bizDateLte: '2026-01-02' };
  expect(boss.ask('vx-rofa-chain-distSett-pickupList', day)).toMatchObject({
    total: 2,
    sum: { totalMoney: 70 },
  });
  expect(boss.ask('vx-rofa-chain-distSett-settList', day).sum.totalMoney).toBe(40);

  const { id, teamNum } = boss.ask('vx-rofa-chain-distSett-profile');
  expect(teamNum).toBe(3);
  const team = boss.ask('vx-rofa-chain-distSett-team', { distId: String(id) }).rows;
  expect(team[0]).toMatchObject({ subData: [{ name: '阳光花园童衣馆' }] });
  const other = logIn('13800000012');
  other.ask('vx-mdm-rofa-change-unit', { unitId: 2, shopId: 21 });
  // The same distId, asked for from another business, has to be refused.
  expect(other.post('vx-rofa-chain-distSett-team', { distId: id }).code).toBeLessThan(0);
});

test('a shop without a head office has nothing to settle', () => {
  const second = logIn();
  second.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: 12 });
  // Asking for the mode is no error without a head office and gives null; only the statement
  // itself is refused.
  expect(second.ask('vx-rofa-chain-settle-mode').val).toBe(null);
  expect(second.ask('vx-rofa-chain-distSett-joinedDist').val).toBe(false);
  expect(second.post('vx-rofa-chain-settle-list').code).toBeLessThan(0);
});
