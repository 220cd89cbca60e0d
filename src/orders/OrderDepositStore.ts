import { makeObservable, observableRef, runInAction } from 'mobx';
import { ScanPayGuard } from '../bill/payment/ScanPayGuard';
import type { SaleFormPayWay } from '../bill/saleForm';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { t } from '../core/texts/i18n';
import { moneyText } from '../core/texts/moneyText';
import { CustomerPayStore } from '../customer/pay/CustomerPayStore';
import type { Account } from '../finance/accountApi';
import type { OrderMain } from './delivery/OrderDetailsStore';
import { OrderApi } from './OrderApi';

/** What a customer pays today for goods that he waits for. */
export class OrderDepositStore extends CustomerPayStore {
  readonly kind = 'receipt';
  override readonly isInAdvance = true;
  override readonly isForBill = true;
  protected override readonly movesParts = true;
  order?: OrderMain = undefined;

  constructor(
    readonly orderId: number,
    /** What was entered before somebody said that it is for this order. */
    private readonly entered: readonly SaleFormPayWay[] = [],
  ) {
    super();
    makeObservable(this, { order: observableRef });
  }

  override async load() {
    // Many pay only a part: nothing stands there by itself.
    if (!this.totalMoney) this.accounts.payNothing();
    await this.readOrder();
    await super.load();
    if (this.totalMoney) return;
    for (const { accountId, money } of this.entered) {
      const item = this.shownAccounts.find(({ account }) => account.id === accountId);
      if (item) this.setAmount(money, item.account);
    }
  }

  /** Somebody else may have taken money for it meanwhile. */
  protected override async readAnew() {
    await this.readOrder();
    return super.readAnew();
  }

  private async readOrder() {
    const { data } = await OrderApi.loadOrderDetails({
      id: this.orderId,
      isPend: 0,
      wrapper: true,
    });
    const { main } = data;
    runInAction(() => {
      this.order = main;
      this.party = { id: main.compId, name: main.vxCaption?.compId ?? main.compName };
    });
  }

  /** Nobody pays for an order that couldn't be read. */
  override get isLoaded() {
    return Boolean(this.order);
  }

  get submitBtnTitle() {
    return `${t('receiveDeposit')} ${moneyText(this.totalMoney)}`;
  }

  /** It comes by a tap on an account, as everywhere. */
  protected override get owedMoney() {
    return Number(this.order?.unpaid) || 0;
  }

  /** Whoever pays by scanning does so with the order itself. */
  protected override offers(account: Account) {
    return !ScanPayGuard.isScanPayAccount(account);
  }

  protected loadBalance(custId: number) {
    return this.customerBalance(custId);
  }

  protected loadBill(): Promise<never> {
    return Promise.reject(new Error(t('listFailed')));
  }

  protected check() {
    if (!this.paywaysItems.length) throw new Error(t('enterAmountFirst'));
  }

  protected async send(hashKey: string) {
    const { orderId: id, paywaysItems: payways, order } = this;
    const reply = await OrderApi.pay({ jsonParam: { id, ver: order?.ver, payways, hashKey } });
    EventBus.emit(EventTypes.SYNC_SALE_ORDER);
    EventBus.emit(EventTypes.SYNC_SALE_ORDER_DETAILS);
    return reply;
  }
}
