/*
 * Links business units by a setting that lists the other units, then plays out deliveries and
 * requests between two of them. Goods are picked by barcode and looked up again in the session of
 * whoever sends the call, since each side has its own records for them. A request's bill number
 * leads the answering side to its own incoming record.
 */
import { callAs } from '../call';
import { insert, records } from '../core/records/record';
import type { Unit } from './seedUnit';

/** Two businesses exchange goods: both know the same barcodes. */
export function joinInChain(units: Unit[]) {
  for (const { session } of units) {
    const others = units.filter((unit) => unit.session !== session);
    const value = { units: others.map((unit) => unit.session.unitId) };
    insert('setting', { code: 'chain', value }, session);
  }
}

/** Goods that are on their way between them, and what they ask each other for, open and answered. */
export function seedChain(near: Unit, far: Unit) {
  let number = 0;
  const send = ({ session }: Unit, apiKey: string, form: object) => {
    number += 1;
    // The running number gives each call within one seeding its own hashKey.
    const reply = callAs(session, apiKey, { hashKey: `demo chain ${number}`, ...form });
    if (reply.code !== 0) throw new Error(`${apiKey}: ${reply.msg}`);
    return reply.data;
  };

  const shared = records('dres_style_detail', {}, far.session).slice(-60);
  /** The same goods in each of the businesses. */
  const goods = ({ session }: Unit, nums: number[]) =>
    nums.map((num, index) => {
      // Steps of 8 spread the picks: three quantities take entries 0, 8 and 16 of shared. A
      // barcode unknown to this session throws at the destructuring below.
      const [sku] = records('dres_style_detail', { barcode: shared[index * 8].barcode }, session);
      const { tenantSpuId, colorId, sizeId } = sku;
      return { tenantSpuId, spuId: tenantSpuId, colorId, sizeId, num, commitNum: num };
    });

  const deliver = (from: Unit, to: Unit, nums: number[]) =>
    send(from, 'vx-inv-chain-move-out-bill-save', {
      otherShopId: to.shops[0].id,
      billDetails: goods(from, nums),
    });
  const ask = (who: Unit, whom: Unit, nums: number[]) =>
    send(who, 'vx-inv-chain-move-ask-bill-save', {
      targetShopId: whom.shops[0].id,
      details: goods(who, nums),
    }).billNo;
  const answer = (who: Unit, billNo: string, nums: number[]) => {
    const [{ id, ver }] = records('requisition', { billNo, side: 'in' }, who.session);
    const details = goods(who, nums).map((line) => ({ ...line, actualMoveNum: line.num }));
    send(who, 'vx-inv-chain-move-ask-bill-convertToChainMoveBill', { id, ver, details });
  };

  deliver(far, near, [2, 1, 3]);
  // The inner ask runs first. Both lists start at the same goods, so 3 and 1 asked are answered
  // with 2 and 1.
  answer(near, ask(far, near, [3, 1]), [2, 1]);
  ask(far, near, [1, 2, 2]);
  answer(far, ask(near, far, [2, 2]), [2, 2]);
  ask(near, far, [4]);
}
