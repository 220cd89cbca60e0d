// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { DeliveryNumCell } from './DeliveryNumCell';
import { type DeliveryGoods, SaleBillDeliveryStore } from './SaleBillDeliveryStore';

stores.commonStore = { priceScale: 0 } as typeof stores.commonStore;
const say = vi.spyOn(Toast, 'show').mockImplementation(() => undefined as never);

afterEach(() => {
  cleanup();
  say.mockClear();
});

const goods = (dresCode: string, unDeliveryNum: number) => {
  const skus = [{ unDeliveryNum, deliveryNum: 0 }];
  return { dresCode, unDeliveryNum, deliveryNum: 0, isOpen: false, skus } as DeliveryGoods;
};

test('goods are taken along one by one or all at once, and left out again', () => {
  const store = new SaleBillDeliveryStore(0);
  store.billGoodsDetailInfo = [goods('A', 3), goods('A', 2), goods('B', 5)];
  const nums = () =>
    store.billGoodsDetailInfo.map(({ isOpen, deliveryNum }) => isOpen && deliveryNum);
  store.switchLinesDelivery([goods('A', 3)], false);
  expect(nums()).toEqual([3, 2, false]);
  store.switchLinesDelivery([goods('A', 3)], true);
  expect(nums()).toEqual([false, false, false]);
  store.switchDeliverAll();
  expect(nums()).toEqual([3, 2, 5]);
  store.switchDeliverAll();
  expect(nums()).toEqual([false, false, false]);
});

const MOST = 9;

function Cell({ start, ...props }: { start: number; onlyNegative?: boolean }) {
  const [num, setNum] = useState(start);
  const take = async (value: number) => value > MOST || setNum(value);
  return <DeliveryNumCell {...props} title="件数" num={num} onValueChanged={take} />;
}

const negative = { onlyNegative: true };

test.each<[string, object, number, (number | string)[], string, string?]>([
  ['an accepted number stays', {}, 1, ['5'], '5'],
  ['a refused number goes', {}, 1, ['10'], '1'],
  ['an emptied field gets its number back', {}, 4, [''], '4'],
  ['no number', {}, 4, ['1-2'], '4', '请输入数字'],
  ['below 0', {}, 4, ['-2'], '4', '请输入不小于0的数字'],
  ['a step counts from what was typed', {}, 1, ['5', 1], '6'],
  ['a refused step', {}, 9, [1], '9'],
  ['parts of a metre stay where money has none', {}, 1.5, [1], '2.5'],
  ['less than one less is none', {}, 0.5, [-1], '0'],
  ['never below 0', {}, 0, [-1], '0'],
  ['above 0 where something comes back', negative, -1, ['3'], '-1', '请输入负数'],
  ['up to 0 where something comes back', negative, -1, [1, 1], '0'],
  ['down where something comes back', negative, 0, [-1], '-1'],
])('%s', async (_reason, props, start, entries, left, message) => {
  render(
    <SafeAreaProvider>
      <Cell {...props} start={start} />
    </SafeAreaProvider>,
  );
  const input = screen.getByRole<HTMLInputElement>('textbox');
  for (const entry of entries) {
    if (typeof entry === 'string') {
      act(() => input.focus());
      fireEvent.change(input, { target: { value: entry } });
      if (entry === entries.at(-1)) await act(async () => input.blur());
    } else {
      const button = screen.getByRole('button', { name: entry > 0 ? /增加/ : /减少/ });
      await act(async () => void fireEvent.click(button));
    }
  }
  expect(input.value).toBe(left);
  expect(say.mock.calls.map(([text]) => text)).toEqual(message ? [message] : []);
});
