/*
 * Builds tests that compare everything the pages say before and after an owner's deeds. `openDay`
 * measures the prepared shop once and then, for each test, runs the deeds, measures again and
 * hands both to `expectChanges`. The figures come from three sources, merged by `allFigures`:
 * general ones, reports divided by goods and class, and prices at the till, in lists and on
 * labels. `pricesChangeBy` and `soldAt` write expected changes as text, and their names must match
 * those of the figures. `prepareDay`, `set`, `setPriceRule` and `setRole` bring the shop into the
 * state that a test needs.
 */
import { beforeAll, expect, test } from 'vitest';
import { saveParam } from '../../server/core/params';
import type { Form, Session } from '../../server/core/people/session';
import { dateText, records, update } from '../../server/core/records/record';
import type { Kind } from '../../server/core/records/recordFields';
import { type Figures, figures } from '../../server/stories/figures';
import { as, HERE, setPeople, THERE } from '../../server/stories/people';
import { expectChanges, type Outcome, type Page } from '../../server/stories/story';
import { logIn } from '../../server/testShop';
import { minus, plus, times } from '../core/numbers/DecimalMath';
import { ParameterOwner, parameterCodes } from '../core/parameters/parameters';
import { RoleParamKeys } from '../core/parameters/RoleParamKeys';
import { stores } from '../core/stores';
import { DictType } from '../db/DictType';
import type { GoodsItem } from '../db/GoodsItem';
import { scannedGoods } from '../devices/scannedGoods';
import { salePriceText } from '../goods/prices/salePriceOf';
import { ShopManageStore } from '../staff/shops/ShopManageStore';
import { addGoods, codeOf, openTill, type Shop, SIZES, STAFF, specs, type Till } from './openTill';

const UNIT = 1;
/**
 * Used to read and change records directly, where no page is involved. Requests are made through
 * `as` or `logIn` instead.
 */
const owner: Session = {
  id: '',
  unitId: UNIT,
  shopId: HERE,
  userId: 101,
  isBoss: true,
  origin: '',
};

/** What the demonstration shop gives to its customers. */
const GIFTS: Kind[] = ['activity', 'multiPoints', 'autoMultiPoints', 'cashBackRule', 'couponPlan'];

const PIECES = 5;

/** Where `*` stands for their names, all of these prices change by the same share. */
export const pricesChangeBy = (share: number, prices: Record<string, number>, where: string[]) =>
  Object.entries(prices)
    .flatMap(([name, price]) =>
      where.map((place) => {
        // Rounds the change, not the resulting price, to cents. With a share of 0.1, a price of
        // 400 for "coat S" and the place "price of *", the text is "price of coat S 40".
        const change = Math.round(price * share * 100) / 100;
        return `${place.replace('*', name)} ${change}`;
      }),
    )
    .join(', ');

/** What changes where somebody pays in cash for pieces that have cost the shop so much. */
export const soldAt = (costs: Record<string, number>) => (money: number, pieces: Figures) => {
  // Two coats that cost 200 each, sold for 800, give a cost of 400 and a profit of 400, and the
  // worth falls by 400. Each name among the pieces needs its cost in `costs`.
  const cost = plus(0, ...Object.entries(pieces).map(([name, num]) => times(num, costs[name])));
  const figures = {
    drawer: money,
    taken: money,
    sales: money,
    'sales by goods': money,
    'sales by class': money,
    'cost of goods': cost,
    profit: minus(money, cost),
    'profit by goods': minus(money, cost),
    left: minus(money, cost),
    'performance of the owner': money,
    worth: -cost,
    ...Object.fromEntries(Object.entries(pieces).map(([name, num]) => [`stock of ${name}`, -num])),
  };
  return Object.entries(figures)
    .map(([name, num]) => `${name} ${num}`)
    .join(', ');
};

/** From now on the shops work so. */
export async function set(till: Till, values: Record<string, string>) {
  for (const [code, val] of Object.entries(values)) {
    // A parameter of the whole unit is saved once. Any other is saved for both shops, each time by
    // an owner logged in to that shop, so that the two don't differ.
    const isUnit = parameterCodes('unit').includes(code);
    const ownerKind = ParameterOwner[isUnit ? 'unit' : 'shop'];
    for (const ownerId of isUnit ? [UNIT] : [HERE, THERE]) {
      const data = [{ code, val, domainKind: 'business', ownerId }];
      as('the owner', ownerId === THERE ? THERE : HERE).ask('vx-config-saveSystemParam', {
        ownerKind,
        data,
      });
    }
  }
  // The values were saved past the till, so it logs in again once the last one is stored.
  await till.logIn('owner');
}

/** How a price follows from another one. */
export function setPriceRule(codeValue: number, rule: Form) {
  const [{ id }] = records('sc_dict', { typeId: DictType.priceType, codeValue }, owner);
  // The given rule comes last and can override both defaults. The result replaces the stored text
  // as a whole; nothing of the former rule is carried over.
  const props = JSON.stringify({ autoCountSalesPrice: 1, shopIds: '-1', ...rule });
  update('sc_dict', id, { props, flag: 1 }, owner);
}

interface Limits {
  withoutRight?: string;
  /** So much of its price has to remain. */
  leastShare?: number;
}

/** From now on people in that position may do no more than that. */
export function setRole(who: 'manager' | 'cashier', { withoutRight, leastShare }: Limits) {
  // The limits are put on the roles of this person, so they hold for everybody who shares one of
  // them.
  const [{ roleIds }] = records('hr_staff', { mobile: STAFF[who] }, owner);
  for (const { id, funcs } of records('role', { ids: roleIds }, owner)) {
    if (withoutRight)
      update('role', id, { funcs: funcs.filter((one: Form) => one.id !== withoutRight) }, owner);
    // A share of 0 counts as not given and leaves the role as it is.
    if (leastShare)
      saveParam('role', id, RoleParamKeys.SALES_MIN_DISCOUNT, String(leastShare), owner);
  }
}

/** There are five of each size, and members, such as Anna, pay 10 % less: that price follows from the other one. */
export function prepareDay(shop: Shop, more: Record<string, { price: number; cost: number }> = {}) {
  const { goods, customers } = shop;
  const { ask } = logIn();
  const ownerKind = ParameterOwner.shop;
  const data = [
    { code: 'enable_multiple_stdprice', val: '1', domainKind: 'business', ownerId: HERE },
  ];
  ask('vx-config-saveSystemParam', { ownerKind, data });
  setPriceRule(2, { srcPriceType: 1, discount: 0.9 });
  // Further goods must be added before the loop below, which gives each article in `goods` its
  // member price and its stock.
  for (const [name, each] of Object.entries(more))
    addGoods(shop, name, { ...each, pieces: PIECES });
  for (const id of Object.values(goods)) {
    const { stdprice1 } = ask('vx-dres-fetchGoodsDetails', { id }).spuCommonDto;
    // The member price is also written out, so that it fits the rule from the start: 400 gives
    // 360.
    ask('vx-dres-saveGoods', { id, spuCommonDto: { stdprice2: stdprice1 * 0.9 } });
    const billDetails = SIZES.map((size) => {
      return { tenantSpuId: id, colorId: specs.black, sizeId: specs[size], commitNum: PIECES };
    });
    ask('vx-dres-adjustInv', { invId: HERE, billDetails });
  }
  // The price type is the one whose rule was set above. The discount of 1 takes off nothing more,
  // so Anna pays 10 % less and not less again.
  update('sc_user_cust', customers.Anna, { discount: 1, priceType: 2 }, owner);
  // Promotions still running would change prices and sums beyond what a test names, so they are
  // switched off.
  for (const kind of GIFTS) {
    for (const { id } of records(kind, {}, owner)) update(kind, id, { flag: -1 }, owner);
  }
}

/**
 * Takes the first amount after either form of the yen sign. Without one the result is NaN, not 0,
 * so a missing price can't pass for a free article.
 */
const priceOn = (text: string) => Number(/[￥¥] ?([\d.]+)/.exec(text)?.[1]);

/** What the till asks for each piece, from everybody and from Anna, and what labels and lists say. */
async function priceFigures(till: Till): Promise<Figures> {
  const all: Figures = {};
  const { rows } = till.ask('vx-dres-spu-list', { flag: 1, pageSize: 0 });
  const sold: { name: string; details: Form[]; item: GoodsItem }[] = [];
  for (const [goods, tenantSpuId] of Object.entries(till.shop.goods)) {
    const listed = rows.find(({ id }: Form) => id === tenantSpuId);
    // Goods that are not in the list get no figures at all, neither at the till nor on labels.
    if (!listed) continue;
    all[`price of ${goods} in lists`] = priceOn(salePriceText(listed));
    for (const size of ['S', 'M', 'L'] as const) {
      const item = await scannedGoods.find(codeOf(goods, size));
      if (!item) continue;
      const { colorID: colorId, sizeID: sizeId } = item;
      sold.push({
        name: `${goods} ${size}`,
        details: [{ tenantSpuId, colorId, sizeId, num: 1 }],
        item,
      });
    }
  }
  // Each round begins a new sale, so that Anna's prices are not mixed with those for everybody.
  // The prices are read from the item's line, and nothing is paid.
  for (const buyer of ['', ' for Anna']) {
    await till.beginSale();
    if (buyer) await till.name('Anna');
    for (const { name, item } of sold)
      all[`price of ${name}${buyer}`] = till.store.goodsDetailItem(item).roundRealPrice;
  }
  till.leave();
  // Labels are printed in both shops, as their prices can differ. Only the names of the other
  // shop's figures end in " there".
  for (const [shopId, where] of [
    [HERE, ''],
    [THERE, ' there'],
  ] as const) {
    for (const { name, details } of sold) {
      const { content } = as('the owner', shopId).ask('vx-printer-tagPrint', { details });
      all[`label of ${name}${where}`] = priceOn(content);
    }
  }
  return all;
}

const FIRST_DAY = '2027-03-10';

/** What reports say that divide the sales by goods, and by their classes. */
function partFigures(): Figures {
  const days = { proDateGte: FIRST_DAY, proDateLte: dateText(), shopIds: String(HERE) };
  // An empty report gives 0, and so does a field that is missing or not a number. The further form
  // fields come last and can override the common ones.
  const sumOf = (method: string, field: string, form: Form = {}) => {
    const { rows } = as('the owner').ask(method, { ...days, pageSize: 0, ...form });
    return plus(0, ...rows.map((row: Form) => Number(row[field]) || 0));
  };
  return {
    'sales by goods': sumOf('vx-rofa-fetchStatSpuStates', 'actualSalesMoney'),
    'sales by class': sumOf('vx-rofa-fetchMatPercentData', 'actualSalesMoney', { typeId: 4 }),
    'profit by goods': sumOf('vx-rofa-fetchProfitBySku', 'profit'),
  };
}

async function allFigures(till: Till) {
  // Both measurements start from the same people and the same login, so that a difference comes
  // from the deeds and not from who is asking.
  setPeople(new Map());
  await till.logIn('owner');
  return { ...figures(), ...partFigures(), ...(await priceFigures(till)) };
}

type Deeds = (till: Till) => Promise<unknown>;

/** Tells what an owner does, and what all pages say afterwards. What the outcome doesn't name is as it was. */
export function openDay(prepare: (shop: Shop) => void, page: Page = {}) {
  const visit = openTill(prepare);
  let before: Figures;
  // Measured once for all tests of the day. This holds only as long as every visit starts from the
  // same prepared shop.
  beforeAll(() =>
    visit(async (till) => {
      before = await allFigures(till);
    }),
  );
  return (name: string, deeds: Deeds, right: Outcome, isTold = false) =>
    test(name, () =>
      visit(async (till) => {
        setPeople(new Map());
        await till.logIn('owner');
        // A new store, so that nothing loaded about the shops in an earlier test is used in this
        // one.
        stores.shopManageStore = new ShopManageStore();
        await deeds(till);
        const { refused } = till;
        // A refusal must occur exactly where the test expects one, and the refused texts are shown
        // if it doesn't fit. This is checked before the second measurement, whose own requests
        // would otherwise count as well.
        expect(refused.length > 0, refused.join('\n')).toBe(isTold);
        expectChanges(before, right, page, await allFigures(till));
      }),
    );
}
