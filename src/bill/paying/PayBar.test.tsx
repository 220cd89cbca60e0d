// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { updateLanguage } from '../../core/texts/i18n';
import type { CoreBillEditorStore } from '../editor/CoreBillEditorStore';
import { openTestShop } from '../testShop';
import { OrderPayingStore } from './OrderPayingStore';
import { PayBar } from './PayBar';
import { PurchasePayingStore } from './PurchasePayingStore';

beforeAll(openTestShop);
afterEach(cleanup);

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

const UNABLE = {};
/** 120 for goods that cost 100 and a debt of 50. */
const REPAID = { scorePayment: {}, buyer: { repaidMoney: 50 }, totalMoney: 100, balance: 20 };

test.each([
  ['a customer', OrderPayingStore, {}, '确认欠款 ¥105.00'],
  ['a customer who has ordered', OrderPayingStore, { isOrder: true }, '确认待付 ¥105.00'],
  ['the shop, to a customer', OrderPayingStore, { isReturn: true }, '稍后退款 ¥105.00'],
  ['the shop, to a supplier', PurchasePayingStore, {}, '确认待付 ¥105.00'],
  ['the shop, for what it orders', PurchasePayingStore, { isOrder: true }, '保存订单'],
  ['a supplier', PurchasePayingStore, { isReturn: true }, '稍后退款 ¥105.00'],
  ['nobody, where all was paid in advance', PurchasePayingStore, { creditMoney: 105 }, '保存'],
  ['nobody, for another size', OrderPayingStore, { totalMoney: 0, balance: 0 }, '保存'],
  ['nobody, where only a colleague may give money back', OrderPayingStore, UNABLE, '返回修改'],
  ['who repays a part', OrderPayingStore, REPAID, '确认收款 ¥120.00 · 还差 ¥30.00', 120],
])('who pays later is named: %s', (_who, Store, kind, says, handedOver = 0) => {
  const bill = {
    totalMoney: 105,
    balance: -105,
    creditMoney: 0,
    accounts: { unplaced: 0 },
    ...kind,
  };
  const payingStore = new Store(bill as unknown as CoreBillEditorStore);
  const needsColleague = kind === UNABLE;
  const page = { payingStore, bill, stage: 'open', handedOver, needsColleague };
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <PayBar page={page as never} onPay={() => undefined} />
    </SafeAreaProvider>,
  );
  expect(screen.getByRole('button', { name: says })).toBeTruthy();
});

test.each([
  ['抹零 ¥99.00', true, 0],
  ['欠款 ¥99.00', false, 0],
  ['余额抵扣 ¥99.00', false, 99],
  ['欠款 ¥89.00', false, 10],
])('the press that pays a part says what becomes of the rest: %s', (name, letsRestOff, money) => {
  const accounts = { unplaced: 0, fromPurse: money };
  const bill = { totalMoney: 399, balance: money - 99, creditMoney: 0, accounts };
  const payingStore = new OrderPayingStore(bill as unknown as CoreBillEditorStore);
  const besideTyped = money ? { name: '余额抵扣', money } : undefined;
  const handedOver = 300 + money;
  const amounts = { handedOver, restToWipe: 99, besideTyped };
  const page = { payingStore, bill, ...amounts };
  const onPay = vi.fn();
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <PayBar page={page as never} onPay={onPay} />
    </SafeAreaProvider>,
  );
  expect(screen.getByText('实收 ¥300.00 · 还差 ¥99.00')).toBeTruthy();
  expect(Boolean(screen.queryByText(/^其中/))).toBe(money === 10);
  fireEvent.click(screen.getByRole('button', { name }));
  expect(onPay.mock.calls).toEqual([[letsRestOff]]);
});

test.each([
  ['the shop, to somebody unknown', OrderPayingStore, '暂不退款'],
  ['a supplier', PurchasePayingStore, '不收款'],
])('who gives money back for returned goods may do so later: %s', (_who, Store, says) => {
  const { noPayTitle } = new Store({ isReturn: true } as CoreBillEditorStore);
  expect(noPayTitle).toBe(says);
});

test.each(['en', 'es', 'ja', 'ka', 'ru', 'th', 'zh-Hans-CN', 'zh-Hant-CN'])(
  'whoever chose to pay a supplier or a refund later sees that it still has to be saved: %s',
  async (language) => {
    await updateLanguage(language);
    const texts = [
      new PurchasePayingStore({} as CoreBillEditorStore),
      new OrderPayingStore({ isReturn: true } as CoreBillEditorStore),
    ].map(({ noPayTitle, laterButtonTitle }) => [noPayTitle, laterButtonTitle]);
    await updateLanguage('zh-Hans-CN');
    for (const [chosen, button] of texts) expect(button).not.toContain(chosen);
  },
);
