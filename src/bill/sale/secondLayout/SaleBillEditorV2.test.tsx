// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { CustomerQuery } from '../../../db/CustomerQuery';
import { GoodsSvc } from '../../../db/GoodsSvc';
import { renderPages } from '../../../navigation/renderPages';
import { LocalSettingStore } from '../../../settings/device/LocalSettingStore';
import { BillDetailItem } from '../../editor/BillDetailItem';
import { LineCard } from '../../lineCard/LineCard';
import { openTestShop, setParameters } from '../../testShop';
import type { SaleEditorStore } from '../SaleEditorStore';
import { SalePage } from '../SalePage';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView };
});

const ticked = vi.fn();

function StaffsMultipleScreen({ route }: { route: { params: { defaultStaffs: unknown } } }) {
  ticked(route.params.defaultStaffs);
  return null;
}

let store: SaleEditorStore;

beforeAll(async () => {
  store = await openTestShop();
  const preferences = new LocalSettingStore();
  await preferences.load();
  preferences.set('salePageLines', true);
  await preferences.save();
});
afterEach(cleanup);

test('who shares the sale with a colleague finds ticked who is on it', async () => {
  await setParameters({ achie_avg_model: '1' });
  const pages = await renderPages({ Home: null, SaleBillEditor: SalePage, StaffsMultipleScreen });
  act(() => pages.navigate('SaleBillEditor'));
  await screen.findByText('扫描条码或选择货品');
  const [seller] = store.staffs;
  fireEvent.click(screen.getByRole('button', { name: `营业员 ${seller.name}` }));
  expect(ticked).toHaveBeenCalledWith([seller]);
});

test("on a device that prefers this page, each customer's bill begins with its goods, although a profile was open", async () => {
  const pages = await renderPages({ Home: null, SaleBillEditor: SalePage });
  act(() => pages.navigate('SaleBillEditor'));
  await screen.findByText('扫描条码或选择货品');
  const [first, second] = await CustomerQuery.getCustomerItems();
  const choose = ({ id, userName: name }: typeof first) =>
    act(() => store.buyer.choose({ id, name }));
  await choose(first);
  for (const next of [second, second]) {
    fireEvent.click(screen.getByRole('tab', { name: /客户画像/ }));
    expect(screen.queryByText('扫描条码或选择货品')).toBeNull();
    if (next.id === store.customer?.id) await act(() => store.buyer.choose(null));
    await choose(next);
    expect(screen.queryByText('扫描条码或选择货品')).not.toBeNull();
  }
});

test('what is to be altered on a piece stands on its line', async () => {
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  const item = new BillDetailItem(shirt, { num: 1, rem: '袖口收紧' });
  const nothing = async () => undefined;
  const changes = { onNumChange: nothing, onPriceChange: nothing, onDelete: nothing };
  render(<LineCard item={item} isGift={false} billStore={store} {...changes} />);
  expect(screen.queryByText('袖口收紧')).not.toBeNull();
});
