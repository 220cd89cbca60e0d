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
import { CustomerPayStore } from './CustomerPayStore';
import type { Entries } from './enterAgain';

const CARD_PAYMENT = 4;

/** The shop pays a supplier, from one account and never online. */
export class SupplierPaymentStore extends CustomerPayStore {
  readonly kind = 'pay';
  protected override readonly movesParts = true;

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

  override get refusal() {
    return this.paywaysItems.length > 1 ? t('onlyOneAccountForSupplier') : super.refusal;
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
    if (!this.paywaysItems.length) throw new Error(t('enterAmountFirst'));
    if (this.refusal) throw new Error(this.refusal);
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
