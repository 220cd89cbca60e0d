// @vitest-environment jsdom
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { t, updateLanguage } from '../../core/texts/i18n';
import { renderPages } from '../../navigation/renderPages';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BatchAddGoodsStore } from './BatchAddGoodsStore';
import { EditPriceScreen } from './EditPriceScreen';
import { GoodsHeaderCell } from './GoodsHeaderCell';

/**
 * Shared by the pages below, which read it while they render, so each test fills it before it
 * calls renderPages.
 */
let store: BatchAddGoodsStore;

const Page = ({ navigation }: ScreenProps) => (
  <GoodsHeaderCell store={store} uniqueID={store.ids[0]} navigation={navigation} />
);

/**
 * The price screen takes its goods from the route, so the params are put into a copy of the route
 * that the test navigation hands over.
 */
const Prices = ({ navigation, route }: ScreenProps) => (
  <EditPriceScreen
    navigation={navigation}
    route={{ ...route, params: { store, uniqueID: store.ids[0] } }}
  />
);

// Georgian writes a decimal comma, so the stored '129.90' has to appear as 129,90.
test('what goods cost is written as its readers do', async () => {
  await openTestShop();
  await updateLanguage('ka');
  store = new BatchAddGoodsStore();
  await stores.priceTypeStore.getPriceItems();
  const price = { propKey: 'stdprice1', value: '129.90', showValue: '129.90' };
  // The goods is added while the argument is being built, so it exists before its price is set.
  await store.setProps('stdprice1', { ...price, uniqueID: store.addEmptyGoods() });
  await renderPages({ Page });
  expect(screen.getByText(/^129,90/)).toBeTruthy();
  // The language outlives the test, and the later ones would otherwise run in Georgian.
  await updateLanguage('zh-Hans-CN');
});

test('one number for all sizes stands in each while it is typed, and taken back it leaves what they had', async () => {
  await openTestShop();
  store = new BatchAddGoodsStore();
  const uniqueID = store.addEmptyGoods();
  const spec = (codeValue: number) => ({ codeValue, codeName: `${codeValue}`, name: '' });
  store.setSpec('spec1', uniqueID, [spec(1)]);
  // One colour and two sizes give the keys 1_7 and 1_8.
  store.setSpec('spec2', uniqueID, [spec(7), spec(8)]);
  // Only the first size gets a number, so that the end of the test can tell a restored 3 from a
  // size that had none.
  store.setNum(uniqueID, '1_7', 3);
  const numbers = () => ['1_7', '1_8'].map((key) => store.numOf(uniqueID, key));
  await renderPages({ Page });
  const field = screen.getByRole('textbox', { name: t('allSpecs') });
  // Focus comes first, because the cell records the former numbers at that moment.
  act(() => field.focus());
  fireEvent.change(field, { target: { value: '6' } });
  expect(numbers()).toEqual([6, 6]);
  fireEvent.change(field, { target: { value: '' } });
  await act(async () => field.blur());
  // The typed 6 is gone from both: 1_7 has its 3 again, and 1_8 is without a number and not at 0.
  expect(numbers()).toEqual([3, undefined]);
});

test('what a piece of a dozen costs has the decimals that the shop counts in', async () => {
  await openTestShop();
  store = new BatchAddGoodsStore();
  const uniqueID = store.addEmptyGoods();
  // The price screen builds its purchase row from the loaded price types; without them there would
  // be no field to find.
  await stores.priceTypeStore.getPriceItems();
  await renderPages({ Prices });
  const field = screen.getByRole('textbox', { name: '进货价' });
  act(() => field.focus());
  fireEvent.change(field, { target: { value: '2.3333' } });
  await act(async () => field.blur());
  // Rounding shows once the field is left, and the value stays a text: '2.3333' became '2.33'.
  expect(store.valueOf(uniqueID, 'purPrice')).toBe('2.33');
});
