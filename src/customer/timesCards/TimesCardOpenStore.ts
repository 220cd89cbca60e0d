import { action, makeObservable, observableRef, runInAction } from 'mobx';
import { PayTypes, UN_PAY_ONLINE_TYPEID } from '../../bill/PayTypes';
import type { PayItem } from '../../bill/payment/payItems';
import { ScanPayGuard } from '../../bill/payment/ScanPayGuard';
import type { SaleFormPayWay } from '../../bill/saleForm';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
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

  /** A colleague has changed the card, or has taken it off the list. */
  protected override async readAnew() {
    const { data } = await timesCardApi.offered({ jsonParam: { id: this.card?.id, flag: 1 } });
    runInAction(() => {
      this.card = data.rows?.[0];
    });
    EventBus.emit(EventTypes.TIMES_CARD_OPEN);
    return [t('timesCard')];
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

  /** Those for scan pay come first. */
  override get shownAccounts() {
    const rank = ({ account }: PayItem) => Number(!ScanPayGuard.isScanPayAccount(account));
    return [...this.accounts.items].sort((a, b) => rank(a) - rank(b));
  }

  /** Each account on offer has a line, also without money. */
  private get accountLines(): SaleFormPayWay[] {
    const filled = this.paywaysItems;
    return this.shownAccounts.map(({ account: { id: accountId, chanId } }) => {
      const typeId = PayTypes[chanId] ?? UN_PAY_ONLINE_TYPEID;
      const isOnline = typeId === UN_PAY_ONLINE_TYPEID;
      const flags = isOnline ? { payFlag: 0, tallyType: 2 } : { payFlag: 1, tallyType: 1 };
      const own = filled.find((way) => way.accountId === accountId);
      return own ?? { typeId, accountId, money: 0, ...flags };
    });
  }

  protected send(hashkey: string, savedId?: number) {
    const { card, totalMoney, accountLines: payways } = this;
    const line = { timesCardId: card?.id, price: card?.price, num: 1, money: card?.price };
    const main = { ...this.head(savedId), hashkey, totalMoney };
    return timesCardApi.sell({
      jsonParam: { main, details: [line], fin: { balance: 0 }, payways, ...this.answers },
    });
  }
}
