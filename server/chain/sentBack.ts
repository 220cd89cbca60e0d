import { randomUUID } from 'node:crypto';
import { BillRecordType } from '../../src/bill/BillRecordType';
import type { SaleForm } from '../../src/bill/saleForm';
import { cancelBill, saveBill } from '../bill/bill';
import { linesOf } from '../bill/billLines';
import { favorOf, otherCostOf, plainDue } from '../bill/billMoney';
import type { Bill } from '../core/billKinds';
import { type Form, refuse, type Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { caption } from '../core/records/captions';
import { value } from '../core/records/db';
import { find, get, records } from '../core/records/record';
import { styleOf } from '../goods/styles';
import { bookReceipt, reopenReceipt } from '../purchase/receipts';
import { asUpstream, buyerAt, type Upstream, upstreamOfSupplier, upstreamsOf } from './upstreams';
import { salesToBuyer } from './wholesale';

const { WrReturn } = BillRecordType;

const MIXED = -4000;
const OWN_GOODS = -4001;
const OWN_SKUS = -4002;

/** The style of the upstream that the shop's goods came of. */
function originOf(tenantSpuId: unknown, there: Session, session: Session) {
  const { chainSpuId, suppSpuId }: Form = styleOf(tenantSpuId, session) ?? {};
  return [chainSpuId, suppSpuId].find((id) => find('dres_style', id, there));
}

/** The colour and size that the upstream calls the same. */
function skuThere(line: Form, there: Session, session: Session) {
  const tenantSpuId = originOf(line.tenantSpuId, there, session);
  if (!tenantSpuId) return;
  const nameOf = ({ colorId, sizeId }: Form, whose: Session) =>
    [caption('colorId', colorId, whose), caption('sizeId', sizeId, whose)].join(' ').toLowerCase();
  const wanted = nameOf(line, session);
  return records('dres_style_detail', { tenantSpuId, flag: 1 }, there).find(
    (sku) => nameOf(sku, there) === wanted,
  );
}

/** A linked wholesaler takes back only what came from him; `data` says what has to leave the bill. */
export function checkTakenBack({ main = {}, details = [] }: Form, session: Session) {
  const upstream = Number(main.srcType) === WrReturn && upstreamOfSupplier(main.compId, session);
  if (!upstream) return;
  const there = asUpstream(upstream, session);
  const returned = (details as Form[]).filter(({ num }) => amount(num));
  const foreign = returned.filter(({ tenantSpuId }) => !originOf(tenantSpuId, there, session));
  const named = (lines: Form[]) =>
    [...new Set(lines.map(({ tenantSpuId }) => styleOf(tenantSpuId, session)?.code ?? ''))].join(
      '、',
    );
  if (foreign.length) {
    const tenantSpuIds = [...new Set(foreign.map(({ tenantSpuId }) => tenantSpuId))].join();
    const data = { tenantSpuIds };
    refuse(`以下货品不是该供应商的货品，不能退货：${named(foreign)}`, -1, {
      subCode: OWN_GOODS,
      data,
    });
  }
  if (returned.some(({ num }) => amount(num) > 0)) {
    refuse('退货单上不能有采购的货品', -1, { subCode: MIXED });
  }
  const unknown = returned.filter((line) => !skuThere(line, there, session));
  if (!unknown.length) return;
  const skuInfos = unknown.map(({ tenantSpuId: spuId, colorId, sizeId }) => ({
    spuId,
    colorId,
    sizeId,
  }));
  refuse(`以下货品的颜色尺码不是该供应商的，不能退货：${named(unknown)}`, -1, {
    subCode: OWN_SKUS,
    data: { skuInfos: JSON.stringify(skuInfos) },
  });
}

const passedOn = (purBillId: number, session: Session) =>
  records('receiptDone', { purBillId, flag: 1 }, session)[0];

/** In whose books the goods went back, whoever stands for him in the shop's own by now. */
function takerOf({ id, srcType }: Bill, session: Session) {
  const done = srcType === WrReturn && passedOn(id, session);
  const unitId = done && value('SELECT unitId FROM rec WHERE id = ?', done.billId);
  return upstreamsOf(session).find(({ upUnitId }) => upUnitId === unitId);
}

function asSale(purchase: Bill, upstream: Upstream, session: Session) {
  const there = asUpstream(upstream, session);
  const details = linesOf(purchase.id).map(({ num, realPrice, money, ...line }) => {
    const { tenantSpuId, colorId, sizeId } = skuThere(line, there, session) as Form;
    return { tenantSpuId, colorId, sizeId, num, price: realPrice, realPrice, money };
  });
  const given = { main: purchase, ...purchase.form } as unknown as SaleForm;
  const extras = { favorMoney: favorOf(given, session), otherCost: otherCostOf(given, session) };
  const sale = { main: extras, details } as unknown as SaleForm;
  const totalMoney = plainDue('sale', sale, there).due;
  const done = passedOn(purchase.id, session);
  const former = find('sale', done?.billId, there);
  if (former?.flag === -1) refuse('对方已作废该退货单，请作废后重新开单');
  const main = {
    ...(former && { id: former.id, ver: former.ver }),
    hashKey: randomUUID(),
    shopId: upstream.chainOrgId,
    ...extras,
    totalMoney,
    compId: buyerAt(upstream, session).id,
    srcType: WrReturn,
    proDate: purchase.proDate,
    rem: purchase.rem,
  };
  return { isPend: 0, main, details, payways: [], fin: { balance: 0 } };
}

/** Goods that go back to the linked wholesaler stand in his books too, and wait nowhere. */
export function sendBack(purchase: Bill, session: Session) {
  if (purchase.srcType !== WrReturn) return;
  const former = takerOf(purchase, session);
  const upstream = upstreamOfSupplier(purchase.compId, session) ?? former;
  if (!upstream) return;
  if (former && former.id !== upstream.id) {
    keepSentBack(purchase, session);
    reopenReceipt(purchase.id, session);
  }
  const there = asUpstream(upstream, session);
  const form = asSale(purchase, upstream, session);
  const { val: billId } = saveBill('sale')(form, there) as Form;
  bookReceipt(salesToBuyer({ billId }, session)[0], purchase.id, session);
}

/** The shop keeps them after all, or another wholesaler gets them. */
export function keepSentBack(purchase: Bill, session: Session) {
  const upstream = takerOf(purchase, session);
  if (!upstream) return;
  const { billId } = passedOn(purchase.id, session);
  const there = asUpstream(upstream, session);
  if (get('sale', billId, there).flag === 1) cancelBill('sale', billId, there);
}
