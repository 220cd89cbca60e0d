// @vitest-environment jsdom
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { GoodsEditRow, type GoodsEditRowProps } from './GoodsEditRow';
import { GoodsEditStore } from './GoodsEditStore';

test('there are a metre and a half of a cloth also where money has no decimals', async () => {
  await openTestShop();
  stores.commonStore.priceScale = 0;
  const store = new GoodsEditStore({});
  await store.load();
  store.setProperty('enableColorSize', undefined);
  const item = { key: 'stockNum', title: '库存', uiType: 'stock', editEnable: true };
  const props = { item, store } as unknown as GoodsEditRowProps;
  render(<GoodsEditRow {...props} />);
  const field = screen.getByRole('textbox');
  await act(async () => field.focus());
  fireEvent.change(field, { target: { value: '1.5' } });
  await act(async () => field.blur());
  expect(store.stockNum).toBe(1.5);
});
