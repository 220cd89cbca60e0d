// @vitest-environment jsdom
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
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

test('prices for each size ask for the sizes first', async () => {
  await openTestShop();
  const store = new GoodsEditStore({});
  await store.load();
  const item = { key: 'priceBySku', title: '按颜色尺码定价', uiType: 'switch', editEnable: true };
  const props = { item, store } as unknown as GoodsEditRowProps;
  const say = vi.spyOn(Toast, 'show').mockReturnValue();
  render(<GoodsEditRow {...props} />);
  fireEvent.click(screen.getByRole('switch', { name: item.title }));
  expect(say).toHaveBeenCalledWith(t('pleaseCompleteSpec'));
  expect(store.getPropertyFormValue('priceBySku')).toBeFalsy();
});
