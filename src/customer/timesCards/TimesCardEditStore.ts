import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { divide, times } from '../../core/DecimalMath';
import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import { SaveKey } from '../../core/SaveKey';
import { RecordForm } from '../care/RecordForm';
import { type CustomerTimesCard, type TimesCard, timesCardApi } from './timesCardApi';

/** A held card in the words of an offered one: what it is still worth, and the uses that are left. */
function asHeld({ title, price, totalTimes, remainTimes, flag, servGoods }: CustomerTimesCard) {
  const worth = Number(divide(times(price, remainTimes), totalTimes).toFixed(2));
  return { title, price: worth, times: remainTimes, flag, servGoods };
}

/** One card: new, on offer, ended, or in a customer's hands. Only the first two can be edited. */
export class TimesCardEditStore {
  readonly form: RecordForm<TimesCard>;
  private readonly saveKey = new SaveKey('times card');

  constructor(
    readonly card?: TimesCard,
    public cardItem?: CustomerTimesCard,
  ) {
    this.form = new RecordForm<TimesCard>(cardItem ? asHeld(cardItem) : card);
    makeAutoObservable<TimesCardEditStore, 'saveKey'>(this, {
      form: false,
      card: false,
      cardItem: observableRef,
      saveKey: false,
    });
  }

  /** The customer may have used it meanwhile. */
  async renew() {
    const { id, compId } = this.cardItem ?? {};
    const { data } = await timesCardApi.ofCustomer({ jsonParam: { id, compId } });
    const [card] = data.rows ?? [];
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
    const { id, ver, title, price, times: uses, servGoods } = this.form.record;
    const jsonParam = { id, ver, title, price, times: uses, servGoods };
    await this.saveKey.save((hashKey) =>
      timesCardApi.save({ jsonParam: { ...jsonParam, hashKey } }),
    );
    this.form.finish();
  }

  /** Nobody can buy it any more. */
  async stop() {
    const { id, ver } = this.form.record;
    await timesCardApi.stop({ jsonParam: { id, ver, hashKey: `stop card ${id}` } });
    this.form.finish();
  }
}
