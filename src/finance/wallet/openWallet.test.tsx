// @vitest-environment jsdom
import { act, cleanup, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { post, total } from '../../../server/core/records/ledger';
import { insert } from '../../../server/core/records/record';
import { sessionOf } from '../../../server/everyForm';
import { walletOf } from '../../../server/finance/wallet';
import { openTestShop } from '../../bill/testShop';
import { moneyText } from '../../core/texts/moneyText';
import { measurePages } from '../../navigation/measurePages';
import { renderPages } from '../../navigation/renderPages';
import { WalletBillScreen } from './WalletBillScreen';
import { WalletManagerScreen } from './WalletManagerScreen';

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

test.each([
  ['balance', { WalletManagerScreen }, '钱包余额', (balance: number) => moneyText(balance)],
  ['list', { WalletBillScreen }, '已加载全部数据', () => '+¥512.00'],
])(
  'a payment at another till shows in the open %s of the wallet',
  async (_what, page, read, shown) => {
    measurePages();
    await openTestShop();
    const session = sessionOf('13800000001');
    const wallet = walletOf(session.shopId, session)?.id ?? 0;
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
    await renderPages(page);
    await screen.findByText(read);
    const { id } = insert('sale', { form: {} }, session);
    post(id, '2026-12-30', [{ what: 'account', a: wallet, num: 512 }]);
    act(() => {
      vi.advanceTimersByTime(15_000);
    });
    expect(await screen.findByText(shown(total('account', wallet)))).toBeTruthy();
  },
);
