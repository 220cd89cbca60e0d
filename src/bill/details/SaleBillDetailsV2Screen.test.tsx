// @vitest-environment jsdom
import { act, cleanup, screen, waitFor } from '@testing-library/react';
import { beforeAll, expect, test, vi } from 'vitest';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { tellMoneyChanged } from '../../customer/pay/tellMoneyChanged';
import { GoodsSvc } from '../../db/GoodsSvc';
import { measurePages } from '../../navigation/measurePages';
import { renderPages } from '../../navigation/renderPages';
import { ask, openTestShop } from '../testShop';
import { SaleBillDetailsV2Screen } from './SaleBillDetailsV2Screen';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

beforeAll(async () => {
  measurePages();
  await openTestShop();
});

test('who comes to correct a sale finds its editor open, and its page below', async () => {
  const [{ spuID, colorID, sizeID }] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  const goods = { tenantSpuId: spuID, colorId: colorID, sizeId: sizeID };
  const { val: billId } = ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: 'wrong', totalMoney: 0 },
    details: [{ ...goods, num: 1, price: 0, realPrice: 0, money: 0 }],
    payways: [],
    fin: {},
  });
  const pages = await renderPages({ List: null, SaleBillDetailsV2Screen, SaleBillEditor: null });
  const current = () => pages.current?.getCurrentRoute()?.name;
  act(() => pages.current?.navigate('SaleBillDetailsV2Screen', { billId, isToCorrect: true }));
  await waitFor(() => expect(current()).toBe('SaleBillEditor'));
  act(() => pages.current?.goBack());
  expect(current()).toBe('SaleBillDetailsV2Screen');
  cleanup();
});

test('a sale is owed nothing any more once its customer has paid on his page', async () => {
  const [{ spuID, colorID, sizeID }] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  const goods = { tenantSpuId: spuID, colorId: colorID, sizeId: sizeID };
  const { val: compId } = ask('vx-mdm-saveCustomer', { userName: '欠款客户' });
  const { val: billId } = ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: 'owed', compId, totalMoney: 90 },
    details: [{ ...goods, num: 1, price: 90, realPrice: 90, money: 90 }],
    payways: [],
    fin: { balance: -90 },
  });
  const pages = await renderPages({ List: null, SaleBillDetailsV2Screen });
  act(() => pages.current?.navigate('SaleBillDetailsV2Screen', { billId }));
  const owed = await screen.findByText(t('owe'));
  const [{ id: accountId }] = stores.accountsStore.availableAccounts;
  ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: 'paid', compId, srcType: 8, totalMoney: 0 },
    details: [],
    payways: [{ typeId: 1, accountId, money: 90, payFlag: 1, tallyType: 1 }],
    fin: {},
  });
  tellMoneyChanged('receipt', compId);
  await waitFor(() => expect(owed.isConnected).toBe(false));
});
