import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { Account } from '../../finance/accountApi';
import { numberOf } from './CustomerPayStore';
import { RechargeStore } from './RechargeStore';

/** A customer gets money of his balance back: a recharge below 0, which nobody has to type so. */
export class BalanceRefundStore extends RechargeStore {
  override setAmount(value: number | string, account: Account) {
    super.setAmount(-Math.abs(numberOf(value)), account);
  }

  /** What is typed on one other account comes here. */
  override moveMoney(account: Account) {
    const [from, ...others] = this.accounts.filled;
    if (from && !others.length && from.account.id !== account.id) {
      this.setAmount(0, from.account);
      this.setAmount(from.value, account);
    }
    return !this.accounts.amountOn(account);
  }

  /** What is typed there is paid beside the others. */
  override tapAmount() {
    this.touch();
  }

  override giftMoneyChange(text: string) {
    super.giftMoneyChange(String(-Math.abs(numberOf(text))));
  }

  override giftScoreChange(text: string) {
    super.giftScoreChange(String(-Math.abs(numberOf(text))));
  }

  override get submitBtnTitle() {
    return `${t('refundBalance')} ${moneyText(Math.abs(this.totalMoney))}`;
  }
}
