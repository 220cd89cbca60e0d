import '../../../core/saving/watchChanges';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { Rec } from '../../../../server/core/records/record';
import { ask, openTestShop } from '../../../bill/testShop';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import type { ChosenSpec } from '../../specs/ColorSizeStore';
import type { SkuStock } from '../GoodsDetail';
import {
  GoodsInventoryManagerStore,
  type GoodsInventoryParams,
} from './GoodsInventoryManagerStore';

let goods: Rec<'dres_style'>;
let colors: ChosenSpec[];
let sizes: ChosenSpec[];

const specs = (ids: string): ChosenSpec[] =>
  ids.split(',').map((id) => ({ codeValue: Number(id), codeName: id, name: id }));
const stock = (): SkuStock[] =>
  ask('vx-dres-stockSheet', { tenantSpuId: goods.id, shopId: 11 }).rows;
const numOf = (color: ChosenSpec, size: ChosenSpec) =>
  stock().find((row) => row.colorId === color.codeValue && row.sizeId === size.codeValue)
    ?.stockNum ?? 0;

beforeAll(async () => {
  await openTestShop();
  const { rows } = ask('vx-dres-spu-list', {});
  goods = rows.find(
    ({ sizeIds, colorIds }: Rec<'dres_style'>) => sizeIds.includes(',') && colorIds.includes(','),
  );
  colors = specs(goods.colorIds);
  sizes = specs(goods.sizeIds);
});
beforeEach(() => {
  const billDetails = colors.flatMap(({ codeValue: colorId }) =>
    sizes.map(({ codeValue: sizeId }) => ({
      tenantSpuId: goods.id,
      colorId,
      sizeId,
      commitNum: 5,
    })),
  );
  ask('vx-dres-adjustInv', { invId: 11, billDetails });
});

const open = (params: Partial<GoodsInventoryParams> = {}) =>
  new GoodsInventoryManagerStore({
    tenantSpuId: goods.id,
    type: 'edit',
    colors,
    sizes,
    inventoryList: stock(),
    defaultColors: goods.colorIds,
    defaultSizes: goods.sizeIds,
    ...params,
  });

test('only what was changed is corrected: the rest may have been sold meanwhile', async () => {
  const page = open();
  page.numbers.change(3, colors[0], sizes[0]);
  const sold = { tenantSpuId: goods.id, colorId: colors[1].codeValue, sizeId: sizes[0].codeValue };
  ask('vx-dres-adjustInv', { invId: 11, billDetails: [{ ...sold, commitNum: 4 }] });
  expect(page.hasChanges).toBe(true);
  expect(await page.save()).toBe(true);
  expect([numOf(colors[0], sizes[0]), numOf(colors[1], sizes[0])]).toEqual([3, 4]);
  expect(page.hasChanges).toBe(false);
  const [last] = ask('vx-dres-goodsStockModifyRecord', { existTenantSpuId: goods.id }).rows;
  expect(last.details).toHaveLength(1);
});

test.each([
  ['this shop’s', {}, true],
  ['another shop’s', { isElsewhere: true }, false],
])('who looks at %s stock may go on to correct it: %o, %s', (_whose, params, mayCorrect) => {
  const page = open({ type: 'check', ...params });
  expect([page.canEdit, page.mayCorrect]).toEqual([false, mayCorrect]);
  const may = vi.spyOn(PermissionSvc, 'hasPermission').mockReturnValue(false);
  expect(page.mayCorrect).toBe(false);
  may.mockRestore();
});

test('one number goes to all sizes of a colour; below 0 nothing goes', () => {
  const { numbers } = open();
  numbers.typeForAll(colors[0], 20);
  expect([numbers.numOf(colors[0], sizes[0]), numbers.changedRows]).toEqual([20, []]);
  numbers.endTyping();
  expect(numbers.numOf(colors[0], sizes[0])).toBe(5);
  numbers.typeForAll(colors[0], 2);
  numbers.change(2, colors[0]);
  expect(numbers.sumOf(colors[0])).toBe(2 * sizes.length);
  expect(() => numbers.change(-1, colors[0])).toThrow();
  numbers.change(0, colors[1], sizes[0]);
  numbers.step(-1, colors[1], sizes[0]);
  expect(numbers.numOf(colors[1], sizes[0])).toBe(0);
  expect(numbers.changedRows).toHaveLength(sizes.length + 1);
});

test('the stock of a new style goes back to its editor, not to the server', async () => {
  const heard = vi.fn();
  EventBus.on(EventTypes.REFRESH_GOODS_INV, heard);
  const page = open({ type: 'add', tenantSpuId: '', inventoryList: [] });
  page.numbers.change(4, colors[0], sizes[0]);
  await page.save();
  EventBus.off(EventTypes.REFRESH_GOODS_INV, heard);
  const [{ spuId, data }] = heard.mock.calls[0];
  expect(spuId).toBe('');
  expect(data).toHaveLength(colors.length * sizes.length);
  expect(numOf(colors[0], sizes[0])).toBe(5);
});

test('a new size is saved with the goods first, and its stock waits if that fails', async () => {
  const [newSize] = specs('999999');
  const saveGoods = vi.fn().mockResolvedValue(undefined);
  const page = open({ sizes: [...sizes, newSize], saveGoods });
  page.numbers.change(1, colors[0], sizes[0]);
  expect(page.needsGoodsSaved).toBe(true);
  expect(await page.save()).toBe(false);
  expect([numOf(colors[0], sizes[0]), page.hasChanges]).toEqual([5, true]);
  saveGoods.mockResolvedValue({ val: goods.id });
  expect(await page.save()).toBe(true);
  expect(numOf(colors[0], sizes[0])).toBe(1);
});

test('what is left of sizes that are off the card counts, and can be written off', async () => {
  const page = open({ sizes: sizes.slice(1) });
  const pieces = 5 * colors.length * sizes.length;
  expect(page.numbers.sumOf()).toBe(pieces);
  page.numbers.change(0, colors[0], sizes[0]);
  expect(await page.save()).toBe(true);
  expect([numOf(colors[0], sizes[0]), page.numbers.sumOf()]).toEqual([0, pieces - 5]);
});
