import { Features } from '../../../src/core/rights/Features';
import { saveCsv } from '../../core/documents/files';
import { allow } from '../../core/people/rights';
import { type Form, type Handler, refuse, type Session } from '../../core/people/session';
import { amount } from '../../core/records/amounts';
import { once } from '../../core/records/once';
import { find, get, insert, type Rec, records, update } from '../../core/records/record';

/** The bills whose goods are counted before they are taken in, and the shop that gets them. */
const KINDS: Record<
  string,
  { kind: 'transfer' | 'chainTransfer'; receiver: 'otherShopId' | 'inShopId' }
> = {
  transfers: { kind: 'transfer', receiver: 'otherShopId' },
  chainTransfers: { kind: 'chainTransfer', receiver: 'inShopId' },
};

function checkBill({ billId, billType }: Form, session: Session): Rec {
  const { kind, receiver } = KINDS[String(billType)] ?? refuse('单据类型不正确');
  const bill = get(kind, billId, session);
  return bill[receiver] === session.shopId ? bill : refuse('请切换到对应门店后再操作');
}

const countsOf = ({ billId, billType }: Form, session: Session) =>
  records('verifyGoods', { billId: Number(billId), billType: String(billType) }, session);

const listCounts: Handler = (form, session) => {
  checkBill(form, session);
  const counts = countsOf(form, session);
  return { rows: counts.map(({ barcode, scanNum }) => ({ barcode, scanNum })) };
};

/** One count for each barcode of a bill: the newest. */
const saveCounts: Handler = ({ list }, session) => {
  const [first] = list as Form[];
  if (!first) refuse('请录入货品数量');
  const { id: billId } = checkBill(first, session);
  const known = new Map(countsOf(first, session).map((one) => [one.barcode, one]));
  for (const { barcode, scanNum } of list as Form[]) {
    const num = amount(scanNum);
    if (!(num >= 0)) refuse('数量不正确');
    const old = known.get(String(barcode));
    const fields = {
      billId,
      billType: String(first.billType),
      barcode: String(barcode),
      scanNum: num,
    };
    if (old) update('verifyGoods', old.id, fields, session);
    else insert('verifyGoods', fields, session);
  }
  return { val: billId };
};

const exportCounts: Handler = (form, session) => {
  const { billNo } = checkBill(form, session);
  const rows = countsOf(form, session).map(({ barcode, scanNum }) => {
    const [sku] = records('dres_style_detail', { barcode }, session);
    const style = sku && find('dres_style', sku.tenantSpuId, session);
    return { barcode, scanNum, code: style?.code, name: style?.name };
  });
  const columns = [
    { field: 'barcode', title: '条码' },
    { field: 'code', title: '款号' },
    { field: 'name', title: '名称' },
    { field: 'scanNum', title: '验货数量' },
  ];
  return { val: saveCsv({ title: `${billNo}验货`, columns, rows }, session) };
};

const { in: takeIn } = Features.transferIn;

export default {
  'vx-dres-getVerifyGoods': allow(takeIn, listCounts),
  'vx-dres-saveVerifyGoods': allow(takeIn, once(saveCounts)),
  'vx-dres-exportVerifyGoods': allow(takeIn, exportCounts),
} satisfies Record<string, Handler>;
