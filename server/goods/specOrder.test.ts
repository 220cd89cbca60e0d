import { afterAll, beforeAll, expect, test } from 'vitest';
import { DictType } from '../../src/db/DictType';
import type { Form } from '../core/people/session';
import { records } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

let boss: ReturnType<typeof logIn>;
let tenantSpuId: number;
let sizes: number[];

const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

beforeAll(() => {
  openTestShop();
  boss = logIn();
  const [style] = records('dres_style', { flag: 1, servFlag: 0 }, session).filter(
    ({ sizeIds }) => String(sizeIds).split(',').length > 3,
  );
  tenantSpuId = style.id;
  // Somebody adds the smallest sizes last, and puts them before the others.
  sizes = String(style.sizeIds).split(',').map(Number).reverse();
  const entries = records('sc_dict', { typeId: DictType.size }, session);
  const idOf = (size: number) => entries.find(({ codeValue }) => codeValue === size)?.id;
  boss.ask('vx-config-batchUpdateDictShowOrder', {
    list: sizes.map((size, showOrder) => ({ id: idOf(size), showOrder })),
  });
});
afterAll(closeTestShop);

const plan = () => {
  const { val: planId } = boss.ask('vx-rofa-saveCheckPlan', { checkType: 0 });
  const { rows } = boss.ask('vx-rofa-fetchCheckPlanPL', { planId, pageSize: 0 });
  return rows.find((row: Form) => row.tenantSpuId === tenantSpuId).details;
};

function ordered() {
  const skus = records('dres_style_detail', { tenantSpuId, flag: 1 }, session);
  const details = skus.map(({ colorId, sizeId }) => ({
    tenantSpuId,
    colorId,
    sizeId,
    num: 1,
    price: 1,
    realPrice: 1,
    money: 1,
  }));
  const main = { hashKey: 'one of each', compId: 0, totalMoney: details.length };
  const order = { isPend: 0, payways: [], fin: { balance: 0 }, details, main };
  const { val: ids } = boss.ask('vx-rofa-saveSaleOrder', order);
  return boss.ask('vx-rofa-sales-order-goodsSum', { ids, ofStyle: tenantSpuId }).rows;
}

test.each<[string, () => Form[]]>([
  ['of its stock', () => boss.ask('vx-dres-stockSheet', { tenantSpuId, shopId: 11 }).rows],
  [
    'of its figures',
    () => boss.ask('vx-dres-loadGoodsStatisticalInv', { tenantSpuId, shopId: 11 }).rows,
  ],
  ['of a check', plan],
  ['of orders', ordered],
])('the sizes %s stand in the order of the shop’s list', (_what, read) => {
  const rows = read();
  const [{ colorId }] = rows;
  const found = rows.filter((row) => row.colorId === colorId).map(({ sizeId }) => sizeId);
  expect(found).toEqual(sizes.filter((size) => found.includes(size)));
  expect(found.length).toBeGreaterThan(1);
});
