import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { divide, times } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { t } from '../../core/texts/i18n';
import { RecordForm } from '../care/RecordForm';
import { type CustomerTimesCard, type TimesCard, timesCardApi } from './timesCardApi';

/** A held card in the words of an offered one: what it is still worth, and the uses that are left. */
function asHeld({ title, price, totalTimes, remainTimes, flag, servGoods }: CustomerTimesCard) {
  const worth = Number(divide(times(price, remainTimes), totalTimes).toFixed(2));
  return { title, price: worth, times: remainTimes, flag, servGoods };
}

/** What of an offered card is saved. */
const formOf = ({ id, ver, title, price, times: uses, servGoods }: Partial<TimesCard>) => ({
  id,
  ver,
  title,
  price,
  times: uses,
  servGoods: servGoods && { id: servGoods.id, name: servGoods.name },
});

type CardForm = ReturnType<typeof formOf>;

/** One card: new, on offer, ended, or in a customer's hands. Only the first two can be edited. */
export class TimesCardEditStore {
  readonly form: RecordForm<TimesCard>;
  private readonly shared = new SharedRecord({
    what: 'times card',
    send: (form: CardForm, hashKey: string) =>
      timesCardApi.save({ jsonParam: { ...form, hashKey } }),
    readAnew: async () => {
      const { data } = await timesCardApi.offered({ jsonParam: { id: this.card?.id } });
      return formOf(data.rows?.[0] ?? {});
    },
    textOf: fieldTexts(
      { title: 'timesCardName', price: 'price', times: 'timesCardTimes' },
      { servGoods: 'availableSer' },
    ),
  });

  constructor(
    readonly card?: TimesCard,
    public cardItem?: CustomerTimesCard,
  ) {
    this.form = new RecordForm<TimesCard>(cardItem ? asHeld(cardItem) : card);
    this.shared.opened(card && formOf(card));
    makeAutoObservable<TimesCardEditStore, 'shared'>(this, {
      form: false,
      card: false,
      cardItem: observableRef,
      shared: false,
    });
  }

  /** The customer may have used it or given it back meanwhile. */
  async renew() {
    const { id, compId } = this.cardItem ?? {};
    const { data } = await timesCardApi.ofCustomer({ jsonParam: { id, compId } });
    const [found] = data.rows ?? [];
    // Its bill has been cancelled.
    const card = found ?? (this.cardItem && { ...this.cardItem, remainTimes: 0, flag: 0 });
    if (!card) return;
    runInAction(() => {
      this.cardItem = card;
      this.form.load(asHeld(card));
    });
  }

  get type() {
    return this.card || this.cardItem ? 'query' : 'new';
  }

  get enableEdit() {
    const isOffered = !this.cardItem && (!this.card || this.card.flag === 1);
    return isOffered && PermissionSvc.hasPermission(Features.timesCard.timesCard);
  }

  /** What is missing before it can be saved. */
  get fault() {
    const { title, price, times: uses, servGoods } = this.form.record;
    if (!title?.trim()) return t('inputTCName');
    if (!price) return t('inputTCPrice');
    if (!uses) return t('inputTCTimes');
    return servGoods ? undefined : t('selAvailableSer');
  }

  async save() {
    await this.shared.save(formOf(this.form.record));
    this.form.finish();
  }

  /** Nobody can buy it any more. */
  async stop() {
    const { id, ver } = this.form.record;
    await timesCardApi.stop({ jsonParam: { id, ver, hashKey: `stop card ${id}` } });
    this.form.finish();
  }
}
