import { beforeAll, expect, test } from 'vitest';
import { saveParam } from '../../server/core/params';
import type { Form, Session } from '../../server/core/people/session';
import { records, update } from '../../server/core/records/record';
import type { Kind } from '../../server/core/records/recordFields';
import { type Figures, figures } from '../../server/stories/figures';
import { as, HERE, setPeople, THERE } from '../../server/stories/people';
import { expectChanges, type Outcome, type Page } from '../../server/stories/story';
import { logIn } from '../../server/testShop';
import { ParameterOwner, parameterCodes } from '../core/parameters/parameters';
import { RoleParamKeys } from '../core/parameters/RoleParamKeys';
import { stores } from '../core/stores';
import { DictType } from '../db/DictType';
import { scannedGoods } from '../devices/scannedGoods';
import { salePriceText } from '../goods/prices/salePriceOf';
import { ShopManageStore } from '../staff/shops/ShopManageStore';
import { codeOf, openTill, type Shop, type Size, STAFF, type Till } from './openTill';

const UNIT = 1;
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

/** In each shop, the colour and the sizes of the goods. */
export const COLOR = 1;
export const SIZES: Record<Size, number> = { S: 8, L: 9 };
const PIECES = 5;

/** Where `*` stands for their names, all of these prices change by the same share. */
export const pricesChangeBy = (share: number, prices: Record<string, number>, where: string[]) =>
  Object.entries(prices)
    .flatMap(([name, price]) =>
      where.map((place) => {
        const change = Math.round(price * share * 100) / 100;
        return `${place.replace('*', name)} ${change}`;
      }),
    )
    .join(', ');

/** From now on the shop works so. */
export async function set(till: Till, values: Record<string, string>) {
  for (const [code, val] of Object.entries(values)) {
    const isUnit = parameterCodes('unit').includes(code);
    const ownerId = isUnit ? UNIT : HERE;
    const data = [{ code, val, domainKind: 'business', ownerId }];
    const ownerKind = ParameterOwner[isUnit ? 'unit' : 'shop'];
    till.ask('vx-config-saveSystemParam', { ownerKind, data });
  }
  await till.logIn('owner');
}

/** How a price follows from another one. */
export function setPriceRule(codeValue: number, rule: Form) {
  const [{ id }] = records('sc_dict', { typeId: DictType.priceType, codeValue }, owner);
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
  const [{ roleIds }] = records('hr_staff', { mobile: STAFF[who] }, owner);
  for (const { id, funcs } of records('role', { ids: roleIds }, owner)) {
    if (withoutRight)
      update('role', id, { funcs: funcs.filter((one: Form) => one.id !== withoutRight) }, owner);
    if (leastShare)
      saveParam('role', id, RoleParamKeys.SALES_MIN_DISCOUNT, String(leastShare), owner);
  }
}

/** There are five of each size, and members, such as Anna, pay 10 % less: that price follows from the other one. */
export function prepareDay(
  { goods, customers }: Shop,
  more: Record<string, { price: number; cost: number }> = {},
) {
  const { ask } = logIn();
  const ownerKind = ParameterOwner.shop;
  const data = [
    { code: 'enable_multiple_stdprice', val: '1', domainKind: 'business', ownerId: HERE },
  ];
  ask('vx-config-saveSystemParam', { ownerKind, data });
  setPriceRule(2, { srcPriceType: 1, discount: 0.9 });
  const [colorIds, sizeIds] = [String(COLOR), Object.values(SIZES).join()];
  for (const [name, { price: stdprice1, cost: purPrice }] of Object.entries(more)) {
    goods[name] = ask('vx-dres-saveGoods', {
      spuCommonDto: { name, code: name, colorIds, sizeIds, stdprice1, purPrice },
      spuExtraDto: { isPublic: 1 },
      spuBarcodes: Object.entries(SIZES).map(([size, sizeId]) => {
        return { colorId: COLOR, sizeId, barcode: codeOf(name, size as Size) };
      }),
    }).val;
  }
  for (const id of Object.values(goods)) {
    const { stdprice1 } = ask('vx-dres-fetchGoodsDetails', { id }).spuCommonDto;
    ask('vx-dres-saveGoods', { id, spuCommonDto: { stdprice2: stdprice1 * 0.9 } });
    const billDetails = Object.values(SIZES).map((sizeId) => {
      return { tenantSpuId: id, colorId: COLOR, sizeId, commitNum: PIECES };
    });
    ask('vx-dres-adjustInv', { invId: HERE, billDetails });
  }
  update('sc_user_cust', customers.Anna, { discount: 1, priceType: 2 }, owner);
  for (const kind of GIFTS) {
    for (const { id } of records(kind, {}, owner)) update(kind, id, { flag: -1 }, owner);
  }
}

const priceOn = (text: string) => Number(/[￥¥] ?([\d.]+)/.exec(text)?.[1]);

/** What the till asks for each piece, from everybody and from Anna, and what labels and lists say. */
async function priceFigures(till: Till): Promise<Figures> {
  const all: Figures = {};
  const { rows } = till.ask('vx-dres-spu-list', { flag: 1, pageSize: 0 });
  for (const [name, tenantSpuId] of Object.entries(till.shop.goods)) {
    const listed = rows.find(({ id }: Form) => id === tenantSpuId);
    all[`price of ${name} in lists`] = listed ? priceOn(salePriceText(listed)) : 0;
  }
  for (const buyer of ['', ' for Anna']) {
    till.leave();
    if (buyer) await till.name('Anna');
    else await till.beginSale();
    for (const name of Object.keys(till.shop.goods)) {
      for (const size of Object.keys(SIZES) as Size[]) {
        const item = await scannedGoods.find(codeOf(name, size));
        const line = item && till.store.goodsDetailItem(item);
        all[`price of ${name} ${size}${buyer}`] = line?.roundRealPrice ?? 0;
      }
    }
  }
  till.leave();
  for (const [shopId, where] of [
    [HERE, ''],
    [THERE, ' there'],
  ] as const) {
    for (const [name, tenantSpuId] of Object.entries(till.shop.goods)) {
      for (const [size, sizeId] of Object.entries(SIZES)) {
        const details = [{ tenantSpuId, colorId: COLOR, sizeId, num: 1 }];
        const { content } = as('the owner', shopId).ask('vx-printer-tagPrint', { details });
        all[`label of ${name} ${size}${where}`] = priceOn(content);
      }
    }
  }
  return all;
}

async function allFigures(till: Till) {
  setPeople(new Map());
  await till.logIn('owner');
  return { ...figures(), ...(await priceFigures(till)) };
}

type Deeds = (till: Till) => Promise<unknown>;

/** Tells what an owner does, and what all pages say afterwards. What the outcome doesn't name is as it was. */
export function openDay(prepare: (shop: Shop) => void, page: Page = {}) {
  const visit = openTill(prepare);
  let before: Figures;
  beforeAll(() =>
    visit(async (till) => {
      before = await allFigures(till);
    }),
  );
  const told = (deeds: Deeds, right: Outcome, isTold: boolean) => () =>
    visit(async (till) => {
      await till.logIn('owner');
      stores.shopManageStore = new ShopManageStore();
      await deeds(till);
      const { refused } = till;
      expect(refused.length > 0, refused.join('\n')).toBe(isTold);
      expectChanges(before, right, page, await allFigures(till));
    });
  type Tell = (name: string, deeds: Deeds, right: Outcome, isTold?: boolean) => void;
  const story: Tell = (name, deeds, right, isTold = false) =>
    test(name, told(deeds, right, isTold));
  const fails: Tell = (name, deeds, right, isTold = false) =>
    test.fails(name, told(deeds, right, isTold));
  return Object.assign(story, { fails });
}
