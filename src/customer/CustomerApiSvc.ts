import type { BillFullMain, BillFullPayWay } from '../bill/details/BillFullRecord';
import type { Coupon } from '../marketing/coupons/Coupon';
import type { GivenCoupon } from '../marketing/coupons/held/GivenCoupon';
import { shopNames } from '../marketing/coupons/shopNames';
import type { Params } from '../net/NetClient';
import { operation, type Rows } from '../net/operation';
import type { CustomerFigures } from './CustomerFigures';
import type { FamilyMember } from './family/FamilyMember';
import { CustomerFileSvc } from './file/CustomerFileSvc';

/** A customer or supplier as the server lists him. */
export interface Party {
  id: number;
  ver?: number;
  shopId: number;
  /** 1 in use. */
  flag: number;
  /** What the shop owes him; below 0 what he owes. */
  balance?: number;
  /** What he owed or had when he was entered, for who may correct it. */
  openingMoney?: number;
  capability?: number;
  vxCaption?: Record<string, string>;

  // Of customers alone.
  userName?: string;
  mobile?: string;
  gender?: number;
  birthday?: string;
  /** 1 for somebody whose lunar birthday, `birthMd`, counts. */
  birthLunarFlag?: number;
  birthMd?: string;
  vipFlag?: number;
  rank?: number;
  score?: number;
  /** A fraction, 1 for none. */
  discount?: number;
  priceType?: number;
  rem?: string;
  /** Chosen, to link a visitor to him. */
  checked?: boolean;

  // Of suppliers alone.
  name?: string;
  telephone?: string;
  /** Missing from older servers. */
  code?: string | null;
  /** JSON: what becomes of his price. */
  calcPriceConfig?: string;
  remark?: string;
}

export interface Customer extends Party {
  userName: string;
  storedBalance?: number;
  giftBalance?: number;
  /** Money tied up in open orders; not every server tells it here. */
  orderRestMoney?: number;
  /** His member card, if he has one. */
  vipId?: number;
  /** The rank that he pays for. */
  svip?: { name: string };
}

/** A payment that was saved. */
export interface PaymentReply {
  val: number;
  billNo: string;
  ver: number;
  /** What the customer has now. Not every server tells it, and not everybody hears it. */
  balance?: number;
  storedBalance?: number;
  giftBalance?: number;
}

/** What the shop's rule adds to a recharge; 1 when there is one. */
export interface RechargeGift {
  flag: number;
  id?: number;
  cashMoney?: number;
  score?: number;
  /** What of the money pays debts first. */
  paidDebt?: number;
  /** What would have to be paid for the tier that the amount misses because of them. */
  moneyForTier?: number;
}

/** A text that the shop sends to many. */
export interface SmsTemplate {
  id: number;
  content: string;
}

/** Whether a name or number is somebody's already. */
export interface Repetition {
  /** 1 when it is. */
  flag: number;
  msg?: string;
  /** 1 when he belongs to another shop, or was stopped, and can belong to this one from now on. */
  allowJoin?: number;
  /** 1 when this shop has stopped him. */
  isStopped?: number;
  custId?: number;
  suppId?: number;
}

interface StatementMove {
  id: number;
  proDate: string;
  /** What stood between the shop and the party after it; absent for who may not know. */
  balance?: number;
}

interface StatementBill extends StatementMove {
  otherShopsMoney?: undefined;
  billNo: string;
  bizType: number;
  shopId: number;
  rem?: string;
  totalMoney?: number;
  payMoney?: number;
  rechargeMoney?: number;
  /** What an order puts aside for its goods, below 0, or they take of it. */
  prepaid?: number;
  /** 1 once the money that was paid online is there; absent for other bills. */
  onlinePayFlag?: number;
  onlinePayType?: number | string;
  vxCaption?: { shopId?: string; bizType?: string };
}

/** What happened in other shops between two bills of this one. */
interface MovesElsewhere extends StatementMove {
  otherShopsMoney: number;
}

export type StatementRow = StatementBill | MovesElsewhere;

interface Statement extends Rows<StatementRow> {
  beginMoney?: number;
  endMoney?: number;
  /** What a party brought from before. */
  initBalance?: number;
}

/** A change of a customer's points. */
export interface ScoreMove {
  bizType: number;
  proDate: string;
  score: number;
  /** What he had after it. */
  balScore: number;
  rem?: string;
  /** 1 where the shop gave several times as many. */
  scoreTimesFlag?: number;
  vxCaption?: { shopId?: string; bizType?: string };
}

interface PaymentMain extends BillFullMain {
  rechargeMoney?: number;
  giftsMoney?: number;
  giftsScore?: number;
  /** What of it paid debts. */
  paidDebt?: number;
  /** The rule that gave them. */
  rechargeEventId?: number;
  /** Only the amount of a tier could be paid. */
  isFixedMoney?: boolean | number;
}

/** A saved payment between the shop and a customer or supplier. */
export interface PaymentRecord {
  main: PaymentMain;
  payways?: BillFullPayWay[];
  /** What a supplier got; absent for who may not know. */
  payMoney?: number;
  /** 1 where a recharge brings coupons. */
  giveCoupons?: number;
  billGivenCoupons?: GivenCoupon[];
  vxCaption?: { compPhone?: string };
}

interface PaymentReading extends Omit<PaymentRecord, 'billGivenCoupons'> {
  billNo?: string;
  compId?: number;
  /** Also as JSON text. */
  billGivenCoupons?: GivenCoupon[] | string;
}

/** Coupons of one kind that come with a recharge. */
export type RechargeCoupon = Coupon & { shopNameTrans: string };

const countValidCoupons = operation<{ val?: number } | undefined>('vx-mdm-custValidCouponNum');
const unbindVip = operation('vx-mdm-unbindVip');
const cancelRecharge = operation('vx-rofa-finInVipRechargeBill-deleteBill');
const saveWholeCustomer = operation<{ val: number }>('vx-mdm-saveCustomer');

/** What was changed of a customer, and of what belongs to him. */
interface CustomerForm {
  /** Of one who had arrived without an answer. */
  id?: number;
  userCust: { id?: number; [field: string]: unknown };
  address?: { detailAddr: unknown };
  extProps?: { propName: string; propVal: unknown }[];
  hashKey?: string;
  /** To what he was asked about: the number may be known from a phone alone. */
  consent?: string;
}

/** Lays what was changed of a customer over all that is known of him: a server may replace his record. */
async function wholeCustomer({ userCust, address, extProps = [], ...save }: CustomerForm) {
  const id = userCust.id ?? save.id;
  if (!id) return { userCust, address, extProps, ...save };
  const known = await CustomerFileSvc.load(id);
  const properties = new Map(
    [...(known.extProps ?? []), ...extProps].map((one) => [one.propName, one.propVal]),
  );
  return {
    ...save,
    userCust: { ...known.userCust, ...userCust },
    address: { ...known.address, ...address },
    extProps: [...properties].map(([propName, propVal]) => ({ propName, propVal })),
  };
}

/** The head of a payment names its number and its party; some servers say them beside it. */
const readPayment =
  (method: string) =>
  async (params: Params): Promise<{ data: PaymentRecord }> => {
    const { data } = await operation<PaymentReading>(method)(params);
    const { billNo, compId, billGivenCoupons: coupons, ...payment } = data;
    const main = {
      ...payment.main,
      billNo: payment.main.billNo ?? billNo,
      compId: payment.main.compId ?? compId,
    };
    const billGivenCoupons = typeof coupons === 'string' ? JSON.parse(coupons || '[]') : coupons;
    return { data: { ...payment, main, billGivenCoupons } };
  };

const applyCouponPlans = operation<Rows<Coupon>>('vx-rofa-rechargeCoupsPlan-apply');

/** The server's operations on customers and suppliers. */
export const CustomerApiSvc = {
  fetchCustomerList: operation<Rows<Customer>>('vx-mdm-user-cust-list'),
  /** Takes what was changed of a known customer, or a new one. */
  saveCustomer: async ({ jsonParam, ...params }: { jsonParam: CustomerForm; hashKey?: string }) =>
    saveWholeCustomer({ ...params, jsonParam: await wholeCustomer(jsonParam) }),
  enableCustomer: operation('vx-mdm-user-cust-enable'),
  disableCustomer: operation('vx-mdm-user-cust-disable'),
  enableCustomers: operation('vx-mdm-user-cust-enableBatch'),
  disableCustomers: operation('vx-mdm-user-cust-disableBatch'),
  changeCustomers: operation<{ val: number }>('vx-mdm-batchUpdateCustProp'),
  turnNewPagesOn: operation('vx-mdm-user-cust-updateNewCustFront'),
  ranks: operation<Rows<{ custRank: number; custRankName: string }>>('vx-mdm-cust-rule-get'),
  customerUniquenessCheck: operation<Repetition>('vx-mdm-userCust-checkUq'),
  syncCustToCurrShop: operation('vx-mdm-syncCustToCurrShop'),
  updateCustomerAvatar: operation('vx-mdm-updateCustomerAvatar'),
  customerListByBirth: operation<Rows<{ userName: string }>>('vx-mdm-customerListByBirth'),

  fetchSupplierList: operation<Rows<Party>>('vx-mdm-fetchSupplierList'),
  fetchSuppliers: operation('vx-mdm-fetchSupplierListV2'),
  saveSupplier: operation<{ val: number }>('vx-mdm-saveSupplier'),
  suppUniquenessCheck: operation<Repetition>('vx-mdm-suppUniquenessCheck'),
  syncSuppToCurrShop: operation('vx-mdm-syncSuppToCurrShop'),
  enableSupplier: operation('vx-mdm-org-enable'),
  disableSupplier: operation('vx-mdm-org-disable'),

  // What a party has: money, points, coupons, cards.
  fetchScoreAndBalance: operation<CustomerFigures>('vx-acct-get-balanceAndScore'),
  fetchLastSaleDays: operation<{ days?: number }>('vx-mdm-fetchLastSaleDays'),
  fetchCouponsAndTimesCard: operation('vx-mdm-fetchCouponsAndTimesCard'),
  updateMobile: operation('vx-config-updateMobile'),
  saveScoreChange: operation('vx-mdm-saveScoreChange'),

  async custValidCouponNum(id: number | string): Promise<number> {
    const { data } = await countValidCoupons({ id });
    return Number(data?.val ?? 0);
  },

  unbindVip: (custId: number | string, vipId: number | string) => unbindVip({ custId, vipId }),
  listCustWithoutVip: operation<Rows<Customer>>('vx-mdm-listCustWithoutVip'),
  /** Gives the card `vipId` of the customer `holderId` to the customer `custId`. */
  changeBindVip: operation('vx-mdm-changeBindVip'),

  /** The coupons that come with a recharge on that day. */
  async getGiftsCoupon(money: number | string, proDate: string): Promise<RechargeCoupon[]> {
    const { data } = await applyCouponPlans({ money, proDate, pageSize: 0 });
    return (data?.rows ?? [])
      .filter(({ flag }) => flag === 1 || flag === 0)
      .map((plan) => ({ ...plan, shopNameTrans: shopNames(plan.chainOrgs) }));
  },

  // People whom the server knows by the shop's card, but who aren't customers yet.
  loadVisitorList: operation('vx-mdm-loadVisitorList'),
  relevanceVisitor: operation('vx-mdm-relevanceVisitor'),
  createCustomerByVisitor: operation('vx-mdm-createCustomerByVisitor'),

  getFamilyList: operation<Rows<FamilyMember>>('vx-mdm-getFamilyList'),
  getFamilyDetail: operation('vx-mdm-getFamilyDetail'),
  saveFamilyInfo: operation('vx-mdm-saveFamilyInfo'),
  getLatestFollowUp: operation<{ val?: string }>('vx-mdm-getLatestFollowUp'),

  // Groups of customers, and what is sent to them.
  fetchCustomerOperationsForNums: operation('vx-mdm-fetchCustomerOperationsForNums'),
  fetchCustomerOperationsRuleList: operation('vx-mdm-fetchCustomerOperationsRuleList'),
  deleteCustomerOperationsRuleItem: operation('vx-mdm-deleteCustomerOperationsRuleItem'),
  sendCouponsFromCustOperation: operation<{ val: number }>('vx-mdm-sendCouponsFromCustOperation'),
  /** The same with `ids` for some of the crowd. */
  sendCouponsToSome: operation<{ val: number }>('vx-mdm-sendCouponsToSome'),
  checkSmsSetting: operation<{ smsSign?: string }>('vx-mdm-checkSmsSetting'),
  getSmsTenantTemplateList: operation<Rows<SmsTemplate>>('vx-mdm-getSmsTenantTemplateList'),
  getSmsBalance: operation<{ availableBal?: number }>('vx-mdm-getSmsBalance'),
  getCouponsRemindSetting: operation<{ flag: number }>('vx-mdm-getCouponsRemindSetting'),
  saveCouponsRemindSetting: operation('vx-mdm-saveCouponsRemindSetting'),

  // Payments of and to a party.
  applyForRechargeMoney: operation<RechargeGift>('vx-mdm-applyForRechargeMoney'),
  payForRechargeMoney: operation<PaymentReply>('vx-mdm-payForRechargeMoney'),
  payForCollectMoney: operation<PaymentReply>('vx-rofa-saveBill'),
  payForGiveMoney: operation<PaymentReply>('vx-mdm-payForGiveMoney'),
  /** Takes the form with which all bills are cancelled. */
  cancelPayForRechargeMoney: ({
    jsonParam,
    ...params
  }: {
    jsonParam?: object;
    hashKey?: string;
  } = {}) => cancelRecharge({ ...params, ...jsonParam }),
  cancelPayForGiveMoney: operation('vx-mdm-canclePayForGiveMoney'),
  cancelPayForCollectMoney: operation('vx-mdm-canclePayForCollectMoney'),
  searchCollectMoneyList: operation('vx-rofa-sales-bill-list'),
  searchCollectMoneyDetail: readPayment('vx-rofa-getBillFull'),
  searchRechargeList: operation('vx-rofa-finInVipRechargeBill-listWithPayWays'),
  searchRechargeMoneyDetail: readPayment('vx-rofa-finInVipRechargeBill-getBillFull'),
  payMoneyList: operation('vx-mdm-payMoneyList'),
  payMoneyDetail: readPayment('vx-mdm-payMoneyDetail'),
  searchScoreList: operation<Rows<ScoreMove>>('vx-score-scoreAcctFlow-listByFlowCust'),
  searchCustomerBalanceNoteList: operation<Statement>('vx-mdm-searchCustomerBalanceNoteList'),
  searchSupplierBalanceNoteList: operation<Statement>('vx-mdm-searchSupplierBalanceNoteList'),
  ticketBatchConfirm: operation('vx-mdm-ticketBatchConfirm'),
};
