import type { Coupon } from '../../marketing/coupons/Coupon';
import { operation, type Rows } from '../../net/operation';
import type { BillFullRecord } from '../details/BillFullRecord';
import type { UsableCoupon } from '../paying/coupons/UsableCoupon';
import type { Voucher } from '../paying/vouchers/VerifyCouponsStore';
import type { OpenBill } from '../paying/writeOff/VerifyBillListStore';
import type { StoredPayRule } from '../StoredPayRules';

export const SAVE_TIMEOUT_MS = 60_000;

interface Sku {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
}

/** What a customer bought before of one colour and size. */
export interface SoldGoods extends Sku {
  /** Pieces that weren't brought back. */
  num: number;
  /** In how many sales. */
  salesRecordNum: number;
}

/** What a customer paid last for a colour and size. */
export interface SkuPrice extends Sku {
  price: number;
}

/** Returned goods beside what was sold to the customer, or bought from the supplier. */
export interface CheckedReturn extends Sku {
  /** Below 0, as on the bill. */
  num: number;
  soldNum?: number;
  purNum?: number;
}

/** With whether more goes back than ever came. */
interface CountedReturn extends CheckedReturn {
  overFlag: boolean;
  /** Who brought them, and what he was paid for a piece, as far as the server says it. */
  suppId?: number;
  paidPrice?: number;
}

/** With in how many sales the customer bought them. */
interface RepeatedReturn extends CheckedReturn {
  salesRecordNum: number;
}

/** What activities and coupons take off a sale. */
export interface SaleCalculation {
  coupMoney?: number;
  benefits?: { total?: number };
  /** What the customer still owes for goods that he brings back, by the bill on which he owes it. */
  owedForReturns?: { id: number; money: number }[];
  /** What of their price becomes gift money again, and isn't paid out. */
  giftForReturns?: number;
  /** Names of the shop's offers and the customer's favours as they are now, where the server has them. */
  offers?: string;
  favours?: string;
}

/** A sale by which goods may have left the shop; without `customer` nobody knows to whom. */
export interface LastSale {
  id: number;
  billNo: string;
  customer?: string;
  /** What of the goods can still come back with it. */
  left: (Sku & { num: number })[];
  /** Sold lately, and to nobody who is known here: whoever has its receipt could be paid for them once more. */
  mayComeAgain?: boolean;
}

/** What a sale would bring back to its customer, and how that was worked out. */
interface CashBack {
  billedCashAmount?: number;
  calcProcessDigest?: string[];
}

/** What the server says of a bill that it saved. */
export interface SaveReply {
  val: number;
  billNo: string;
  ver: number;
  /** The bills that goods of several suppliers became. */
  ids?: string;
  createdDate?: string;
  /** What the customer has after it. */
  balance?: number;
  giftBalance?: number;
  /** What of it waits for the goods of his orders. */
  orderRestMoney?: number;
  score?: number;
  /** Of a lost answer that is asked for anew: somebody has taken the bill back since, or changed it. */
  isEnded?: number;
  isChanged?: number;
}

const applyCouponPlans = operation<Rows<Coupon>>('vx-rofa-billedCoupsPlan-apply');

/** The server's operations on bills. Answers and failures reach the caller as they are. */
export const BillApiSvc = {
  saveSaleBill: operation<SaveReply>('vx-rofa-saveBill', { timeout: SAVE_TIMEOUT_MS }),
  saveSaleOrder: operation<SaveReply>('vx-rofa-saveSaleOrder', { timeout: SAVE_TIMEOUT_MS }),
  cancelSale: operation('vx-rofa-cancellationBill'),
  checkAllGoodSalesNum: operation<Rows<CountedReturn>>('vx-rofa-checkAllGoodSalesNum'),
  checkRepGoodSalesReturn: operation<Rows<RepeatedReturn>>('vx-rofa-checkRepGoodSalesReturn'),

  savePurchaseBill: operation<SaveReply>('vx-rofa-savePurchaseBill', { timeout: SAVE_TIMEOUT_MS }),
  savePurchaseOrder: operation<SaveReply>('vx-rofa-savePurchaseOrder', {
    timeout: SAVE_TIMEOUT_MS,
  }),
  savePurchaseBillBatch: operation('vx-rofa-savePurchaseBillBatch', { timeout: SAVE_TIMEOUT_MS }),
  savePurchaseOrderBillBatch: operation('vx-rofa-savePurchaseOrderBillBatch', {
    timeout: SAVE_TIMEOUT_MS,
  }),
  checkAllGoodPurchaseNum: operation<Rows<CountedReturn>>('vx-rofa-checkAllGoodPurchageNum'),
  chainPurRefundVerify: operation<{ untoldFlag?: number }>('vx-rofa-chainPurRefundVerify'),

  saveTransfersBill: operation<SaveReply>('vx-rofa-saveTransfersBill', {
    timeout: SAVE_TIMEOUT_MS,
  }),

  fetchLastPrice: operation<Rows<{ tenantSpuId: number; price: number }>>('vx-rofa-fetchLastPrice'),
  fetchReturnPrice: operation<{ val?: number | string; offered?: number }>(
    'vx-config-loadReturnPrice',
  ),
  fetchLastSale: operation<LastSale | undefined>('vx-rofa-salesbill-lastSale'),
  loadSalesNumAndRep: operation<Rows<SoldGoods>>('vx-rofa-loadSalesNumAndRep'),

  needGenAIDesc: operation<{ val?: boolean }>('vx-rofa-needGenAIDesc'),
  genAIDesc: operation('vx-rofa-genAIDesc'),

  // What a bill is worth, and how it can be paid.
  fetchSkuLastPrice: operation<Rows<SkuPrice>>('vx-rofa-salesBillDetail-getSkuLastPrice'),
  sendStoredPayCode: operation<{ mobile?: string; note?: string } | undefined>(
    'vx-rofa-storedPayCaptcha-send',
  ),
  findVouchers: operation<Rows<Voucher>>('vx-qtr-groupon-findCoupons'),
  fetchGiftMoneyPayMode: operation<{ opened?: number }>(
    'vx-fin-acct-finAcctComp-getGiftMoneyPayMode',
  ),
  fetchRechargePayMode: operation<StoredPayRule | undefined>(
    'vx-fin-acct-finAcctComp-getRechargePayMode',
  ),
  fetchOpenBills: operation<Rows<OpenBill>>('vx-rofa-salesbill-openBills'),
  fetchBill: operation<BillFullRecord>('vx-rofa-getBillFull'),
  fetchCashBack: operation<CashBack | undefined>('vx-act-billedCashPlan-apply'),
  fetchVoucherPlatforms: operation<{ platforms?: unknown[] }>('vx-qtr-groupon-platforms'),
  calculateSale: operation<SaleCalculation>('vx-rofa-salesbill-calculate'),
  fetchUsableCoupons: operation<{ usableCoups?: UsableCoupon[]; optiCoup?: UsableCoupon[] }>(
    'vx-rofa-salesbill-usableCoups',
  ),

  /** The coupons that a bill of this amount on this day earns. */
  async getGiftCoupon(price: number, proDate: string): Promise<Coupon[]> {
    const { data } = await applyCouponPlans({
      jsonParam: {
        proDate,
        details: [{ spuId: 1, skuId: 1, price, buyNum: 1, special: 0 }],
      },
    });
    return (data?.rows ?? []).filter(({ flag }) => flag === 1 || flag === 0);
  },
};
