/*
 * Lets the receiving shop count the goods of a transfer bill, store the counts by barcode and
 * export them beside the quantities sent. Each handler first passes its form through `checkBill`,
 * so a bill of another type or for another shop is refused before its counts are touched. Saved
 * counts live in `verifyGoods` records, found by bill id and type together. Saving merges new
 * readings into them, and the export joins them to the bill's lines by a shared key.
 */
import { Features } from '../../../src/core/rights/Features';
import { barcodeOf } from '../../chain/wholesale';
import { saveTable } from '../../core/documents/files';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { amount, sum } from '../../core/records/amounts';
import { caption } from '../../core/records/captions';
import { once } from '../../core/records/once';
import { get, insert, type Rec, records, update } from '../../core/records/record';
import { styleOf } from '../../goods/styles';
import { lineKey, type Sku } from '../../stock/openGoods';

/** The bills whose goods are counted before they are taken in, and the shop that gets them. */
const KINDS: Record<
  string,
  { kind: 'transfer' | 'chainTransfer'; receiver: 'otherShopId' | 'inShopId' }
> = {
  transfers: { kind: 'transfer', receiver: 'otherShopId' },
  chainTransfers: { kind: 'chainTransfer', receiver: 'inShopId' },
};

/**
 * An unknown `billType` finds no entry in `KINDS` and is refused before a bill is looked up. The
 * type also decides which field of the bill must equal the session's shop.
 */
function checkBill({ billId, billType }: Fields<'billId' | 'billType'>, session: Session): Rec {
  const { kind, receiver } = KINDS[String(billType)] ?? refuse('单据类型不正确');
  const bill = get(kind, billId, session);
  return bill[receiver] === session.shopId ? bill : refuse('请切换到对应门店后再操作');
}

const countsOf = ({ billId, billType }: Fields<'billId' | 'billType'>, session: Session) =>
  records('verifyGoods', { billId: Number(billId), billType: String(billType) }, session);

const listCounts: HandlerOf<'vx-dres-getVerifyGoods'> = (form, session) => {
  // Called for its refusals alone; the bill itself isn't needed here.
  checkBill(form, session);
  const counts = countsOf(form, session);
  return {
    rows: counts.map(({ barcode, scanNum }) => ({ barcode, scanNum })),
    takesCounts: form.billType === 'transfers',
  };
};

interface Counts {
  /** `beforeNum` is what the device had read when it counted on: what was saved since comes on top. */
  list: Fields<'billId' | 'billType' | 'barcode' | 'scanNum' | 'beforeNum'>[];
}

/** One count for each barcode of a bill: the newest. */
const saveCounts: Handler<Counts> = ({ list }, session) => {
  // The first entry names the bill for the whole list; `billId` and `billType` of later entries
  // aren't read.
  const [first] = list;
  if (!first) refuse('请录入货品数量');
  const { id: billId } = checkBill(first, session);
  const known = new Map(countsOf(first, session).map((one) => [one.barcode, one]));
  for (const { barcode, scanNum, beforeNum } of list) {
    const num = amount(scanNum);
    // Written as a negation so that NaN is refused too, which `num < 0` would let through.
    if (!(num >= 0)) refuse('数量不正确');
    const old = known.get(String(barcode));
    const now = amount(old?.scanNum ?? 0);
    // A device that had read 5 and counted on to 8 while 7 was saved elsewhere gets 7 - 5 = 2 on
    // top, so 10 is stored. Without `beforeNum` the difference is 0 and the new number replaces
    // the old one.
    const since = sum([now, -amount(beforeNum ?? now)]);
    const fields = {
      billId,
      billType: String(first.billType),
      barcode: String(barcode),
      scanNum: Math.max(0, sum([num, since])),
    };
    if (old) update('verifyGoods', old.id, fields, session);
    else insert('verifyGoods', fields, session);
  }
  return { val: billId };
};

interface Piece extends Sku {
  commitNum: number;
}

interface SentGoods {
  barcode: string;
  code?: string;
  name?: string;
  color: string;
  size: string;
  num: number;
}

/** The bill's goods as they are counted: those with one barcode together, the others by colour and size. */
function sentGoods({ billDetails = [] }: Rec, session: Session) {
  const sent = new Map<string, SentGoods>();
  for (const line of billDetails as Piece[]) {
    const { tenantSpuId, colorId, sizeId } = line;
    const barcode = barcodeOf(line);
    // Goods without a barcode fall back to `lineKey`, so the export finds their count only if it
    // was saved under that same text.
    const key = String(barcode || lineKey(line));
    const known = sent.get(key);
    // Changes the object already in the map, so it needs no second `set`.
    if (known) known.num = sum([known.num, amount(line.commitNum)]);
    else {
      const { code, name } = styleOf(tenantSpuId, session) ?? {};
      const color = caption('colorId', colorId, session);
      const size = caption('sizeId', sizeId, session);
      sent.set(key, { barcode, code, name, color, size, num: amount(line.commitNum) });
    }
  }
  return sent;
}

/** All that the bill says was sent, and what of it was found. */
const exportCounts: HandlerOf<'vx-dres-exportVerifyGoods'> = (form, session) => {
  const bill = checkBill(form, session);
  const counts = new Map(
    countsOf(form, session).map(({ barcode, scanNum }) => [barcode, amount(scanNum)]),
  );
  // Rows come from the sent goods alone: a count whose key isn't on the bill gets no row. Sent 10
  // and counted 8 gives -2; goods never counted show 0 and the full shortage.
  const rows = [...sentGoods(bill, session)].map(([key, goods]) => {
    const scanNum = counts.get(key) ?? 0;
    return { ...goods, scanNum, diffNum: sum([scanNum, -goods.num]) };
  });
  const columns = [
    { field: 'barcode', title: '条码' },
    { field: 'code', title: '款号' },
    { field: 'name', title: '名称' },
    { field: 'color', title: '颜色' },
    { field: 'size', title: '尺码' },
    { field: 'num', title: '发货数量' },
    { field: 'scanNum', title: '验货数量' },
    { field: 'diffNum', title: '差异' },
  ];
  return { val: saveTable({ title: `${bill.billNo}验货`, columns, rows }, session) };
};

const { in: takeIn } = Features.transferIn;

/**
 * Saving twice isn't harmless: the reading 8 after 5, sent again once 8 is stored, would add 3 and
 * make 11. Of the three handlers, this one is wrapped in `once`.
 */
export default {
  'vx-dres-getVerifyGoods': allow(takeIn, listCounts),
  'vx-dres-saveVerifyGoods': allow(takeIn, once(saveCounts)),
  'vx-dres-exportVerifyGoods': allow(takeIn, exportCounts),
} satisfies Handlers;
