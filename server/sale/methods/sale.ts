import { BillRecordType } from '../../../src/bill/BillRecordType';
import { GIFT_LINE } from '../../../src/bill/giftLine';
import type { SaleForm } from '../../../src/bill/saleForm';
import { Features } from '../../../src/core/rights/Features';
import { cancelBill, saveBill } from '../../bill/bill';
import {
  ANY_DAY,
  accountSums,
  checkReading,
  checkShops,
  hidesMoney,
  listSales,
  ofSeenShops,
  seenBill,
} from '../../bill/billList';
import { balancesOf } from '../../bill/billMoney';
import { checkGivingBack } from '../../bill/onlineMoney';
import { keepingPurse, noteSpentMoney } from '../../bill/paidOut';
import { allowBill } from '../../bill/readBill';
import { boughtBefore, fullBill, fullPending } from '../../bill/saleBill';
import { isUnsold } from '../../bill/unsold';
import type { Bill, BillKind } from '../../core/billKinds';
import type { Fields, NamedRecords } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { isChosen } from '../../core/forms/isChosen';
import { allow, everybody, isEdit, type Right } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { withoutMoney } from '../../core/people/withoutMoney';
import { amount, listWorth, sum } from '../../core/records/amounts';
import { caption } from '../../core/records/captions';
import { askFirst } from '../../core/records/consent';
import { rows, value } from '../../core/records/db';
import { total } from '../../core/records/ledger';
import { findAnswer, once } from '../../core/records/once';
import { find, flag, get, idsIn, list, type Rec, roundMoney } from '../../core/records/record';
import { refuseOutdated } from '../../core/records/seen';
import { revokeVouchers } from '../../marketing/groupon';
import {
  coupMoneyOf,
  fullReductionOf,
  returnUsedCoupons,
  voidGivenCoupons,
  warnOfSpentGifts,
} from '../../marketing/promotions';
import { favoursNow, offersNow } from '../../marketing/saleTerms';
import { ordersOf } from '../../orders/orderDeliveries';
import { isRefund } from '../../points/points';
import { NEXT } from '../../standing/entry';
import { bookCash, warnOfSpentCash } from '../../standing/givenCash';
import { goesAlong } from '../../standing/goesAlong';
import { warnOfReuse } from '../../standing/settle';
import { type Sku, skuKey } from '../../stock/openGoods';
import { goodsToHandOut, handOut, piecesHere } from '../handOut';
import { stillHeld } from '../lastBought';
import { lastSale } from '../lastSale';
import { lostOffer } from '../lostOffer';
import { giftForReturns, owedForReturns } from '../owedForReturns';
import { withParticulars } from '../particulars';
import { checkRefundStays, saveRefund } from '../refund';
import { returnPriceOf } from '../returnPrice';
import { changeSellers, mayChangeSellers } from '../sellers';
import { endTickets, ticketLink } from '../tickets';
import '../saleSteps';
import { visitorAddress } from '../../core/visitorAddress';
import { withinTerms } from '../termRights';

/** What a suspended purchase will cost is told only to those who may see it. */
const isVeiled = (pend: Rec<'pend'>, session: Session) => hidesMoney(pend.billKind, session);

const loadBill: HandlerOf<'vx-rofa-getBillFull'> = ({ id, finIoId, isPend }, session) => {
  if (Number(isPend) !== 1) {
    const sale = seenBill('sale', Number(id) > 0 ? id : finIoId, session);
    return {
      ...fullBill(sale, session),
      canChangeStaff: mayChangeSellers(sale, session),
      canChangeParticulars: true,
      goodsToHandOut: goodsToHandOut(sale, session),
      goodsHere: piecesHere(sale, session),
    };
  }
  const pend = get('pend', id, session);
  checkReading(pend.billKind, session);
  // It waits until somebody goes on with it.
  checkShops([pend.shopId], ANY_DAY, session);
  const bill = fullPending(pend, session);
  return isVeiled(pend, session) ? withoutMoney(bill) : bill;
};

const pendRight: Right = (form, session) =>
  idsIn(form).map((id) => {
    const { billKind, shopId } = get('pend', id, session);
    checkShops([shopId], ANY_DAY, session);
    return billKind === 'purchase' ? Features.purchase.add : Features.sale.add;
  });

/** Nobody deletes what others have put aside since he looked. */
const deletePend: Handler<NamedRecords & Fields<'ver'>> = (form, session) => {
  const pend = find('pend', form.id, session);
  const isNewer = pend?.flag === 1 && form.ver && Number(form.ver) !== pend.ver;
  if (isNewer) refuseOutdated(`挂单${pend.billNo}`);
  if (pend?.doneBy) refuse(`挂单${pend.billNo}已完成，不能删除`);
  return flag('pend', -1)(form, session);
};

const SALE_ORDER = 1200;

/** The bill on the customer's phone; once he has taken one there, later ones come by themselves. */
const ticket: Handler = ({ billId, bizType }, session) => {
  const kind = Number(bizType) === SALE_ORDER ? 'order' : 'sale';
  const bill = seenBill(kind, billId, session);
  const customer = find('sc_user_cust', bill.compId, session);
  return {
    ebUserShopId: customer?.ebUserShopId ?? '',
    nickName: caption('compId', bill.compId, session),
    qrCode: visitorAddress(session, ticketLink(kind, bill.id)),
  };
};

/** What pieces of a sale that somebody is to bring back take along, by its lines, and what they leave behind. */
const whatGoes: Handler<Fields<'id'> & { details?: Fields<'id' | 'num' | 'money'>[] }> = (
  { id, details = [] },
  session,
) => {
  const sale = seenBill('sale', id, session);
  const returned = details.map(({ id: line, num, money }) => ({
    sale: sale.id,
    line: Number(line),
    num: amount(num),
    money: amount(money),
  }));
  const lost = lostOffer(sale, returned, session);
  if (!sale.compId) return { cash: 0, coupons: false, lostOffer: lost };
  const worth = sum(returned.map(({ money }) => money));
  const offDebt = Math.min(worth, Math.max(0, -balancesOf(sale.compId, session).balance));
  return { ...goesAlong(sale, returned, session), offDebt, lostOffer: lost };
};

/** What else ends with a sale, unless its box was unticked. */
const EFFECTS = {
  returnUsedCoupons: ({ id }, session) => returnUsedCoupons(id, session),
  deleteGrantCoupons: ({ id }, session) => voidGivenCoupons(id, session),
  revokeGroupon: (sale, session) => revokeVouchers(sale, session),
} satisfies Record<string, (sale: Bill, session: Session) => void>;

type Effect = keyof typeof EFFECTS;

const cancelSale: Handler<
  Fields<Effect | 'id' | 'deleteBilledCash' | 'consent' | 'moneyDay' | 'securityCode'>
> = (form, session) => {
  const saved = get('sale', form.id, session) as Bill;
  checkRefundStays(saved);
  checkGivingBack(saved, form, session);
  const warnings = [...warnOfReuse(saved, session), ...warnOfSpentGifts(saved.id, session)];
  const gifts = total('gift', saved.compId);
  const spent = noteSpentMoney(saved, session);
  const sale = keepingPurse(saved, session, () =>
    cancelBill('sale', saved.id, session, form.moneyDay),
  );
  for (const choice of Object.keys(EFFECTS) as Effect[]) {
    if (isChosen(form[choice])) EFFECTS[choice](sale, session);
  }
  if (isChosen(form.deleteBilledCash)) bookCash(sale, 0, session);
  askFirst([...spent(), ...warnings, ...warnOfSpentCash(sale, gifts)], form);
  return { val: sale.id };
};

/**
 * Whoever has made a sale takes it back as long as it never counted as sold: the customer pays otherwise, or leaves.
 * His request may come again, since he hasn't heard of the first one.
 */
const cancelRight: Right = ({ id }, session) => {
  const sale = find('sale', id, session) as Bill | undefined;
  const isOwn = sale?.createdBy === session.userId && (sale.flag !== 1 || isUnsold(sale));
  return isOwn ? Features.sale.add : Features.sale.invalidate;
};

interface Asked {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  num: number;
  compId?: number;
  detIdNotEq?: number;
}

/** Of which returned pieces this customer has fewer, whoever has brought the others back. */
const checkReturned: HandlerOf<'vx-rofa-checkAllGoodSalesNum'> = ({ details = [] }, session) => ({
  rows: details.map((line: Asked) => {
    const { compId, detIdNotEq } = line;
    const id = detIdNotEq && value('SELECT bill FROM line WHERE id = ?', Number(detIdNotEq));
    const soldNum = sum(stillHeld(line, { compId, id }, session).map(({ num }) => num));
    return { ...line, soldNum, overFlag: -Number(line.num) > soldNum };
  }),
});

/** In how many sales a customer has bought a colour and size. */
const timesBought = ({ tenantSpuId, colorId, sizeId, compId }: Asked, session: Session) =>
  value(
    `SELECT count(DISTINCT bill) FROM line WHERE unitId = ? AND tenantSpuId = ? AND kind = 'sale'
     AND flag = 1 AND num > 0 AND colorId = ? AND sizeId = ? AND compId = ?`,
    session.unitId,
    Number(tenantSpuId),
    Number(colorId),
    Number(sizeId),
    Number(compId) || 0,
  );

const checkRepeated: HandlerOf<'vx-rofa-checkRepGoodSalesReturn'> = (
  { details = [] },
  session,
) => ({
  rows: details.map((line: Asked) => ({ ...line, salesRecordNum: timesBought(line, session) })),
});

// A bill may be entered late, for an earlier day.
const LAST_PRICE = `SELECT tenantSpuId, colorId, sizeId, realPrice price,
  max(proDate || printf('%015d', id)) FROM line
  WHERE kind = ? AND flag = 1 AND num > 0 AND typeId <> ${GIFT_LINE} AND compId = ? AND unitId = ?
  AND tenantSpuId IN (SELECT value FROM json_each(?))`;

const styleIds = (form: Fields<'tenantSpuIds'>) =>
  JSON.stringify(idsIn({ ids: form.tenantSpuIds }));

/** The price of the last purchase, by style or by colour and size. */
const lastPrices =
  (
    group: 'tenantSpuId' | 'tenantSpuId, colorId, sizeId',
  ): Handler<Fields<'type' | 'billType' | 'compId' | 'tenantSpuIds'>> =>
  (form, session) => {
    const kind = String(form.type ?? form.billType) === 'purchase' ? 'purchase' : 'sale';
    if (hidesMoney(kind, session)) return { rows: [] };
    const found = rows<Sku & { price: number }>(
      `${LAST_PRICE} GROUP BY ${group}`,
      kind,
      Number(form.compId) || 0,
      session.unitId,
      styleIds(form),
    );
    return {
      rows: found.map(({ tenantSpuId, colorId, sizeId, price }) => ({
        tenantSpuId,
        colorId,
        sizeId,
        price,
      })),
    };
  };

const returnPrice: Handler<
  Fields<'tenantSpuId' | 'colorId' | 'sizeId' | 'num' | 'compId' | 'id' | 'relBillDetId'>
> = (form, session) => ({
  val: returnPriceOf(form, session),
  // What offers take off another size again: its price has them already.
  offered: 0,
});

/** Which goods a customer had bought before a bill of his; one that was put aside is of today. */
const repeatFlags: HandlerOf<'vx-dres-fetchGoodRepFlag'> = (
  { details = [], compId, billId, isPend },
  _session,
) => {
  const id = (Number(isPend) !== 1 && Number(billId)) || NEXT;
  const known = boughtBefore({ id, kind: 'sale', compId: Number(compId) || 0 });
  return {
    rows: details.map(({ tenantSpuId, colorId, sizeId }: Asked) => {
      const isKnown = known.has(skuKey({ tenantSpuId, colorId, sizeId }));
      return { tenantSpuId, colorId, sizeId, repFlag: isKnown ? 1 : 0 };
    }),
  };
};

/** In how many sales a customer bought a colour and size, and how many pieces weren't brought back. */
const salesRecords: HandlerOf<'vx-rofa-loadSalesNumAndRep'> = (form, session) => ({
  rows: rows(
    `SELECT tenantSpuId, colorId, sizeId, sum(num) num,
       count(DISTINCT CASE WHEN num > 0 THEN bill END) salesRecordNum
     FROM line WHERE kind = 'sale' AND flag = 1 AND compId = ? AND unitId = ?
     AND bill <> ? AND tenantSpuId IN (SELECT value FROM json_each(?))
     GROUP BY tenantSpuId, colorId, sizeId`,
    Number(form.compId) || 0,
    session.unitId,
    Number(form.excludeBillId) || 0,
    styleIds(form),
  ),
});

/** Activities and coupons on the lines of a bill that is still being made. */
const calculate: Handler<SaleForm> = (form, session) => {
  const actMoney = fullReductionOf(form, session);
  const coupMoney = coupMoneyOf(form, session);
  // Goods that come back bring theirs back too.
  const discounts = sum((form.details ?? []).map((line) => listWorth(line) - line.money));
  return {
    actMoney,
    coupMoney,
    benefits: { total: roundMoney(actMoney + coupMoney + Math.max(0, discounts)) },
    owedForReturns: owedForReturns(form, session),
    giftForReturns: giftForReturns(form, session),
    offers: offersNow(session),
    favours: favoursNow(form.main?.compId, session),
  };
};

const SOURCE_RIGHTS: Record<number, string> = {
  [BillRecordType.OrderBill]: Features.saleOrder.delivery,
  [BillRecordType.CollectionBill]: Features.customer.receiveMoney,
  [BillRecordType.SaleReturnBill]: Features.sale.refund,
};

const saleRight: Right = (form, session) => {
  const { main, details } = form;
  // A suspended bill that is taken up again is still a new one.
  const saved = find('sale', main?.id, session);
  const isChange = isEdit(form, saved?.id, session);
  if (ordersOf(details).length > 0) {
    return [Features.saleOrder.delivery, isChange ? Features.sale.update : []].flat();
  }
  const { srcType } = saved ?? main ?? {};
  return SOURCE_RIGHTS[Number(srcType)] ?? Features.sale[isChange ? 'update' : 'add'];
};

const saveSale: HandlerOf<'vx-rofa-saveBill'> = (form, session) => {
  if (form.main && isRefund(form.main)) return saveRefund(form, session);
  const old = find('sale', form.main?.id, session) as Bill | undefined;
  const save = () => saveBill('sale')(form, session);
  // What a return put into a customer's purse isn't paid out as well once he has spent it.
  const hasFilled = old && Math.min(old.storedPaid, old.giftPaid) < 0;
  return hasFilled ? keepingPurse(old, session, save) : save();
};

const saveChecked = allowBill('sale', saleRight, withinTerms('sale', saveSale));

const suspended = (billKind: BillKind) =>
  list('pend', {
    search: ['billNo', 'compId', 'rem'],
    omit: ['form', 'details'],
    where: (_form, session) => {
      checkReading(billKind, session);
      return ofSeenShops({ billKind }, session);
    },
    each: (pend, session) =>
      isVeiled(pend, session) ? { ...pend, totalMoney: undefined } : undefined,
  });

export default {
  'vx-rofa-saveBill': saveChecked,
  'vx-rofa-findSavedBill': findAnswer,
  'vx-rofa-getBillFull': loadBill,
  'vx-config-loadElectronQRCode': allow(everybody, ticket),
  'vx-config-unBindElectronTicket': allow(Features.customer.query, once(endTickets)),
  'vx-rofa-sales-bill-list': listSales,
  'vx-rofa-sales-bill-accountPaySum': (form, session) => ({
    rows: accountSums('sale', form, session),
  }),
  'vx-rofa-cancellationBill': allow(cancelRight, once(cancelSale)),
  'vx-trade-pendBill-findPendSimpleBill': suspended('sale'),
  'vx-trade-pendBill-findPendPurchaseBill': suspended('purchase'),
  'vx-rofa-deletePendBill': allow(pendRight, deletePend),

  'vx-rofa-salesbill-changeSellers': allow(Features.sale.update, once(changeSellers)),
  'vx-rofa-salesbill-changeParticulars': allow(Features.sale.update, (form, session) =>
    saveChecked(withParticulars(form, session), session),
  ),
  'vx-rofa-salesbill-goesAlong': whatGoes,
  'vx-rofa-salesbill-lastSale': allow(Features.sale.refund, lastSale),
  'vx-rofa-salesbill-handOut': allow(Features.sale.add, once(handOut)),
  'vx-rofa-salesbill-calculate': calculate,
  'vx-rofa-checkAllGoodSalesNum': checkReturned,
  'vx-rofa-checkRepGoodSalesReturn': checkRepeated,
  'vx-rofa-fetchLastPrice': lastPrices('tenantSpuId'),
  'vx-rofa-salesBillDetail-getSkuLastPrice': lastPrices('tenantSpuId, colorId, sizeId'),
  'vx-rofa-loadSalesNumAndRep': salesRecords,
  'vx-config-loadReturnPrice': returnPrice,
  'vx-dres-fetchGoodRepFlag': repeatFlags,
} satisfies Handlers;
