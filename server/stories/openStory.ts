import { randomUUID } from 'node:crypto';
import { copyFileSync, rmSync } from 'node:fs';
import { afterAll, vi } from 'vitest';
import type { Form } from '../core/people/session';
import { openDb, value } from '../core/records/db';
import { records, update } from '../core/records/record';
import type { Kind } from '../core/records/recordFields';
import { closeTestShop, openTestShop } from '../testShop';
import { as, ask, HERE, type People, setPeople, THERE } from './people';

const DAY_MS = 86_400_000;
/** The same days for everybody, whenever this runs. */
const FIRST_MORNING = new Date(2027, 2, 10, 10);
/** Each in two sizes of one colour. */
export const [COLOR, SMALL, LARGE] = [1, 8, 9];
const PIECES = 10;

export interface ShopPlan {
  /** Its first morning, where the year matters; nobody has done anything before. */
  from?: Date;
  /** What each costs; the shop has bought it for half of that, unless it says otherwise. */
  goods?: Record<string, number | { price: number; cost: number }>;
  /** The second one brought the first one to the shop. */
  customers?: string[];
  suppliers?: string[];
  /** What else there is on the first morning, such as rules for gifts. */
  prepare?: () => void;
}

/** By their names. */
interface Shop {
  file: string;
  people: People;
  goods: Record<string, number>;
  customers: Record<string, number>;
  suppliers: Record<string, number>;
  /** By `drawer`, `card`, `wallet` and `drawer there`. */
  accounts: Record<string, number>;
}

export let shop: Shop;

/** The clock moves on; the morning is the same one. */
export const daysLater = (days: number) => vi.setSystemTime(Date.now() + days * DAY_MS);
export const nextDay = () => daysLater(1);
/** No two deeds have the same second. */
export const minuteLater = () => vi.setSystemTime(Date.now() + 60_000);

/** What the demonstration shop sells, to whom, and what it gives away. */
const SET_ASIDE: Kind[] = [
  'dres_style',
  'sc_user_cust',
  'sc_org_supp',
  'sale',
  'income',
  'expense',
  'activity',
  'multiPoints',
  'offeredCard',
  'svip',
  'autoMultiPoints',
  'cashBackRule',
  'couponPlan',
  'rechargeRule',
];

function openEmptyShop() {
  openTestShop();
  const session = { unitId: 1, shopId: HERE, userId: 101, id: '', isBoss: true, origin: '' };
  for (const kind of SET_ASIDE)
    for (const { id } of records(kind, {}, session)) update(kind, id, { flag: -1 }, session);
}

export function addGoods(name: string, price: number, cost = price / 2, pieces = PIECES) {
  const spuCommonDto = {
    name,
    colorIds: `${COLOR}`,
    sizeIds: `${SMALL},${LARGE}`,
    stdprice1: price,
    purPrice: cost,
  };
  const stock = [SMALL, LARGE].map((sizeId) => ({ colorId: COLOR, sizeId, stockNum: pieces }));
  const form = { spuCommonDto, spuExtraDto: { isPublic: 1 }, stock: pieces ? stock : [] };
  shop.goods[name] = ask('vx-dres-saveGoods', form).val;
}

function accountOf(wanted: string, shopId = HERE): number {
  const { rows } = as('the owner', shopId).ask('vx-fin-acct-list-by-tenantReal', { shopId });
  return rows.find(({ name }: Form) => name === wanted).id;
}

const STANDARD: Required<Omit<ShopPlan, 'from' | 'prepare'>> = {
  goods: { coat: 400, dress: 200, shirt: 100, belt: 50, socks: 10 },
  customers: ['Anna', 'Ben', 'Cleo'],
  suppliers: ['Lee'],
};

export const accountsOfShop = () => ({
  drawer: accountOf('现金'),
  card: accountOf('银行卡'),
  wallet: accountOf('扫码收款'),
  'drawer there': accountOf('现金', THERE),
});

function prepareShop({ prepare, ...plan }: ShopPlan) {
  const { goods, customers, suppliers } = { ...STANDARD, ...plan };
  const people: People = new Map();
  setPeople(people);
  openEmptyShop();
  const file = String(value("SELECT file FROM pragma_database_list WHERE name = 'main'"));
  for (const name of ['Mei', 'Tom', 'the storekeeper'] as const) as(name);
  as('the owner', THERE);
  shop = {
    file,
    people,
    goods: {},
    customers: {},
    suppliers: {},
    accounts: accountsOfShop(),
  };
  for (const [name, price] of Object.entries(goods)) {
    if (typeof price === 'number') addGoods(name, price);
    else addGoods(name, price.price, price.cost);
  }
  const [first, friend, ...others] = customers;
  for (const userName of [friend, ...others].filter(Boolean))
    shop.customers[userName] = ask('vx-mdm-saveCustomer', { userName }).val;
  if (first) {
    const main = { userName: first, referrerId: shop.customers[friend] };
    shop.customers[first] = ask('vx-mdm-saveCustomer', main).val;
  }
  for (const name of suppliers) shop.suppliers[name] = ask('vx-mdm-saveSupplier', { name }).val;
  prepare?.();
  closeTestShop();
  return shop;
}

/**
 * A small shop on its first morning, with goods and people that everybody knows by name.
 * It is prepared once for a test file; each call opens a new copy of it.
 */
export function planShop(plan: ShopPlan = {}) {
  let prepared: Shop | undefined;
  const copies: string[] = [];
  afterAll(() => {
    closeTestShop();
    for (const file of copies) rmSync(file, { force: true });
    vi.useRealTimers();
  });
  return () => {
    closeTestShop();
    const { from = FIRST_MORNING } = plan;
    vi.useFakeTimers({ toFake: ['Date'], now: from });
    prepared ??= prepareShop(plan);
    vi.setSystemTime(from);
    // Goods and people that a story adds are its own.
    const { people, ...things } = prepared;
    shop = { people, ...structuredClone(things) };
    setPeople(people);
    const copy = `${prepared.file}.${randomUUID()}`;
    copyFileSync(prepared.file, copy);
    copies.push(copy);
    openDb(copy);
  };
}
