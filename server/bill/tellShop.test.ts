/*
 * Lets one login send, change, withdraw or send back transfers and requests through the endpoints,
 * then reads the message records written for somebody in the other shop. Receiver and sender are
 * separate logins, and sessions built by hand read records directly. The first test follows a bill
 * through three requests, the second follows goods on their way back, and the third repeats a
 * sending to see messages merge. The test shop is opened once, so messages pile up from test to
 * test and the order of the tests matters.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TransfersTypes } from '../../src/bill/history/transfers/TransfersTypes';
import type { Form, Session } from '../core/people/session';
import { find, get, records, update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const at = (unitId: number, shopId: number): Session => ({
  id: '',
  unitId,
  shopId,
  userId: 101,
  isBoss: true,
  origin: '',
});

beforeAll(() => openTestShop());
afterAll(closeTestShop);

const MANAGER = 102;
const OTHER_BOSS = 201;
/**
 * Titles stand in the order of the requests: made, changed, withdrawn. A case has to use this very
 * array and not a copy, since the direction of the goods is chosen by comparing with it.
 */
const SENT = ['调拨待收货', '调拨单已修改', '调拨单已撤回'];
const ASKED = ['新的要货单', '要货单已修改', '要货单已撤回'];

/**
 * Without a change of its own, a case sends its save request again with the id of the bill.
 */
interface Case {
  tagOne: string;
  save: string;
  change?: string;
  withdraw: string;
  to: Form;
  reader: number;
  titles: string[];
  /** Opens what the message is about. */
  read: string;
}

/**
 * The target shop stands under two names, so that one form serves the four save requests. Shop 12
 * belongs to the sender's unit, shop 21 to unit 2.
 */
const own = { to: { otherShopId: 12, targetShopId: 12 }, reader: MANAGER };
const chain = { to: { otherShopId: 21, targetShopId: 21 }, reader: OTHER_BOSS };

test.each<[string, Case]>([
  [
    'goods on their way to it',
    {
      ...own,
      tagOne: '3700',
      save: 'vx-rofa-saveTransfersBill',
      withdraw: 'vx-inv-move-out-bill-cancel',
      read: 'vx-inv-move-out-bill-getBeanById',
      titles: SENT,
    },
  ],
  [
    'goods that another shop wants of it',
    {
      ...own,
      tagOne: '3900',
      save: 'vx-inv-askBill-saveBill',
      withdraw: 'vx-inv-askBill-delete',
      read: 'vx-inv-askBill-getBillDetail',
      titles: ASKED,
    },
  ],
  [
    'goods on their way from another business',
    {
      ...chain,
      tagOne: 'chainMoveBill',
      save: 'vx-inv-chain-move-out-bill-save',
      change: 'vx-inv-chain-move-bill-edit',
      withdraw: 'vx-inv-chain-move-bill-cancel',
      read: 'vx-inv-chain-move-bill-detail',
      titles: SENT,
    },
  ],
  [
    'goods that another business wants of it',
    {
      ...chain,
      tagOne: 'chainMoveOutAskCreated',
      save: 'vx-inv-chain-move-ask-bill-save',
      withdraw: 'vx-inv-chain-move-ask-cancel',
      read: 'vx-inv-chain-move-ask-bill-detail',
      titles: ASKED,
    },
  ],
])('a shop hears of %s, and what becomes of them', (_what, given) => {
  const { tagOne, save, change = save, withdraw, to, reader, titles, read } = given;
  const sender = logIn();
  const receiver = logIn(reader === MANAGER ? '13800000002' : undefined);
  const [unitId, shopId, name] =
    reader === MANAGER ? ([1, 12, '万象城店'] as const) : ([2, 21, '解放街店'] as const);
  receiver.ask('vx-mdm-rofa-change-unit', { unitId, shopId });
  const [sku] = records('dres_style_detail', {}, at(1, 11));
  const { tenantSpuId, colorId, sizeId } = sku;
  const pieces = (num: number) => {
    const lines = [{ tenantSpuId, spuId: tenantSpuId, colorId, sizeId, num, commitNum: num }];
    return { ...to, billDetails: lines, details: lines };
  };
  const { val: id } = sender.ask(save, pieces(3));
  sender.ask(change, { id, ...pieces(2) });
  sender.ask(withdraw, { id });

  // The full list for this tag and reader is compared, so news left under both by an earlier test
  // would break it.
  const told = records('message', { tagOne, userId: reader }, at(unitId, shopId));
  // A name is another business's own words.
  const { name: business } = get('unit', 1, at(1, 11));
  // A shop of the same unit goes by its bare name, while one of another unit is quoted together
  // with the name of its business.
  const ours = unitId === 1 ? '人民路店' : `“${business}人民路店”`;
  // The arrow follows the goods, not the request: a shop that is asked for goods stands first.
  const way = (titles === SENT ? [ours, name] : [name, ours]).join(' → ');
  // The first form says 3 pieces and the second 2; withdrawing repeats the 2. Differing titles
  // keep the three messages apart, even between units, where unread ones can merge.
  expect(told.map(({ title, content }) => [title, content])).toEqual([
    [titles[0], `${way}：3件`],
    [titles[1], `${way}：2件`],
    [titles[2], `${way}：2件`],
  ]);
  // Across units the receiver's bill has its own id, so the numbers of the bills are compared.
  for (const { body } of told) {
    const { billNo } = receiver.ask(read, { id: body.billId ?? body.askBillId });
    expect(billNo).toBe(sender.ask(read, { id }).billNo);
  }
  // Who did it knows.
  expect(records('message', { tagOne, userId: 101 }, at(1, 11))).toEqual([]);
});

test.each([
  [
    'refuses goods',
    12,
    'vx-rofa-saveTransfersBill',
    ['vx-inv-move-prein-bill-cancel'],
    '调拨被拒收',
  ],
  [
    'sends goods back',
    12,
    'vx-rofa-saveTransfersBill',
    ['vx-inv-move-in-bill-receive', 'vx-inv-move-in-bill-cancel'],
    '调拨被退回',
  ],
  [
    'of another business sends goods back',
    21,
    'vx-inv-chain-move-out-bill-save',
    ['vx-inv-chain-move-bill-confirm', 'vx-inv-chain-move-bill-revoke'],
    '调拨被退回',
  ],
])('the sender hears of a shop that %s, and sees it on his own side', (...given) => {
  const [, otherShopId, save, steps, title] = given;
  // Roles are swapped here: the manager sends and the default login receives, because within a
  // unit nobody is told of his own refusal or return.
  const sender = logIn('13800000002');
  sender.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: 11 });
  const [sku] = records('dres_style_detail', {}, at(1, 11));
  const { tenantSpuId, colorId, sizeId } = sku;
  const billDetails = [{ tenantSpuId, colorId, sizeId, commitNum: 3 }];
  const { val: id } = sender.ask(save, { otherShopId, billDetails });
  const receiver = logIn();
  const unitId = otherShopId === 21 ? 2 : 1;
  receiver.ask('vx-mdm-rofa-change-unit', { unitId, shopId: otherShopId });
  // Within a unit both shops share the bill's id; across units the sender's record names the
  // receiver's bill as its twin.
  const there = unitId === 1 ? id : records('chainTransfer', { id }, at(1, 11))[0].twinId;
  for (const step of steps) receiver.ask(step, { id: there });
  // Earlier messages to the manager may precede this one, so the last is taken. It carries the
  // sender's own id and the outgoing type, and the way ends at his shop.
  expect(records('message', { userId: MANAGER }, at(1, 11)).at(-1)).toMatchObject({
    title,
    content: expect.stringMatching(/ → 人民路店：3件/),
    body: { billId: id, type: TransfersTypes.OUT },
  });
});

test('what another business sends again and again is one message until it is read', () => {
  const sender = logIn();
  sender.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: 11 });
  const [{ tenantSpuId, colorId, sizeId }] = records('dres_style_detail', {}, at(1, 11));
  const billDetails = [{ tenantSpuId, colorId, sizeId, commitNum: 3 }];
  const send = () =>
    sender.ask('vx-inv-chain-move-out-bill-save', { otherShopId: 21, billDetails });
  const told = () => records('message', { title: '调拨待收货', userId: OTHER_BOSS }, at(2, 21));
  const before = told().length;
  // Unread news of the same title and way would take in the new pieces, so what earlier tests left
  // is marked as read first.
  for (const { id } of told()) update('message', id, { readFlag: 1 }, at(2, 21));
  const [, , { val: last }] = [send(), send(), send()];
  const [message, ...others] = told().slice(before);
  // Three sendings of 3 pieces add up to 9 in one message.
  expect([others, message.content]).toEqual([[], expect.stringMatching(/：9件，共3单$/)]);
  // Merging replaces the bill id too, so the message opens the newest of the three.
  expect(find('chainTransfer', message.body.billId, at(2, 21))?.twinId).toBe(last);
  update('message', message.id, { readFlag: 1 }, at(2, 21));
  send();
  // The merged message is read by now, so the fourth sending starts a second one.
  expect(told()).toHaveLength(before + 2);
});
