import { afterAll, beforeAll, expect, it } from 'vitest';
import type { Session } from '../core/people/session';
import { records } from '../core/records/record';
import { closeTestShop, openTestShop } from '../testShop';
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
  const [office] = upstreamsOf(at(11), 'chain');
  expect(upstreamsOf(at(12))).toEqual([]);
  expect(records('sc_org_supp', { targetSn: office.upUniCode }, at(11))).toHaveLength(1);

  joinUpstream('chain', office.upUnitId, [11, 12], at(11));
  const [joined] = upstreamsOf(at(12), 'chain');
  expect(joined).toMatchObject({ id: office.id, suppId: office.suppId, shopIds: [11, 12] });
  const buyers = records('sc_user_cust', { buyerUnitId: 1 }, { ...at(0), unitId: office.upUnitId });
  expect(buyers.map(({ buyerShopId }) => buyerShopId)).toEqual([11, 12]);

  leaveUpstream(joined, at(11));
  expect(upstreamsOf(at(11), 'chain')).toEqual([]);
});
