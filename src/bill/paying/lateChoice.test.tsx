// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { AppAlert } from '../../components/popup/AppAlert';
import { renderPages } from '../../navigation/renderPages';
import { BillApiSvc } from '../editor/BillApiSvc';
import { openTestShop } from '../testShop';
import { VerifyCouponsScreen } from './vouchers/VerifyCouponsScreen';
import { VerifyBillListScreen } from './writeOff/VerifyBillListScreen';

beforeAll(() => openTestShop());
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

const VOUCHER = { id: 7, code: '123', title: '代金券', dealMarketPrice: 50, count: 1 };
const PAGES = { Bill: null, VerifyCouponsScreen, VerifyBillListScreen };

test.each([
  ['VerifyCouponsScreen', 'findVouchers', 'stays', 1],
  ['VerifyCouponsScreen', 'findVouchers', 'has gone back', 0],
  ['VerifyBillListScreen', 'fetchOpenBills', 'stays', 1],
  ['VerifyBillListScreen', 'fetchOpenBills', 'has gone back', 0],
] as const)(
  'what %s still reads (%s) is chosen for the bill of whoever %s',
  async (page, method, whoever, times) => {
    const answers: (() => void)[] = [];
    const read = vi.spyOn(BillApiSvc, method).mockImplementation(
      () =>
        new Promise<never>((resolve) => {
          answers.push(() => resolve({ code: 0, msg: '', data: { rows: [VOUCHER] } } as never));
        }),
    );
    const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
    const onSelected = vi.fn();
    const pages = await renderPages(PAGES as never);
    act(() => pages.navigate(page, { compId: 1, onSelected }));
    const button = await screen.findByRole('button', { name: '确定' });
    const code = screen.queryByPlaceholderText('券码');
    if (code) fireEvent.change(code, { target: { value: '123' } });
    fireEvent.click(button);
    await vi.waitFor(() => expect(read).toHaveBeenCalled());
    if (whoever !== 'stays') act(() => pages.goBack());
    await act(async () => {
      for (const answer of answers) answer();
    });
    await act(async () => undefined);
    expect(onSelected).toHaveBeenCalledTimes(times);
    expect(pages.getCurrentRouteName()).toBe('Bill');
    expect(alert).not.toHaveBeenCalled();
  },
);
