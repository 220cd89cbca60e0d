import { afterAll, beforeAll, expect, test } from 'vitest';
import { total } from '../../core/records/ledger';
import { records } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const SENDER = 11;

beforeAll(() => openTestShop());
afterAll(closeTestShop);

test.each([
  [
    'another shop',
    { unitId: 1, shopId: 12 },
    'vx-rofa-saveTransfersBill',
    'vx-inv-move-in-bill-receive',
    'vx-inv-move-in-bill-cancel',
  ],
  [
    'another business',
    { unitId: 2, shopId: 21 },
    'vx-inv-chain-move-out-bill-save',
    'vx-inv-chain-move-bill-confirm',
    'vx-inv-chain-move-bill-revoke',
  ],
])('%s sends nothing back that it no longer has', (_who, place, send, takeIn, sendBack) => {
  const [sender, receiver] = [logIn(), logIn()];
  sender.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: SENDER });
  receiver.ask('vx-mdm-rofa-change-unit', place);
  const session = { ...place, id: '', userId: 101, isBoss: true, origin: '' };
  const [sku] = records('dres_style_detail', {}, { ...session, unitId: 1, shopId: SENDER });
  const { tenantSpuId, colorId, sizeId } = sku;
  const goods = [{ tenantSpuId, colorId, sizeId, commitNum: 3 }];
  const { val } = sender.ask(send, { otherShopId: place.shopId, billDetails: goods });
  const [{ twinId } = { twinId: undefined }] = records('chainTransfer', { id: val }, { ...session, unitId: 1 });
  const id = twinId ?? val;
  receiver.ask(takeIn, { id });

  const kind = twinId ? 'chainTransfer' : 'transfer';
  const [line] = records(kind, { id }, session)[0].billDetails as typeof goods;
  const stock = () => total('stock', place.shopId, line.tenantSpuId, line.colorId, line.sizeId);
  const left = stock() - 2;
  const moved = { otherShopId: SENDER, billDetails: [{ ...line, commitNum: left }] };
  const { val: onward } = receiver.ask(send, moved);
  expect(receiver.post(sendBack, { id }).msg).toMatch(/.+库存不足/);
  expect(stock()).toBe(2);
  receiver.ask(twinId ? 'vx-inv-chain-move-bill-cancel' : 'vx-inv-move-out-bill-cancel', { id: onward });
  receiver.ask(sendBack, { id });
  expect(stock()).toBe(left - 1);
});
