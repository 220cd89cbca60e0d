import { makeObservable, observableRef, runInAction } from 'mobx';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { AdvanceSaleStore } from '../pay/AdvanceSaleStore';
import type { PaidParty } from '../pay/CustomerPayStore';
import { type PaidRank, paidRankApi } from './paidRankApi';

/** Sells a customer a paid rank. */
export class SVIPOpenStore extends AdvanceSaleStore {
  readonly kind = 'OPEN_SVIP';
  rankItem?: PaidRank = undefined;

  constructor(
    readonly svipRankId: number,
    customer?: PaidParty,
  ) {
    super(customer);
    makeObservable(this, { rankItem: observableRef });
  }

  override async load() {
    await Promise.all([this.loadRankItem(), super.load()]);
  }

  async loadRankItem() {
    const { data } = await paidRankApi.load({ id: this.svipRankId });
    runInAction(() => {
      this.rankItem = data;
    });
  }

  override get isLoaded() {
    return Boolean(this.rankItem);
  }

  get submitBtnTitle() {
    const { totalMoney } = this;
    return `${t('sureOpenPaidRank')} ${totalMoney > 0 ? moneyText(totalMoney) : ''}`;
  }

  protected get price() {
    return this.rankItem?.price;
  }

  protected send(hashkey: string, savedId?: number) {
    const { price, paywaysItems: payways } = this;
    const main = { ...this.head(savedId), hashkey, svipId: this.svipRankId, price, money: price };
    return paidRankApi.sell({ jsonParam: { main, fin: { balance: 0 }, payways, ...this.answers } });
  }
}
