import { linesOf } from '../../server/bill/billLines';
import { rows } from '../../server/core/db';
import { records, roundMoney } from '../../server/core/record';
import type { Party, Sku } from './dayInShop';
import type { ShownBill } from './shownBill';

export const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

/** A sale as it was confirmed: with the money that came in, by account. */
export interface PaidBill extends ShownBill {
  paid: Record<string, number>;
}

const namesOf = (kind: 'sc_dict' | 'hr_staff' | 'sc_user_cust' | 'account') =>
  new Map(
    records(kind, {}, BOSS).map((record) => [
      Number(record.id),
      String(record.codeName ?? record.userName ?? record.name),
    ]),
  );

/** The sales that stand in the books, as they would look on the screen. */
export function bookedSales(): Map<number, PaidBill> {
  const [words, staff, customers, accounts] = (
    ['sc_dict', 'hr_staff', 'sc_user_cust', 'account'] as const
  ).map(namesOf);
  return new Map(
    records('sale', { flag: 1 }, BOSS).map((sale) => {
      const lines = linesOf(sale.id).map(({ spuCode, colorId, sizeId, num, realPrice }) => [
        [spuCode, words.get(colorId), words.get(sizeId)].join(' '),
        `${num} × ${realPrice}`,
      ]);
      const paid: [string, number][] = sale.form.payways.map(
        (way: { accountId: number; money: number }) => [accounts.get(way.accountId), way.money],
      );
      return [
        sale.id,
        {
          lines: Object.fromEntries(lines),
          due: sale.totalMoney,
          party: customers.get(sale.compId) ?? '',
          staff: staff.get(sale.ownerId) ?? '',
          remark: sale.rem ?? '',
          paid: Object.fromEntries(paid),
        },
      ];
    }),
  );
}

/** Everything that the shop counts: pieces, money on accounts, what customers have and owe. */
export const counted = () =>
  new Map(
    rows<{ name: string; num: number }>(
      "SELECT what || ' ' || a || ' ' || b || ' ' || c || ' ' || d name, num FROM total",
    ).map(({ name, num }) => [name, num]),
  );

/** What of it has changed since. */
export const changesSince = (before: Map<string, number>) =>
  Object.fromEntries(
    [...counted()]
      .map(([name, num]) => [name, roundMoney(num - (before.get(name) ?? 0))] as const)
      .filter(([, num]) => num),
  );

/** What must have changed by sales that stood so on the screen. */
export function changesOf(sales: PaidBill[], skus: Sku[], customers: Party[]) {
  const accounts = records('account', { shopId: BOSS.shopId, flag: 1 }, BOSS);
  const found: Record<string, number> = {};
  const add = (name: string, num: number) => {
    found[name] = roundMoney((found[name] ?? 0) + num);
  };
  for (const { lines, paid, party, due } of sales) {
    for (const [name, figures] of Object.entries(lines)) {
      const sku = skus.find((one) => one.name === name);
      add(`stock ${BOSS.shopId} ${sku?.id.join(' ')}`, -Number(figures.split(' ')[0]));
    }
    for (const [name, money] of Object.entries(paid)) {
      add(`account ${accounts.find((account) => account.name === name)?.id} 0 0 0`, money);
    }
    // A point for each yuan.
    const customer = customers.find(({ name }) => name === party);
    if (customer) add(`score ${customer.id} 0 0 0`, due);
  }
  return found;
}
