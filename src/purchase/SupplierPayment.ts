import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { BillType } from '../bill/BillType';
import { returnTexts, surplusTexts } from '../bill/editor/payTexts';
import { BillPayment } from '../bill/payment/BillPayment';
import { ScanPayGuard } from '../bill/payment/ScanPayGuard';
import { AppAlert } from '../components/popup/AppAlert';
import { mentionError } from '../components/popup/mentionError';
import { NewestRequest } from '../core/loading/NewestRequest';
import { minus, plus } from '../core/numbers/DecimalMath';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { seesCosts } from '../core/rights/seesCosts';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { moneyText } from '../core/texts/moneyText';
import type { CustomerFigures } from '../customer/CustomerFigures';
import { depositTexts } from '../orders/delivery/depositTexts';
import { beginPayment } from './beginPayment';
import { mayPaySupplier } from './mayPaySupplier';
import { readSupplierFigures } from './readSupplierFigures';
import { refundOffDebt } from './refundOffDebt';
import { supplierCredit } from './supplierCredit';

/** What a supplier's bill says of its payment. */
export interface SupplierMoney {
  /** He has got so much for it, which is in no book of the shop yet. */
  paidMoney?: number;
  /** The shop's own order was paid in advance. */
  prepaid?: number;
}

interface Source {
  /** What the bill comes to; below 0 the supplier gives money back. */
  total: () => number;
  said: () => SupplierMoney | undefined;
  supplierId: () => number | undefined;
  isRefund?: () => boolean;
  isOrder?: () => boolean;
  date: () => string;
}

/** How a supplier's bill is paid as it is taken in: whoever does that, and from whichever page. */
export class SupplierPayment {
  readonly accounts = new BillPayment({
    bill: () => {
      const { isRefund, debt, paidMoney } = this;
      const due = minus(this.size, this.prepaid, this.credit);
      const own = isRefund && refundOffDebt(debt, due, paidMoney);
      return { due, ...own, isReturn: isRefund, isPurchase: true, isKnown: true };
    },
    offers: (account) => !ScanPayGuard.isScanPayAccount(account),
  });
  /** What the shop has with the supplier; absent where nobody could ask. */
  providerExtra?: Pick<CustomerFigures, 'balance' | 'orderRestMoney'> = undefined;
  private readonly balances = new NewestRequest();
  /** What somebody has read when he said that it is owed all the same. */
  private owed?: SupplierMoney = undefined;

  constructor(private readonly source: Source) {
    makeAutoObservable<SupplierPayment, 'source' | 'balances' | 'owed'>(this, {
      accounts: false,
      source: false,
      balances: false,
      owed: false,
      providerExtra: observableRef,
    });
  }

  get totalMoney() {
    return this.source.total();
  }

  private get size() {
    return Math.abs(this.totalMoney);
  }

  get isRefund() {
    return this.source.isRefund?.() ?? this.totalMoney < 0;
  }

  private get isAllowed() {
    const isOrder = Boolean(this.source.isOrder?.());
    if (!seesCosts() || !mayPaySupplier({ isOrder, date: this.source.date() })) return false;
    return !isOrder || stores.commonStore.scanStorageOrderEnableToPay;
  }

  /** Whether it can be paid along with being stored. */
  get isOffered() {
    const isAsked = stores.commonStore.systemParam.sc_qrImportShowPay === '1';
    return this.isAllowed && (isAsked || Boolean(this.source.isOrder?.()));
  }

  /**
   * What has changed hands by the supplier's bill, be it more than these goods cost: it is no debt, also where the shop
   * pays later.
   */
  get paidMoney() {
    const isDeposit = Boolean(this.source.isOrder?.());
    const isHisToSay = !isDeposit || PermissionSvc.hasPermission(Features.provider.payingMoney);
    return seesCosts() && isHisToSay ? Math.abs(Number(this.source.said()?.paidMoney) || 0) : 0;
  }

  /** What the deposit of the shop's own order pays. */
  get prepaid() {
    const deposit = this.source.isOrder?.() ? 0 : Number(this.source.said()?.prepaid) || 0;
    return this.isRefund ? 0 : Math.min(deposit, this.size);
  }

  /** What he has got in advance pays the rest before anybody does. */
  get credit() {
    if (this.isRefund) return 0;
    return Math.min(
      minus(this.size, this.prepaid),
      supplierCredit(this.providerExtra, this.prepaid),
    );
  }

  /** What he is owed. */
  private get debt() {
    return Math.max(0, -(Number(this.providerExtra?.balance) || 0));
  }

  async begin() {
    await this.loadProviderExtraInfo().catch(mentionError);
    runInAction(() => beginPayment(this.accounts, this.paidMoney));
  }

  /** What is left open, as bills have it: below 0 it is owed. */
  get balance() {
    return minus(plus(this.accounts.total, this.prepaid), this.size);
  }

  /** What the accounts leave open, or what the supplier gets besides, in words. */
  get balanceText() {
    const { isRefund, prepaid, credit, debt } = this;
    if (isRefund) {
      const bill = { billType: BillType.PURCHASE, otherDebt: -debt, endedDebt: 0 };
      return returnTexts(this.balance, bill).join('\n') || undefined;
    }
    const balance = plus(this.balance, credit);
    const covered = credit ? [`${t('payFromCredit')} ${moneyText(credit)}`] : [];
    const open =
      balance < 0
        ? [t('scanLeftOpen', { money: moneyText(-balance) })]
        : surplusTexts(balance, debt);
    return [...depositTexts(prepaid), ...covered, ...open].join('\n') || undefined;
  }

  /** The part of the form that says it. */
  get form() {
    const { balance, isRefund, accounts } = this;
    return {
      fin: { balance: isRefund && balance ? -balance : balance },
      payways: accounts.payways,
    };
  }

  /** Whether somebody has to say from where he has got it: once, unless his bill has changed since. */
  get isUnclear() {
    return this.paidMoney > 0 && this.owed !== this.source.said();
  }

  /** Money that the supplier has got already is no debt, unless somebody says so. */
  ask({ owe, pay }: { owe: () => void; pay: () => void }) {
    const stayOwed = () => {
      this.owed = this.source.said();
      owe();
    };
    AppAlert.alert(t('hint'), t('scanPaidQuestion', { money: moneyText(this.paidMoney) }), [
      { text: t('cancel') },
      { text: t('scanStillOwed'), onPress: stayOwed },
      { text: t('scanChooseAccount'), onPress: pay },
    ]);
  }

  private async loadProviderExtraInfo() {
    const traderId = this.source.supplierId();
    runInAction(() => {
      this.providerExtra = undefined;
    });
    if (!traderId) return;
    const request = readSupplierFigures(traderId, this.size);
    await this.balances.apply(request, ({ data }) => {
      this.providerExtra = data ?? {};
    });
  }
}
