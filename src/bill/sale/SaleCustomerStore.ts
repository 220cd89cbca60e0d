import { runInAction } from 'mobx';
import { AppLogger } from '../../core/AppLogger';
import { plus } from '../../core/DecimalMath';
import { Generals } from '../../core/Generals';
import { loadInBackground } from '../../core/loadAgain';
import { saveStep } from '../../core/saveStep';
import { stores } from '../../core/stores';
import { CustomerApiSvc } from '../../customer/CustomerApiSvc';
import type { CustomerFigures } from '../../customer/CustomerFigures';
import { VipCardApi } from '../../customer/card/VipCardApi';
import { customerProviderLookup } from '../../customer/customerProviderLookup';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { askTwice } from '../../net/askTwice';
import { BillApiSvc, type SaveReply } from '../editor/BillApiSvc';
import type { BillCustomer } from '../editor/BillCustomer';
import { couponLimitOf } from '../paying/coupons/couponLimitOf';
import { SalePayStore } from './SalePayStore';

const CUSTOMER = { traderKind: 2, traderCap: 2 };
const PRICE_TYPES = 5;

/** Money that nobody could tell isn't 0. */
const UNKNOWN = {
  balance: undefined,
  storedBalance: undefined,
  giftBalance: undefined,
  score: undefined,
  vipId: 0,
  haveAct: false,
  haveCoup: false,
  vipFlag: false,
};

function figuresOf(data: CustomerFigures = {}) {
  return {
    balance: data.balance,
    storedBalance: data.storedBalance,
    giftBalance: data.giftBalance ?? 0,
    score: data.score,
    orderRestMoney: data.orderRestMoney ?? '0',
    vipId: data.vipId ?? 0,
    haveAct: data.haveAct ?? false,
    haveCoup: data.haveCoup ?? false,
    vipFlag: Number(data.vipFlag ?? 0) === 1,
  };
}

type Confirm = () => Promise<boolean>;
type Check = (customer: BillCustomer) => Promise<boolean>;

const yes = async () => true;

/** Who buys, with his money, points and coupons, and the prices that he gets. */
export abstract class SaleCustomerStore extends SalePayStore {
  /** The finance record of an edited bill: balances are told as if it had never been. */
  finIoId = 0;
  private couponError?: Error = undefined;

  /**
   * Chooses the customer, or none. `check` may refuse him; `confirm` says whether the goods that are
   * on the bill get his prices, and is asked only where these are others. Goods that come while his
   * terms still load were meant for him.
   */
  async setCustomer(
    customer: BillCustomer | null | undefined,
    confirm: Confirm = yes,
    check: Check = yes,
  ) {
    const next = customer?.id ? customer : null;
    if (next && !(await check(next))) return;
    const hasGoods = this.details.size > 0;
    runInAction(() => {
      if (this.customer?.id !== next?.id) this.forgetFormerPrices();
      this.customer = next && { ...next };
      this.usedCoups = [];
      this.verifySaleInfo = { billIds: '', balance: 0 };
      this.scorePayment.switchOff();
    });
    await this.loadCustExtInfo();
    if (this.customer?.id === next?.id) await this.applyCustomerTerms(hasGoods ? confirm : yes);
  }

  /**
   * Brings the customer's money and membership up to date. Without an answer the discount stays that
   * the device knows, and his money is unknown.
   */
  async loadCustExtInfo() {
    const { customer } = this;
    if (!customer) return;
    const { commonStore } = stores;
    const { shopId, useScore, scoreDeductionRule } = commonStore;
    if (useScore && !scoreDeductionRule) {
      await loadInBackground(() => commonStore.loadScoreGenerateRules());
    }
    const apply = (values: Partial<BillCustomer>) => {
      if (this.customer?.id !== customer.id) return;
      runInAction(() => Object.assign(this.customer as BillCustomer, values));
    };
    apply(UNKNOWN);
    try {
      const { data } = await this.fetchFigures(customer.id);
      apply({
        ...figuresOf(data),
        discount: data.discount ?? 1,
        svip: data.svip,
      });
      this.checkActStatus();
      const reply = await CustomerApiSvc.fetchLastSaleDays({ compId: customer.id, shopId });
      apply({ lastDays: reply.data?.days });
    } catch (error) {
      AppLogger.logDefault(`销售开单用户基础数据获取失败：${(error as Error).message}`);
    }
  }

  private fetchFigures(traderId: number | string) {
    const { finIoId, seesBalance, salesMoney, otherCost } = this;
    // Coupons and points may still be taken off the bill again.
    const due = plus(Math.abs(salesMoney), otherCost);
    const { shopId } = stores.commonStore;
    const who = { ...CUSTOMER, traderId, shopId, finIoId, showGiftBalance: true };
    const form = seesBalance ? who : { ...who, due };
    return askTwice(() => CustomerApiSvc.fetchScoreAndBalance(form));
  }

  override async goOnAsNew() {
    const message = await super.goOnAsNew();
    this.finIoId = 0;
    await this.loadCustExtInfo();
    return message;
  }

  /** The saved bill counts neither against its own customer nor against itself. */
  override async continueSavedBill(reply: SaveReply) {
    await super.continueSavedBill(reply);
    this.finIoId = reply.val;
    await this.loadCustExtInfo();
    await this.calculateAnew();
  }

  /** Who may not see what the customer has is told only whether it pays this bill. */
  get seesBalance() {
    return stores.commonStore.hasGeneralPermission(Generals.customerBalance);
  }

  /** The balances changed elsewhere; only the chosen customer's are of interest. */
  async updateCustBalance(customerId: number | string) {
    const isChosen = () => String(this.customer?.id) === String(customerId);
    const apply = (values: Partial<BillCustomer>) => {
      if (isChosen()) runInAction(() => Object.assign(this.customer as BillCustomer, values));
    };
    if (!isChosen()) return;
    const reply = await this.fetchFigures(customerId).catch(() => undefined);
    apply(reply ? figuresOf(reply.data) : UNKNOWN);
  }

  /** Makes a customer for a membership card and chooses him. */
  async createCustomer(cardNo: string, confirm?: Confirm) {
    const { data } = await saveStep(`card ${cardNo}`, 'create', (hashKey) =>
      VipCardApi.createCustomer({ jsonParam: { cardNo }, hashKey }),
    );
    await DbSyncSvc.execTask('sc_user_cust', true);
    await this.setCustomer(await customerProviderLookup.fetchCustomerItem(data.val), confirm);
  }

  /** Chooses the holder of a membership card; answers false when nobody holds it. */
  async setCustomerWithCardID(cardNo: string, confirm?: Confirm, check?: Check) {
    const { data } = await VipCardApi.fetchCustomer({ jsonParam: { cardNo } });
    if (!data?.id) return false;
    const local = await customerProviderLookup.fetchCustomerItem(data.id);
    await this.setCustomer(local.id ? local : data, confirm, check);
    return true;
  }

  get showCoups() {
    return !this.isOrder && Boolean(this.customer?.haveCoup);
  }

  /** Makes sure that the customer's coupons are those for the bill as it is. */
  async readCoupons() {
    await this.lastMatch;
    if (this.couponError) await this.checkActStatus();
    if (this.couponError) throw this.couponError;
  }

  protected async loadCoups(isCurrent: () => boolean) {
    const { customer } = this;
    this.couponError = undefined;
    if (!customer || !this.showCoups) return;
    const jsonParam = { ...this.calculationParam, details: this.calculatedLines };
    const reply = await askTwice(() => BillApiSvc.fetchUsableCoupons({ jsonParam })).catch(
      (error: Error) => error,
    );
    if (!isCurrent() || this.customer?.id !== customer.id) return;
    if (reply instanceof Error) {
      this.couponError = reply;
      return;
    }
    const { usableCoups = [], optiCoup = [] } = reply.data ?? {};
    const sold = this.detailItems.filter(({ num }) => num > 0);
    const couponNumLimit = couponLimitOf(
      stores.commonStore.businessParams.sales_bill_coupon_num_limit,
      plus(0, ...sold.map(({ num }) => num)),
    );
    runInAction(() => {
      Object.assign(this.customer as BillCustomer, { usableCoups, optiCoup, couponNumLimit });
      // A coupon that no longer fits the goods would keep the bill from being saved.
      const usable = new Map(
        usableCoups.filter(({ usableFlag }) => usableFlag === 1).map((c) => [c.mineId, c]),
      );
      this.usedCoups = this.usedCoups.flatMap(({ mineId }) => usable.get(mineId) ?? []);
    });
  }

  /** What a new piece of goods gets off before anybody changes it. */
  protected get usualDiscount() {
    const { discountMode } = stores.commonStore;
    const followsCustomer = this.customer && (discountMode === '0' || discountMode === '1');
    return followsCustomer ? Number(this.customer?.discount) || 1 : this.defaultDiscount;
  }

  private async applyCustomerTerms(confirm: Confirm) {
    const { customer } = this;
    const { enableMultiplePrice, defaultPriceType } = stores.commonStore;
    const ownType = Number(customer?.priceType);
    const hasOwnType = ownType >= 1 && ownType <= PRICE_TYPES;
    runInAction(() => {
      if (enableMultiplePrice) {
        this.setPriceType(hasOwnType ? ownType : defaultPriceType);
      }
      this.discount = this.usualDiscount;
    });
    const isCurrent = () => this.customer?.id === customer?.id;
    await this.loadDetailItemsLastPrice().catch(() => undefined);
    if (isCurrent() && this.hasOtherPrices && (await confirm()) && isCurrent()) this.updatePrice();
  }
}
