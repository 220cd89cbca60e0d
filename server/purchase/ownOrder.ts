import { DictType } from '../../src/db/DictType';
import type { WholesaleBill } from '../chain/wholesale';
import type { Bill } from '../core/billKinds';
import type { Fields, NamedSku } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { run } from '../core/records/db';
import { find, records, update } from '../core/records/record';
import { askToBringBack } from '../goods/deletedGoods';
import { noteDelivery, ORDER, orderLines } from '../orders/deliveries';
import { bookedReceipt } from './receipts';
import { comingPieces, type SuppliedStyle } from './supplierGoods';

/**
 * The shop's own order of what a supplier sends now, as long as somebody waits for its goods here: it had noted the one
 * for which he delivers.
 */
export function ownOrderOf({ orderId }: WholesaleBill, session: Session) {
  const noted = orderId ? bookedReceipt(orderId, session) : undefined;
  const order = find('purchaseOrder', noted?.id, session) as Bill | undefined;
  const isAwaited = order?.flag === 1 && order.doneFlag !== ORDER.closed;
  return isAwaited && order.shopId === session.shopId ? order : undefined;
}

/** Pieces that somebody has stored by the order already, and that would come into stock once more. */
function storedTwice(order: Bill, lines: (NamedSku & { num: number })[]) {
  const coming = ({ tenantSpuId, colorId, sizeId }: ReturnType<typeof orderLines>[number]) =>
    sum(
      lines
        .filter((line) => line.tenantSpuId === tenantSpuId)
        .filter((line) => line.colorId === colorId && line.sizeId === sizeId)
        .map(({ num }) => num),
    );
  const twice = orderLines(order.id).map((line) =>
    Math.min(line.deliverNum, Math.max(0, sum([coming(line), line.deliverNum, -line.num]))),
  );
  const pieces = sum(twice);
  return pieces ? [`订单${order.billNo}已有${pieces}件入库，保存后将再次入库`] : [];
}

/** The colours and sizes of what comes that somebody has stopped. */
function stoppedSpecs(styles: SuppliedStyle[], session: Session) {
  const coming = styles
    .flatMap(({ colorSizeDetails }) => colorSizeDetails)
    .filter(({ num }) => amount(num) > 0);
  return (['colorId', 'sizeId'] as const).flatMap((field) => {
    const codes = new Set(coming.map((sku) => Number(sku[field])));
    const typeId = field === 'colorId' ? DictType.color : DictType.size;
    const stopped = records('sc_dict', { typeId, flag: 0 }, session);
    return stopped.filter(({ codeValue }) => codes.has(Number(codeValue)));
  });
}

/** Whoever takes a supplier's goods in hears first what he may not expect of them. */
export function askBeforeStoring(
  styles: SuppliedStyle[],
  order: Bill | undefined,
  form: Fields<'consent'>,
  session: Session,
  labelled: string[] = [],
) {
  const coming = comingPieces(styles, session);
  const stopped = stoppedSpecs(styles, session);
  const warnings = [
    ...(order ? storedTwice(order, coming) : []),
    ...stopped.map(({ codeName }) => `“${codeName}”已停用，保存后将恢复使用`),
    ...labelled,
  ];
  const ids = coming.filter(({ num }) => num > 0).map(({ tenantSpuId }) => tenantSpuId);
  askToBringBack(ids, form, session, warnings);
  for (const { id } of stopped) update('sc_dict', id, { flag: 1 }, session);
}

/** What a supplier has sent for an order counts there, be it more or less than was ordered. */
export function countForOrder({ id, partnerBillId, relBillId }: Bill, session: Session) {
  if (!partnerBillId || !find('purchaseOrder', relBillId, session)) return;
  run(
    `UPDATE line SET relId = ifnull((SELECT min(ordered.id) FROM line ordered
       WHERE ordered.bill = ?2 AND ordered.tenantSpuId = line.tenantSpuId
       AND ordered.colorId = line.colorId AND ordered.sizeId = line.sizeId), 0)
     WHERE bill = ?1 AND num > 0`,
    id,
    relBillId,
  );
  noteDelivery('purchaseOrder', relBillId, session);
}
