/*
 * Saves the bills of a busy shop a second time with only their remark changed, and expects the
 * same books as before. The shop is filled once by workThrough; then its activities are disabled,
 * a points rule is saved and the points are cleared, so that a second save meets other
 * circumstances than the first one. A save may be refused, and then too the books must stay as
 * they were.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { RoundMode } from '../../src/bill/RoundMode';
import { callAs } from '../call';
import type { Bill, BillKind } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { get } from '../core/records/record';
import { workThrough } from '../demo/busyDay/workThrough';
import { clearScores } from '../points/scoreUpkeep';
import { closeTestShop, openTestShop } from '../testShop';
import { linesOf } from './billLines';

const boss: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const SAVES = {
  sale: 'vx-rofa-saveBill',
  recharge: 'vx-mdm-payForRechargeMoney',
  order: 'vx-rofa-saveSaleOrder',
  purchase: 'vx-rofa-savePurchaseBill',
  purchaseOrder: 'vx-rofa-savePurchaseOrder',
} as const;

beforeAll(() => openTestShop());
afterAll(closeTestShop);

/**
 * Sums the flow by its keys and drops what rounds to 0, so a save may take its entries back and
 * write them again: 50, -50 and 50 still count as 50.
 */
const books = (id: number) => [
  rows(
    `SELECT what, a, b, c, d, round(sum(num), 2) num FROM flow WHERE bill = ?
     GROUP BY what, a, b, c, d HAVING round(sum(num), 2) <> 0`,
    id,
  ),
  rows('SELECT * FROM sold WHERE bill = ?', id),
];

test('a changed remark changes no books, though activities and points have ended and money is spent', () => {
  workThrough(8, 350, RoundMode.None);
  const ask = (method: string, form: object) => callAs(boss, method, form);
  for (const { id } of rows<{ id: number }>("SELECT id FROM rec WHERE kind = 'activity'")) {
    ask('vx-act-disable', { id });
  }
  ask('vx-score-rule-scoreRule-saveRuleFromMeta', { domainKind: 21, money: 3, score: 7 });
  clearScores(boss);

  const refusals: string[] = [];
  for (const [kind, method] of Object.entries(SAVES) as [BillKind, string][]) {
    const bills = rows<{ id: number }>(
      'SELECT id FROM rec WHERE kind = ? AND flag = 1 AND unitId = 1',
      kind,
    );
    for (const { id } of bills) {
      const { form, ...head } = get(kind, id, boss) as Bill;
      const before = books(id);
      const main = { ...head, rem: '改备注', hashKey: `again ${id}` };
      const changed = { ...form, isPend: 0, main, details: linesOf(id) };
      // Each bill is saved from its own shop, as boss stands in shop 11 and the query takes bills
      // of the whole unit.
      const { code, msg } = callAs({ ...boss, shopId: head.shopId }, method, changed);
      if (code !== 0) refusals.push(`${kind} ${id}: ${msg}`);
      // Kind and id stand on both sides only to name the bill when the books differ.
      expect([kind, id, ...books(id)]).toEqual([kind, id, ...before]);
    }
  }
  // Refusals are gathered, so one run shows all that don't end with "can't be changed".
  expect(refusals.filter((text) => !text.endsWith('不能修改'))).toEqual([]);
});
