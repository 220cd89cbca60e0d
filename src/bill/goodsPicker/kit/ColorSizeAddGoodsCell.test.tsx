// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { runInAction } from 'mobx';
import { afterEach, expect, test } from 'vitest';
import { stores } from '../../../core/stores';
import { BillGroupGoodsAddHeader } from './BillGroupGoodsAddHeader';
import { BillGroupGoodsAddStore } from './BillGroupGoodsAddStore';
import type { BillEditStore } from './BillStoreContext';
import { ColorSizeAddGoodsCell } from './ColorSizeAddGoodsCell';
import type { KitGoods } from './KitGoods';

stores.commonStore = {
  priceScale: 2,
  spec2: { name: '尺码' },
} as typeof stores.commonStore;
afterEach(cleanup);

test('the sum below the sizes counts what is still being typed, for each chosen colour', () => {
  const editStore = { inventory: new Map() } as unknown as BillEditStore;
  const store = new BillGroupGoodsAddStore(editStore, { tenantSpuId: 1 } as unknown as KitGoods);
  store.setMultiSelectColor(true);
  store.colorToggle({ codeValue: 1, codeName: '红' });
  store.colorToggle({ codeValue: 2, codeName: '蓝' });
  render(<ColorSizeAddGoodsCell store={store} sizeItem={{ codeValue: 5, codeName: 'M' }} />);
  const field = screen.getByRole('textbox');
  fireEvent.focus(field);
  const sums = ['1', '12', ''].map((value) => {
    fireEvent.change(field, { target: { value } });
    return store.totalNum;
  });
  expect(sums).toEqual([2, 24, 0]);
  fireEvent.change(field, { target: { value: '3' } });
  fireEvent.blur(field);
  expect(store.totalNum).toBe(6);
});

test('a tap on the next colour ends what is typed for the one before, also where the keyboard stays', async () => {
  const editStore = { inventory: new Map() } as unknown as BillEditStore;
  const store = new BillGroupGoodsAddStore(editStore, { tenantSpuId: 1 } as unknown as KitGoods);
  runInAction(() => {
    store.colors = [
      { codeValue: 1, codeName: '黑' },
      { codeValue: 2, codeName: '灰' },
    ];
  });
  render(
    <>
      <BillGroupGoodsAddHeader store={store} />
      <ColorSizeAddGoodsCell store={store} sizeItem={{ codeValue: 5, codeName: 'M' }} />
    </>,
  );
  const field = screen.getByRole<HTMLInputElement>('textbox');
  for (const [color, value] of [
    ['黑', '7'],
    ['灰', '5'],
  ]) {
    await act(async () => fireEvent.click(screen.getByRole('button', { name: color })));
    act(() => field.focus());
    fireEvent.change(field, { target: { value } });
  }
  await act(async () => fireEvent.click(screen.getByRole('button', { name: '黑 7' })));
  expect([...store.details.values()].map(({ num }) => num)).toEqual([7, 5]);
  await act(async () => field.blur());
  expect([...store.details.values()].map(({ num }) => num)).toEqual([7, 5]);
});
