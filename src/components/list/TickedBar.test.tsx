// @vitest-environment jsdom
import { fireEvent, render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { t } from '../../core/texts/i18n';
import { Toast } from '../popup/Toast';
import { Ticked } from './Ticked';
import { TickedBar } from './TickedBar';

test('who ticks all rows hears why some stay without a tick; so does who goes on with none that could have one', () => {
  const said = vi.spyOn(Toast, 'show').mockReturnValue(undefined);
  const ticked = new Ticked<number>(
    (row) => row,
    (row) => row > 0,
  );
  const order = vi.fn();
  const whyNot = (row: number) => (row > 0 ? undefined : `no supplier for ${row}`);
  const bar = (rows: number[]) => (
    <TickedBar ticked={ticked} rows={rows} whyNot={whyNot} action="Order" onPress={order} />
  );
  const page = render(bar([-1, -2]));
  const pressAll = () => {
    said.mockClear();
    fireEvent.click(page.getByRole('checkbox', { name: t('selectAll') }));
    return [ticked.rows, said.mock.calls.flat()];
  };
  expect(pressAll()).toEqual([[], ['no supplier for -1']]);
  fireEvent.click(page.getByRole('button', { name: 'Order' }));
  expect([order.mock.calls.length, said.mock.lastCall]).toEqual([0, ['no supplier for -1']]);
  page.rerender(bar([3, -2]));
  expect(pressAll()).toEqual([[3], ['no supplier for -2']]);
  expect(pressAll()).toEqual([[], []]);
});
