// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { stores } from '../../../core/stores';
import { BillGroupGoodsAddStore } from './BillGroupGoodsAddStore';
import type { BillEditStore } from './BillStoreContext';
import { ColorSizeAddGoodsCell } from './ColorSizeAddGoodsCell';
import type { KitGoods } from './KitGoods';

stores.commonStore = { priceScale: 2 } as typeof stores.commonStore;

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
