/*
 * Checks that a receiver who has passed goods on is asked before sending back more than he has
 * left. The same steps run for a shop of the same business and for another business, which differ
 * in their methods and in whose record of the transfer is used.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { NEEDS_CONSENT } from '../../../src/bill/saveRefusals';
import { total } from '../../core/records/ledger';
import { records } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const SENDER = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

beforeAll(() => openTestShop());
afterAll(closeTestShop);

test.each([
  {
    who: 'another shop',
    place: { unitId: 1, shopId: 12 },
    send: 'vx-rofa-saveTransfersBill',
    takeIn: 'vx-inv-move-in-bill-receive',
    sendBack: 'vx-inv-move-in-bill-cancel',
  },
  {
    who: 'another business',
    place: { unitId: 2, shopId: 21 },
    send: 'vx-inv-chain-move-out-bill-save',
    takeIn: 'vx-inv-chain-move-bill-confirm',
    sendBack: 'vx-inv-chain-move-bill-revoke',
  },
])('$who hears that it no longer has all that it sends back', (given) => {
  const { place, send, takeIn, sendBack } = given;
  const [sender, receiver] = [logIn(), logIn()];
  sender.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: 11 });
  receiver.ask('vx-mdm-rofa-change-unit', place);
  const [{ tenantSpuId, colorId, sizeId }] = records('dres_style_detail', {}, SENDER);
  const goods = [{ tenantSpuId, colorId, sizeId, commitNum: 3 }];
  const { val } = sender.ask(send, { otherShopId: place.shopId, billDetails: goods });
  const [twin] = records('chainTransfer', { id: val }, SENDER);
  // Between businesses the receiver's record has an id of its own; between shops both use the same
  // one.
  const id = twin?.twinId ?? val;
  receiver.ask(takeIn, { id });

  const there = { ...SENDER, ...place };
  const [{ billDetails }] = records(twin ? 'chainTransfer' : 'transfer', { id }, there);
  const [line] = billDetails as typeof goods;
  const stock = () => total('stock', place.shopId, line.tenantSpuId, line.colorId, line.sizeId);
  // Sends on all but two pieces, so giving back the three that came would leave -1.
  const goesOn = { otherShopId: 11, billDetails: [{ ...line, commitNum: stock() - 2 }] };
  receiver.ask(send, goesOn);
  // Uses post, because the refusal itself is looked at.
  const asked = receiver.post(sendBack, { id });
  expect([asked.code, asked.msg]).toEqual([
    NEEDS_CONSENT,
    expect.stringMatching(/^.+库存将变为-1件\n是否继续？$/),
  ]);
  // The question alone has moved nothing.
  expect(stock()).toBe(2);
  // The consent repeats the text of the question word for word.
  receiver.ask(sendBack, { id, consent: asked.msg });
  expect(stock()).toBe(-1);
});
