import { action, makeObservable } from 'mobx';
import { AccountsTypes } from '../../bill/AccountsTypes';
import { ScanPayGuard } from '../../bill/payment/ScanPayGuard';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { Account } from '../../finance/accountApi';
import { getAccountType } from '../../finance/accountType';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { CustomerPayStore, type PaidParty } from './CustomerPayStore';
import type { Entries } from './enterAgain';

const CARD_PAYMENT = 4;

/** The shop pays a supplier, from one account and never online. */
export class SupplierPaymentStore extends CustomerPayStore {
  readonly kind = 'pay';

  constructor(party?: PaidParty, billId?: number) {
    super(party, billId);
    makeObservable(this, { clearPayWayData: action });
  }

  protected override offers(account: Account) {
    return super.offers(account) && !ScanPayGuard.isScanPayAccount(account);
  }

  get submitBtnTitle() {
    return `${t('confirmPayingMoney')} ${moneyText(this.totalMoney)}`;
  }

  /** Account and amount are one thing: with those of two people it would stand on two accounts. */
  protected override get amounts(): Entries {
    const all = Object.values(super.amounts);
    const enter = () => {
      for (const amount of all) amount.enter();
    };
    return { money: { name: t('money'), value: this.payText, enter } };
  }

  /** He is paid from one account: what is typed after the tap takes the place of what came there. */
  override tapAmount(account: Account) {
    this.moveMoney(account);
  }

  /** Back to the saved amounts, or to none. */
  clearPayWayData() {
    this.accounts.close();
    this.accounts.open(this.editData?.payways);
  }

  protected async loadBalance(traderId: number) {
    const { shopId } = stores.commonStore;
    const who = { traderKind: 1, traderCap: 2, traderId, shopId };
    return (await CustomerApiSvc.fetchScoreAndBalance(who)).data;
  }

  protected async loadBill(id: number) {
    const { data } = await CustomerApiSvc.payMoneyDetail({ id, wrapper: true, jsonParam: { id } });
    return data;
  }

  protected override get owedMoney() {
    const isSeen = PermissionSvc.hasGeneralPermission(Generals.providerBalance);
    return isSeen && !this.isEdit ? Math.max(0, -(Number(this.balanceInfo?.realBalance) || 0)) : 0;
  }

  protected check() {
    const { paywaysItems: ways } = this;
    if (!ways.length) throw new Error(t('enterAmountFirst'));
    if (ways.length === 1) return;
    this.clearPayWayData();
    throw new Error(t('onlyOneAccountForSupplier'));
  }

  protected send(hashKey: string, savedId?: number) {
    const [{ accountId, money }] = this.paywaysItems;
    const account = this.accounts.filled[0]?.account;
    const isCard =
      account && getAccountType(account.acctType, account.chanId) === AccountsTypes.CARD;
    const payment = { accountId, payMoney: String(money), ...(isCard && { payCap: CARD_PAYMENT }) };
    const head = this.head(savedId);
    const seen = !head.id && { seen: { balance: this.balanceInfo?.balance } };
    return CustomerApiSvc.payForGiveMoney({
      jsonParam: { ...head, hashKey, ...payment, ...seen, ...this.answers },
    });
  }
}
