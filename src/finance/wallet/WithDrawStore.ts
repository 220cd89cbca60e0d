import { makeAutoObservable } from 'mobx';
import { round } from '../../core/numbers/DecimalMath';
import { SaveKey } from '../../core/saving/SaveKey';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { seesBalances } from '../accounts/balanceText';
import type { WalletManagerStore } from './WalletManagerStore';
import { walletApi } from './walletApi';

const DECIMALS = 2;

/** One withdrawal from the wallet, while it is being written. */
export class WithDrawStore {
  money = 0;
  private readonly saveKey = new SaveKey('withdrawal');

  constructor(readonly wallet: WalletManagerStore) {
    makeAutoObservable<WithDrawStore, 'saveKey'>(this, { wallet: false, saveKey: false });
  }

  get balance() {
    return seesBalances() ? this.wallet.wallet?.balance : undefined;
  }

  setMoney(money: number) {
    this.money = money;
  }

  takeAll() {
    this.money = this.balance ?? 0;
  }

  /**
   * Money has left the wallet for good: another amount never goes over a former withdrawal. Only the
   * server says whether there is enough: after a lost answer the money may be missing for that reason.
   */
  async submit(ownAccountId?: number) {
    const { money } = this;
    if (money <= 0 || round(money, DECIMALS) !== money) throw new Error(t('withdrawalInvalid'));
    const { data } = await this.saveKey.save(
      (hashKey) => walletApi.fetchWithdrawApply({ money, ownAccountId, hashKey }),
      { text: moneyText(money) },
    );
    return data;
  }

  /** Rejects with a word for whoever lost the answer to the last one. */
  checkFormer() {
    return this.saveKey.checkFormer();
  }
}
