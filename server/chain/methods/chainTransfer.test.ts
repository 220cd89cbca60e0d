import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form, Session } from '../../core/people/session';
import { total } from '../../core/records/ledger';
import { dateText, records, update } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const at = (unitId: number, shopId: number): Session => ({
  id: '',
  unitId,
  shopId,
  userId: 101,
  isBoss: true,
  origin: '',
});

beforeAll(() => {
  openTestShop();
});
afterAll(closeTestShop);

test('what another business sends back is marked for its sender, who has it again with one step', () => {
  const workIn = (unitId: number, shopId: number) => {
    const person = logIn();
    person.ask('vx-mdm-rofa-change-unit', { unitId, shopId });
    return person;
  };
  const [sender, receiver] = [workIn(1, 11), workIn(2, 21)];
  const [{ tenantSpuId, colorId, sizeId }] = records('dres_style_detail', {}, at(1, 11));
  const goods = { otherShopId: 21, billDetails: [{ tenantSpuId, colorId, sizeId, commitNum: 3 }] };
  const own = () => total('stock', 11, tenantSpuId, colorId, sizeId);
  const before = own();
  const { val: id } = sender.ask('vx-inv-chain-move-out-bill-save', goods);
  const [{ twinId, billDetails }] = records('chainTransfer', { id }, at(1, 11));
  const [line] = records('chainTransfer', { id: twinId }, at(2, 21))[0].billDetails as Form[];
  const theirs = () => total('stock', 21, line.tenantSpuId, line.colorId, line.sizeId);
  expect(billDetails).toHaveLength(1);
  const { details } = sender.ask('vx-inv-chain-move-bill-detail', { id });
  expect(details).toEqual([expect.objectContaining({ discount: 1 })]);
  const there = theirs();

  const isMarked = (who = sender, inOutType = 1, bill = id) =>
    who
      .ask('vx-inv-chain-move-bill-list', { inOutType, flag: 1 })
      .rows.find((row: Form) => row.id === bill).isSentBack;
  const sendBack = () => {
    receiver.ask('vx-inv-chain-move-bill-confirm', { id: twinId });
    expect([own(), theirs(), isMarked()]).toEqual([before - 3, there + 3, false]);
    receiver.ask('vx-inv-chain-move-bill-revoke', { id: twinId });
    expect([own(), theirs(), isMarked()]).toEqual([before - 3, there, true]);
  };
  expect(isMarked()).toBe(false);
  sendBack();
  expect(isMarked(receiver, 2, twinId)).toBe(false);
  const stateFor = (who: typeof sender, bill: number) =>
    who.ask('vx-inv-chain-move-bill-detail', { id: bill }).vxCaption.inOutFlag;
  expect([stateFor(sender, id), stateFor(receiver, twinId)]).toEqual([
    '对方已退回，作废后货品回到库存',
    '待入库',
  ]);
  expect(records('message', { tagOne: 'chainMoveBill' }, at(1, 11)).at(-1)).toMatchObject({
    title: '调拨被退回',
    body: { billId: id },
  });

  // Changed, it goes out once more.
  sender.ask('vx-inv-chain-move-bill-edit', { id, ...goods });
  expect(isMarked()).toBe(false);
  sendBack();
  sender.ask('vx-inv-chain-move-bill-cancel', { id });
  expect([own(), theirs()]).toEqual([before, there]);
  expect(records('message', { tagOne: 'chainMoveBill' }, at(2, 21)).at(-1)).toMatchObject({
    title: '调拨单已撤回',
    body: { billId: twinId },
  });
});

test('what another business sends is found there, though its colour was taken off the goods meanwhile', () => {
  const person = logIn();
  const [{ tenantSpuId, colorId, sizeId }] = records('dres_style_detail', {}, at(1, 11));
  const billDetails = [{ tenantSpuId, colorId, sizeId, commitNum: 100 }];
  const form = { otherShopId: 21, billDetails };
  const { val: id } = person.ask('vx-inv-chain-move-out-bill-save', form);
  const [{ twinId }] = records('chainTransfer', { id }, at(1, 11));
  const [{ billDetails: theirs }] = records('chainTransfer', { id: twinId }, at(2, 21));
  const [line] = theirs as Form[];
  update('dres_style', line.tenantSpuId, { colorIds: '' }, at(2, 21));
  person.ask('vx-mdm-rofa-change-unit', { unitId: 2, shopId: 21 });
  person.ask('vx-inv-chain-move-bill-confirm', { id: twinId });
  const [style] = records('dres_style', { id: line.tenantSpuId }, at(2, 21));
  expect(style.colorIds).toBe(`${line.colorId}`);
});

test('transfers and requests of a shop of another business are found by the name that they show', () => {
  const [{ id: tenantSpuId }] = records('dres_style', {}, at(1, 11));
  const [sku] = records('dres_style_detail', { tenantSpuId }, at(1, 11));
  const { ask } = logIn();
  const line = { ...sku, id: undefined, num: 1, commitNum: 1 };
  ask('vx-inv-chain-move-out-bill-save', { otherShopId: 21, billDetails: [line] });
  const asked = { targetShopId: 21, chainUnitId: 2, proDate: dateText() };
  const details = [{ ...line, spuId: tenantSpuId }];
  ask('vx-inv-chain-move-ask-bill-save', { ...asked, details });
  update('shop', 21, { name: '湖滨新店' }, at(2, 21));
  const find = (list: string, form: Form) => ask(list, { ...form, searchToken: '湖滨新' }).rows;
  const [sent] = find('vx-inv-chain-move-bill-list', { inOutType: 1 });
  const [request] = find('vx-inv-chain-move-ask-bill-list', { type: 1 });
  expect([sent?.inShopName, request?.targetShopName]).toEqual(['湖滨新店', '湖滨新店']);
});

test('another dress is no dress that was sent, though both are called so', () => {
  const person = logIn();
  const add = (code: string) => {
    const spuCommonDto = { name: '连衣裙', code, colorIds: '1', sizeIds: '8', stdprice1: 100 };
    return person.ask('vx-dres-saveGoods', { spuCommonDto }).val;
  };
  const work = (unitId: number, shopId: number) =>
    person.ask('vx-mdm-rofa-change-unit', { unitId, shopId });
  work(2, 21);
  const theirs = ['B1', 'B2'].map(add);
  work(1, 11);
  const send = (tenantSpuId: number) =>
    person.post('vx-inv-chain-move-out-bill-save', {
      otherShopId: 21,
      billDetails: [{ tenantSpuId, colorId: 1, sizeId: 8, commitNum: 3 }],
    });
  const [other, same] = ['A1', 'B2'].map(add);
  const { ids } = person.ask('vx-inv-chain-move-styles', { shopId: 21 });
  expect([other, same].map((style) => ids.includes(style))).toEqual([false, true]);
  expect(send(other).msg).toContain('A1');
  const { val: id } = send(same).data as Form;
  const [{ twinId }] = records('chainTransfer', { id }, at(1, 11));
  const [{ billDetails }] = records('chainTransfer', { id: twinId }, at(2, 21));
  expect((billDetails as Form[]).map(({ tenantSpuId }) => tenantSpuId)).toEqual([theirs[1]]);
});
