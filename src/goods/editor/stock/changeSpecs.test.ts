import { runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { CommonStore } from '../../../core/CommonStore';
import { stores } from '../../../core/stores';
import { GoodsEditStore } from '../GoodsEditStore';
import { changeSpecs } from './changeSpecs';

const spec = (codeValue: number) => ({ codeValue, name: '', codeName: '' });

stores.commonStore = new CommonStore();

test.each([
  ['is warned of too, where the shop is of all others alike', [2, 2], [2, 2, 2]],
  ['has no bound of its own yet, where the others differ', [2, 3], [2, 3]],
  ['has none where one of the others has none', [2], [2]],
  ['has none where nobody set any', [], []],
])('a new size %s', (_what, before, after) => {
  const store = new GoodsEditStore({ type: 'edit', goodsId: 5 });
  const lowers = () => store.skuInvWarnings.map(({ invWarningLower }) => invWarningLower);
  runInAction(() => {
    store.setProperty('enableColorSize', true);
    store.colors = [spec(1)];
    store.sizes = [spec(7), spec(8)];
    store.skuInvWarnings = before.map((invWarningLower, at) => ({
      colorId: 1,
      sizeId: 7 + at,
      invWarningLower,
      invWarningUpper: 0,
    }));
  });
  changeSpecs(store, 'sizes', [...store.sizes, spec(9)]);
  expect([store.sizes.length, lowers()]).toEqual([3, after]);
});
