import { action, makeObservable, observableRef } from 'mobx';
import { t } from '../../core/i18n';
import { moneyText } from '../../core/moneyText';
import { AdvanceSaleStore } from '../pay/AdvanceSaleStore';
import type { PaidParty } from '../pay/CustomerPayStore';
import { type TimesCard, timesCardApi } from './timesCardApi';

/** Sells a customer a card for a number of uses. */
export class TimesCardOpenStore extends AdvanceSaleStore {
  readonly kind = 'time_card';
  card?: TimesCard = undefined;

  constructor(customer?: PaidParty, card?: TimesCard) {
    super(customer);
    this.card = card;
    makeObservable(this, { card: observableRef, setCard: action });
  }

  get submitBtnTitle() {
    const { totalMoney } = this;
    return `${t('sureOpenTimesCard')} ${totalMoney > 0 ? moneyText(totalMoney) : ''}`;
  }

  setCard(card: TimesCard) {
    this.card = card;
    this.touch();
  }

  protected get price() {
    return this.card?.price;
  }

  protected override get wrongSum() {
    return t('checkPayBill');
  }

  protected override check() {
    if (!this.card) throw new Error(t('pleaseSelTimesCard'));
    super.check();
  }

  protected send(hashkey: string, savedId?: number) {
    const { card, totalMoney, paywaysItems: payways } = this;
    const line = { timesCardId: card?.id, price: card?.price, num: 1, money: card?.price };
    const main = { ...this.head(savedId), hashkey, totalMoney };
    return timesCardApi.sell({
      jsonParam: { main, details: [line], fin: { balance: 0 }, payways },
    });
  }
}
