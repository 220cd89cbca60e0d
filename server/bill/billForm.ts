import type { SaleForm, SaleFormMain } from '../../src/bill/saleForm';
import type { BillKind } from '../core/billKinds';
import { onlyFields } from '../core/records/onlyFields';

const HEAD =
  'id ver hashKey shopId compId ownerId ownerIds proDate srcType rem totalNum totalMoney';

const GOODS = 'favorMoney otherCost';
const FOR_CUSTOMERS = `${GOODS} priceType discount usedScore notProduceScore`;
/** The bill whose goods are delivered or come back. */
const FORMER = 'relBillId relBillNo relBillVer';

/** What the heads of single kinds say besides. */
const OWN_HEAD: Record<BillKind, string> = {
  sale: `${FOR_CUSTOMERS} ${FORMER} agreedMoney`,
  order: `${FOR_CUSTOMERS} expectDate`,
  purchase: `${GOODS} ${FORMER}`,
  purchaseOrder: GOODS,
  supplierPayment: '',
  recharge: 'rechargeMoney giftsMoney giftsScore rechargeEventId',
  timesCard: '',
  svipBill: 'svipId price',
  income: 'catId accountId docId',
  expense: 'catId accountId docId',
};

/** What a form says in the head of its bill. `more` are fields that the method sets itself. */
export const headOf = (kind: BillKind, main: SaleFormMain, more = '') =>
  onlyFields(main, [HEAD, OWN_HEAD[kind], more].join(' ')) as SaleFormMain;

/** What a line says beside goods, quantity and money. */
export const LINE_NOTES = 'spuCode providerName unit rem repFlag secondKillActId boughtLineId';

const LINE = `id tenantSpuId colorId sizeId typeId num price realPrice money relBillDetId timeLimitDiscountActId ${LINE_NOTES}`;

/** The lines of a bill that is put aside: they wait with it as they are. */
export const waitingLines = (details: SaleForm['details']) =>
  details.map((line) => onlyFields(line, LINE));

/** What is kept of a form's other parts. Each is one record or a list of them. */
const PARTS = {
  payways: 'id typeId accountId money payFlag tallyType name',
  specials: 'matId matCode num price money',
  fin: 'balance verifyBillIds verifyMoney',
  couponKeys: 'coupId mineId',
  billGroupon: 'deductionMoney coupons platform label consumeCount consumeFlag revokeFlag',
};

const CHOICES =
  'actIds useGiftPay change giveCoupons giveBilledCash returnUsedCoupons deleteGrantCoupons deleteBilledCash revokeGroupon deductScore returnUsedScore';

/** What a saved bill keeps of its form beside head and lines. */
export function keptParts(form: Partial<SaleForm>) {
  const parts = Object.entries(PARTS).flatMap(([name, fields]) => {
    const given = form[name as keyof typeof PARTS];
    if (!given) return [];
    const kept = Array.isArray(given)
      ? given.map((one) => onlyFields(one, fields))
      : onlyFields(given, fields);
    return [[name, kept]];
  });
  return { ...onlyFields(form, CHOICES), ...Object.fromEntries(parts) };
}

/** A suspended bill also keeps what its editor needs to go on. */
export const waitingParts = (form: SaleForm) => ({
  ...keptParts(form),
  ...onlyFields(form, 'draftNotes paramSnapshot'),
});
