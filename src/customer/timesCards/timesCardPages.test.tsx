// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { runInAction } from 'mobx';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { records } from '../../../server/core/records/record';
import { ask, openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { renderPages } from '../../navigation/renderPages';
import { TimesCardEditScreen } from './TimesCardEditScreen';
import { TimesCardOpenDetailScreen } from './TimesCardOpenDetailScreen';
import { type TimesCard, timesCardApi } from './timesCardApi';
import { UseTimesCardStore } from './UseTimesCardStore';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };
const say = vi.spyOn(Toast, 'show');
let card: TimesCard;

beforeAll(async () => {
  await openTestShop();
  const [service] = records('dres_style', { servFlag: 1 }, SESSION);
  const offer = { title: '干洗卡', price: 100, times: 10, servGoods: { id: service.id } };
  const { val: id } = ask('vx-rofa-timesCard-save', offer);
  [card] = ask('vx-rofa-timesCard-list', { id }).rows;
});
beforeEach(() => void say.mockReset());
afterEach(cleanup);

test.each([
  ['次卡名称', '  ', '干洗卡', []],
  ['价格', '', '100', ['请输入大于0的整数']],
  ['可用次数', '05', '10', ['请输入大于0的整数']],
])('the field “%s” with “%s” goes back to %s', async (name, typed, kept, words) => {
  const ref = await renderPages({ Home: null, TimesCardEditScreen });
  act(() => ref.navigate('TimesCardEditScreen', { card }));
  const field: HTMLInputElement = await screen.findByRole('textbox', { name });
  act(() => field.focus());
  fireEvent.change(field, { target: { value: typed } });
  await act(async () => field.blur());
  expect(field.value).toBe(kept);
  expect(say.mock.calls.map(([text]) => text)).toEqual(words);
});

const accountOf = (chanId: number) =>
  records('account', { shopId: 11, flag: 1 }, SESSION).find((own) => own.chanId === chanId)?.id;

const sellCard = (compId: number, payways: object[]): number =>
  ask('vx-rofa-timesCardRecharge-saveBill', {
    main: { hashkey: `card of ${compId}`, compId, totalMoney: 100, shopId: 11 },
    details: [{ timesCardId: card.id, price: 100, num: 1, money: 100 }],
    fin: { balance: 0 },
    payways,
  }).val;

test('each use begins with what the card has left', async () => {
  const [, { id: compId }] = records('sc_user_cust', { flag: 1 }, SESSION);
  const id = sellCard(compId, [
    { typeId: 1, accountId: accountOf(1), money: 100, payFlag: 1, tallyType: 1 },
  ]);
  const { data } = await timesCardApi.ofCustomer({ jsonParam: { compId, id } });
  const left: unknown[] = [];
  for (const useTimes of [1, 2, 3]) {
    // The page was opened with the card as it was then.
    const store = new UseTimesCardStore(false, data.rows?.[0]);
    await store.load();
    left.push(store.cardItem?.remainTimes);
    store.setUseTimes(useTimes);
    await store.save();
  }
  expect(left).toEqual([10, 9, 7]);
});

test('a card whose scan pay never came is cancelled on its bill, though scan pay is closed by now', async () => {
  const [{ id: compId }] = records('sc_user_cust', { flag: 1 }, SESSION);
  const billId = sellCard(compId, [
    { typeId: 16384, accountId: accountOf(5), money: 50, payFlag: 0, tallyType: 2 },
    { typeId: 1, accountId: accountOf(1), money: 50, payFlag: 1, tallyType: 1 },
  ]);
  runInAction(() => {
    stores.commonStore.tenantParams.rofa_close_scan_pay = '1';
  });
  const question = vi
    .spyOn(AppAlert, 'alert')
    .mockImplementation((_title, _message, buttons) => buttons?.at(-1)?.onPress?.());
  const ref = await renderPages({ Home: null, TimesCardOpenDetailScreen });
  act(() => ref.navigate('TimesCardOpenDetailScreen', { billId }));
  const cancel = await screen.findByRole('button', { name: '作废' });
  expect(screen.queryByRole('button', { name: '继续收款' })).toBeNull();
  expect(screen.getByText(/扫码收款/).textContent).toBe('扫码收款:¥50.00(未支付)，支付宝:¥50.00');
  fireEvent.click(cancel);
  await screen.findByText(/已作废/);
  expect(question.mock.lastCall?.[1]).toContain('50');
  const { data } = await timesCardApi.ofCustomer({ jsonParam: { compId } });
  expect(data.rows).toEqual([]);
  await waitFor(() => expect(screen.queryByRole('button', { name: '作废' })).toBeNull());
});
