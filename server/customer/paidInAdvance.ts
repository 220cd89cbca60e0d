import type { SaleForm } from '../../src/bill/saleForm';
import { saveBill } from '../bill/bill';
import { isStored } from '../bill/billMoney';
import type { BillKind } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { type Handler, refuse, refuseEnded, type Session } from '../core/people/session';
import { amount, CENT, moneyOf } from '../core/records/amounts';
import { isOwnSave } from '../core/records/once';
import { dateText, find, type Rec } from '../core/records/record';

/**
 * The form of a bill that sells a card or a rank: paid to the cent, and with nothing but what `sold` says
 * of it. Only who has just saved it without hearing of it can still change it.
 */
export function soldInAdvance(
  kind: BillKind,
  form: SaleForm,
  sold: { price: number },
  session: Session,
): SaleForm {
  const { id, ver, hashKey, shopId, compId, ownerId, rem } = form.main;
  if (!Number(compId)) refuse('请选择客户');
  const old = find(kind, id, session);
  if (old && !isOwnSave(form, old.id, session)) refuseEnded('单据已保存，不能修改');
  const payways = (form.payways ?? []).filter(({ money }) => amount(money) !== 0);
  if (payways.some((way) => isStored(way) || amount(way.money) < 0)) refuse('支付方式有误');
  const paid = moneyOf(payways);
  if (Math.abs(paid - sold.price) > CENT) refuse(`应收${sold.price}元，实收${paid}元，请核对`);
  const main = {
    id,
    ver,
    hashKey,
    shopId,
    compId,
    ownerId,
    rem: String(rem ?? '').slice(0, 200),
    ...sold,
    totalMoney: sold.price,
    proDate: dateText(),
  };
  return { isPend: 0, main, details: [], payways, fin: { balance: 0 } } as unknown as SaleForm;
}

export const priceDue = ({ main }: { main: Partial<Rec<'timesCard' | 'svipBill'>> }) => ({
  due: amount(main.price),
});

/** Sells one: the key of its save is written in two ways. */
export const sellInAdvance =
  (kind: 'timesCard' | 'svipBill'): Handler<{ main?: Fields<'hashKey' | 'hashkey'> }> =>
  ({ main = {}, ...form }, session) => {
    const hashKey = main.hashKey || main.hashkey;
    return saveBill(kind)({ ...form, isPend: 0, main: { ...main, hashKey } }, session);
  };
