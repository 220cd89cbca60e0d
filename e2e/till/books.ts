import { linesOf } from '../../server/bill/billLines';
import { rows } from '../../server/core/records/db';
import { type Rec, records, roundMoney } from '../../server/core/records/record';
import type { Party, Sku } from './dayInShop';
import { isReturned, lineName, type ShownBill } from './shownBill';

export const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

/** A bill as it was confirmed: with its shop, and the money that changed hands, by account. */
export interface BookedBill extends ShownBill {
  shopId: number;
  paid: Record<string, number>;
}

interface Kind {
  /** What a piece does to the stock, and a yuan to the account. */
  stock: -1 | 0 | 1;
  money?: -1 | 1;
  /** A customer gets a point for each yuan. */
  hasPoints?: boolean;
}

const KINDS = {
  sale: { stock: -1, money: 1, hasPoints: true },
  purchase: { stock: 1, money: -1 },
  /** The other shop has the goods when it takes them in. */
  transfer: { stock: -1 },
  /** Its plan corrects the stock later. */
  checkBill: { stock: 0 },
} satisfies Record<string, Kind>;

export type BillKind = keyof typeof KINDS;

const namesOf = (
  kind: 'sc_dict' | 'hr_staff' | 'sc_user_cust' | 'sc_org_supp' | 'account' | 'shop',
) =>
  records(kind, {}, BOSS).map((record) => [
    Number(record.id),
    String(record.codeName ?? record.userName ?? record.name),
  ]) as [number, string][];

type Line = Pick<
  ReturnType<typeof linesOf>[0],
  'tenantSpuId' | 'colorId' | 'sizeId' | 'num' | 'realPrice'
>;

function linesIn(kind: BillKind, { id, billDetails }: Rec): Line[] {
  if (kind === 'checkBill') {
    return rows<Line>('SELECT *, 0 realPrice FROM checkLine WHERE bill = ? ORDER BY place', id);
  }
  if (kind !== 'transfer') return linesOf(id);
  return billDetails.map((line: { commitNum: number }) => ({ ...line, num: line.commitNum }));
}

/** The bills that stand in the books under their numbers, as they would look on the screen. */
export function bookedBills(kind: BillKind): Map<string, BookedBill> {
  const [words, staff, accounts] = (['sc_dict', 'hr_staff', 'account'] as const).map(
    (one) => new Map(namesOf(one)),
  );
  const parties = new Map([
    ...namesOf('sc_user_cust'),
    ...namesOf('sc_org_supp'),
    ...namesOf('shop'),
  ]);
  const codes = new Map(records('dres_style', {}, BOSS).map(({ id, code }) => [id, code]));
  const shown = (bill: Rec): BookedBill => ({
    shopId: bill.shopId,
    lines: Object.fromEntries(
      linesIn(kind, bill).map(({ tenantSpuId, colorId, sizeId, realPrice, num }) => {
        const sku = [codes.get(tenantSpuId), words.get(colorId), words.get(sizeId)].join(' ');
        return [lineName(sku, num), `${num} × ${realPrice}`];
      }),
    ),
    due: bill.totalMoney ?? 0,
    party: parties.get(bill.compId ?? bill.otherShopId) ?? '',
    staff: staff.get(bill.ownerId ?? bill.deliver) ?? '',
    remark: bill.rem ?? '',
    paid: Object.fromEntries(
      (bill.form?.payways ?? []).map((way: Rec) => [accounts.get(way.accountId), way.money]),
    ),
  });
  return new Map(
    [11, 12].flatMap((shopId) =>
      records(kind, { flag: 1, shopId }, BOSS).map((bill) => [bill.billNo, shown(bill)] as const),
    ),
  );
}

/** Everything that the shops count: pieces, money on accounts, what customers have and owe. */
export const counted = () =>
  new Map(
    rows<{ name: string; num: number }>(
      `SELECT what || ' ' || a || ' ' || b || ' ' || c || ' ' || d name, num FROM total
        WHERE what NOT IN ('repaid', 'returned')`,
    ).map(({ name, num }) => [name, num]),
  );

/** What of it has changed since. */
export const changesSince = (before: Map<string, number>) =>
  Object.fromEntries(
    [...counted()]
      .map(([name, num]) => [name, roundMoney(num - (before.get(name) ?? 0))] as const)
      .filter(([, num]) => num),
  );

/** What must have changed by bills that stood so on the screen. */
export function changesOf(kind: BillKind, bills: BookedBill[], skus: Sku[], parties: Party[]) {
  const { stock, money, hasPoints }: Kind = KINDS[kind];
  const found: Record<string, number> = {};
  const add = (name: string, num: number) => {
    found[name] = roundMoney((found[name] ?? 0) + num);
  };
  for (const { shopId, lines, paid, party, due } of bills) {
    const accounts = records('account', { shopId, flag: 1 }, BOSS);
    for (const [name, figures] of Object.entries(lines)) {
      const sku = skus.find((one) => lineName(one.name, Number(figures.split(' ')[0])) === name);
      add(`stock ${shopId} ${sku?.id.join(' ')}`, stock * Number(figures.split(' ')[0]));
    }
    let rest = due;
    for (const [name, amount] of Object.entries(paid)) {
      add(`account ${accounts.find((one) => one.name === name)?.id} 0 0 0`, Number(money) * amount);
      rest -= amount;
    }
    const { id } = parties.find(({ name }) => name === party) ?? {};
    if (id && money) add(`balance ${id} 0 0 0`, -rest);
    if (id && hasPoints) add(`score ${id} 0 0 0`, due);
  }
  return Object.fromEntries(Object.entries(found).filter(([, num]) => num));
}

/** Which points go with goods that come back depends on who had bought them. */
export function withoutOpenPoints(
  changes: Record<string, number>,
  bills: BookedBill[],
  parties: Party[],
) {
  const returned = bills.filter(({ lines }) => Object.keys(lines).some((name) => isReturned(name)));
  const names = returned.map(({ party }) => party);
  const open = parties.filter(({ name }) => names.includes(name)).map(({ id }) => `score ${id} `);
  const known = Object.entries(changes).filter(
    ([name]) => !open.some((one) => name.startsWith(one)),
  );
  return Object.fromEntries(known);
}
