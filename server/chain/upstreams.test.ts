/*
 * Checks how a shop is joined to an upstream and parted from it, in the books of both sides. The
 * first test joins and leaves a chain's head office directly; the second lets a wholesaler stop a
 * customer and take him back by a connection code. Both work on one test shop, so the second
 * starts from what the first has left.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { callAs } from '../call';
import type { Session } from '../core/people/session';
import { records } from '../core/records/record';
import { closeTestShop, openTestShop } from '../testShop';
import { connectIds } from './connecting';
import { type Supplying, supplyingUnits } from './membership';
import { joinUpstream, leaveUpstream, upstreamsOf } from './upstreams';

const at = (shopId: number): Session => ({
  id: '',
  unitId: 1,
  shopId,
  userId: 101,
  isBoss: true,
  origin: '',
});

beforeAll(() => openTestShop());
afterAll(closeTestShop);

it('an upstream is one of the suppliers, knows the joined shops and nobody else', () => {
  // At the start, shop 11 is below a head office and shop 12 below nobody.
  const [office] = upstreamsOf(at(11), 'chain');
  expect(upstreamsOf(at(12))).toEqual([]);
  expect(records('sc_org_supp', { targetSn: office.upUniCode }, at(11))).toHaveLength(1);

  joinUpstream('chain', office.upUnitId, [11, 12], at(11));
  const [joined] = upstreamsOf(at(12), 'chain');
  // The same id and supplier show that joining again widens the existing record instead of adding
  // one.
  expect(joined).toMatchObject({ id: office.id, suppId: office.suppId, shopIds: [11, 12] });
  const buyers = records('sc_user_cust', { buyerUnitId: 1 }, { ...at(0), unitId: office.upUnitId });
  expect(buyers.map(({ buyerShopId }) => buyerShopId)).toEqual([11, 12]);

  // Only the caller's shop 11 leaves.
  leaveUpstream(joined, at(11));
  expect(upstreamsOf(at(11), 'chain')).toEqual([]);
});

it('a wholesaler who stops a customer supplies it no longer, until it gets a new code of his', () => {
  const [{ upUnitId, chainOrgId }] = upstreamsOf(at(11), 'link');
  const there = { ...at(chainOrgId), unitId: upUnitId };
  const wholesaler = { ...there, userId: records('hr_staff', {}, there)[0].id };
  const upstream = supplyingUnits().find(({ id }) => id === upUnitId) as Supplying;
  const code = () => connectIds({ unitId: upUnitId, shopId: chainOrgId }, upstream, wholesaler);
  // Made before the stop, because the test needs a code that the stop makes invalid.
  const former = code();
  const buyer = () => records('sc_user_cust', { buyerUnitId: 1, buyerShopId: 11 }, wholesaler)[0];
  const stop = { id: buyer().id };
  // The first request is answered with a text to be agreed to; sent back as consent, it lets the
  // second go through.
  const { msg: consent } = callAs(wholesaler, 'vx-mdm-user-cust-disable', stop);
  expect(callAs(wholesaler, 'vx-mdm-user-cust-disable', { ...stop, consent }).msg).toBe('');

  expect(upstreamsOf(at(11), 'link')).toEqual([]);
  expect(records('message', { userId: 101, title: '批零连接已解除' }, at(11))).toHaveLength(1);
  expect(callAs(at(11), 'vx-rofa-chain-invite-connect', former).msg).toBe('连接码无效');

  expect(callAs(at(11), 'vx-rofa-chain-invite-connect', code()).msg).toBe('');
  // The customer who was stopped is in force again.
  expect([upstreamsOf(at(11), 'link').length, buyer().flag]).toEqual([1, 1]);
});
