// @vitest-environment jsdom
import { cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { callAs } from '../../../server/call';
import { sendingForm } from '../../../server/chain/sendingForm';
import { asUpstream, buyerAt, upstreamsOf } from '../../../server/chain/upstreams';
import { publicGatewayKey } from '../../../server/core/people/gatewayKey';
import type { Session } from '../../../server/core/people/session';
import { records } from '../../../server/core/records/record';
import { ask, openTestShop } from '../../bill/testShop';
import { ChainDistBillDetailScreen } from '../../chain/stockIn/ChainDistBillDetailScreen';
import { WrStockInDetailsScreen } from '../../chain/stockIn/WrStockInDetailsScreen';
import { AppConfig } from '../../core/AppConfig';
import { t } from '../../core/texts/i18n';
import { followDeliveries } from '../../message/chainPages';
import { renderPages } from '../../navigation/renderPages';
import { ElectronDetail } from './ElectronDetail';

const shop: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

beforeAll(() => {
  AppConfig.gatewayKey = publicGatewayKey();
  return openTestShop();
});
afterEach(cleanup);

/** The linked wholesaler sells the shop some pieces of his first goods, or changes how many. */
function send(num: number, main = {}) {
  const [link] = upstreamsOf(shop, 'link');
  const there = asUpstream(link, shop);
  const [sku] = records('dres_style_detail', {}, there);
  const form = sendingForm([[sku, num]], buyerAt(link, shop), there, main);
  const { msg, data } = callAs(there, 'vx-rofa-saveBill', form);
  expect(msg).toBe('');
  return { id: data.val as number, ver: data.ver as number, totalMoney: form.main.totalMoney };
}

test('what a wholesaler has changed of goods that came in by his receipt is taken over from there', async () => {
  const { id: billId, ver, totalMoney } = send(5);
  const bill = ask('vx-rofa-loadScanPreData', { billId });
  ask('vx-rofa-commitScanData', { ...bill, totalMoney });
  const pages = await renderPages({
    Start: null,
    ElectronDetail,
    WrStockInDetailsScreen,
    ChainDistBillDetailScreen,
  });
  pages.navigate('ElectronDetail', { billId });
  await screen.findByText(t('ticketStored'));
  expect(screen.queryByText(t('seeCorrection'))).toBeNull();

  send(4, { id: billId, ver });
  // The page hears of it by the message.
  followDeliveries('chainLinkEditDistBill');
  fireEvent.click(await screen.findByText(t('seeCorrection')));
  fireEvent.click(await screen.findByText(t('scanStorageContinueStorage')));
  await screen.findByText(t('goInStock'));
});
