import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { publicGatewayKey } from '../../server/core/people/gatewayKey';
import { ask, openTestShop } from '../bill/testShop';
import { AppConfig } from '../core/AppConfig';
import { navigationRef } from '../navigation/navigationRef';
import type { ReceiptParams } from '../purchase/ticket/ElectronDetailStore';
import type { TicketRow } from '../purchase/ticket/TicketApiSvc';
import type { Message } from './messageApi';
import { PushSaleOrderModal } from './PushSaleOrderModal';
import { showNewReceipt } from './showNewReceipt';

const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
const show = vi.spyOn(PushSaleOrderModal, 'show').mockResolvedValue();
let receipts: TicketRow[];

beforeAll(async () => {
  AppConfig.gatewayKey = publicGatewayKey();
  await openTestShop();
  receipts = ask('vx-rofa-ticketBrief-list', { ignoreTicketAlbum: 1 }).rows;
});
beforeEach(() => vi.clearAllMocks());

async function receiptOf(isMeant: (row: TicketRow) => boolean) {
  const { sn, epid, billId } = receipts.find(isMeant) as TicketRow;
  await showNewReceipt('', { sn, epid, billId });
  return { receipt: { sn, epid, billId }, shown: show.mock.calls[0] };
}

test('a new receipt leads to its details, and its goods into stock', async () => {
  const { receipt, shown } = await receiptOf(
    (row) => row.doneFlag === 0 && Number(row.totalNum) > 0,
  );
  const [order, putInStock, showDetails] = shown;
  expect(order.takeIn).toBe('goInStock');
  showDetails();
  expect(navigate).toHaveBeenLastCalledWith('ElectronDetail', receipt);
  putInStock();
  expect(navigate).toHaveBeenLastCalledWith('ScanStorageScreen', {
    param: expect.objectContaining({ sn: receipt.sn, billid: receipt.billId }),
  });
});

test('what is in stock already isn’t offered to be put there', async () => {
  const { shown } = await receiptOf((row) => row.doneFlag === 1);
  expect(shown[0].takeIn).toBe(undefined);
});

test('goods that go back count below 0, as their lines do', async () => {
  const messages: Message[] = ask('vx-rofa-message-findMsgList', { tagOne: 'ticketBrief' }).rows;
  await showNewReceipt(
    '',
    messages.find(({ content }) => content.includes('-'))?.body as ReceiptParams,
  );
  const [{ takeIn, figures, rows }] = show.mock.calls[0];
  expect(takeIn).toBe('sendGoodsBack');
  const num = rows.reduce((sum, row) => sum + Number(row[3]), 0);
  expect([figures[1].value, figures[2].value]).toEqual([String(num), expect.stringMatching(/^-/)]);
});
