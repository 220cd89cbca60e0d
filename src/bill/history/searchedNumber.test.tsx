// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { measurePages } from '../../navigation/measurePages';
import { renderPages } from '../../navigation/renderPages';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import { ask, openTestShop } from '../testShop';
import { BillHistoryFragment } from './BillHistoryFragment';
import { BillHistoryStore } from './BillHistoryStore';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

let sales: BillHistoryStore;

function List({ navigation }: ScreenProps) {
  return (
    <BillHistoryFragment store={sales} billSubType={BillSubType.SALE} navigation={navigation} />
  );
}

afterEach(cleanup);
beforeAll(async () => {
  measurePages();
  await openTestShop();
  sales = new BillHistoryStore(BillType.SALE);
});

test('a whole number typed in the search opens its bill, a part of it only lists', async () => {
  const [{ id, billNo }] = ask('vx-rofa-sales-bill-list', { pageSize: 1 }).rows;
  const pages = await renderPages({ List, SaleBillDetailsV2Screen: null });
  const open = () => pages.current?.getCurrentRoute();
  const search = async (text: string) => {
    const field = screen.getByRole('textbox');
    fireEvent.change(field, { target: { value: text } });
    await act(async () => void fireEvent.keyDown(field, { key: 'Enter' }));
  };
  await search(billNo.slice(0, 6));
  await vi.waitFor(() => expect(sales.searchToken).toBe(billNo.slice(0, 6)));
  expect(open()?.name).toBe('List');
  await search(billNo.toLowerCase());
  await vi.waitFor(() =>
    expect(open()).toMatchObject({
      name: 'SaleBillDetailsV2Screen',
      params: { billId: String(id) },
    }),
  );
});

test('who leaves the suggestions for the list sees what the field says', async () => {
  await renderPages({ List });
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'K10' } });
  fireEvent.click(await screen.findByTestId('popup-mask'));
  await vi.waitFor(() => expect(sales.searchToken).toBe('K10'));
  expect(screen.queryByTestId('popup-mask')).toBeNull();
});

test('the code of a style is suggested before a bill whose number could read like it', async () => {
  await renderPages({ List });
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'K1001' } });
  const style = await screen.findByText('款号');
  const place = style.compareDocumentPosition(screen.getByText('单据编号'));
  expect(place).toBe(Node.DOCUMENT_POSITION_FOLLOWING);
});

test('who finds nothing by a word reads that, not that nothing was sold today', async () => {
  await renderPages({ List });
  const field = screen.getByRole('textbox');
  fireEvent.change(field, { target: { value: '没卖过的睡衣' } });
  await act(async () => void fireEvent.keyDown(field, { key: 'Enter' }));
  expect(await screen.findByText('没有匹配的结果')).toBeTruthy();
  expect(screen.queryByText('今天还没有记录')).toBeNull();
});

test('after a new sale the field no longer says what was searched for before', async () => {
  await renderPages({ List });
  const field = screen.getByRole<HTMLInputElement>('textbox');
  fireEvent.change(field, { target: { value: 'K10' } });
  await act(async () => void fireEvent.keyDown(field, { key: 'Enter' }));
  await vi.waitFor(() => expect(sales.searchToken).toBe('K10'));
  expect(field.value).toBe('K10');
  await act(() => sales.showNewest());
  expect([field.value, sales.searchToken]).toEqual(['', '']);
});

test('a list on which nobody works overnight shows the new day, and its panel asks for the right ones', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  await act(() => sales.showNewest());
  await renderPages({ List });
  const yesterday = { start: DateUtl.currentDate(), end: DateUtl.currentDate() };
  vi.setSystemTime(Date.now() + 24 * 3_600_000);
  await act(async () => void vi.advanceTimersByTime(60_000));
  expect(sales.days).toEqual({ start: DateUtl.currentDate(), end: DateUtl.currentDate() });
  sales.setFilter({ shape: yesterday });
  await act(() => sales.reload());
  expect(sales.days).toEqual(yesterday);
});
