import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { BillResult } from '../../bill/editor/BillResult';
import { staffsOf } from '../../bill/editor/billStaff';
import type { StaffItem } from '../../bill/editor/StaffItem';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { SaveKey } from '../../core/saving/SaveKey';
import { t } from '../../core/texts/i18n';
import { POSITIVE } from './positiveNumber';
import { type CustomerTimesCard, timesCardApi } from './timesCardApi';

function tellUsed() {
  EventBus.emit(EventTypes.SYNC_SALE);
  EventBus.emit(EventTypes.COUPONS_TIMECARDS_REFRESH);
}

/** Books uses of a customer's card. */
export class UseTimesCardStore {
  cardItem?: CustomerTimesCard = undefined;
  /** Chosen before a card is. */
  customer?: { id: number; name?: string } = undefined;
  useTimes = 1;
  staff?: StaffItem = undefined;
  rem = '';
  private readonly saveKey = new SaveKey(() => `use of card ${this.cardItem?.id}`, tellUsed);

  constructor(
    /** The customer and his card can be chosen. */
    readonly enableEdit: boolean,
    cardItem?: CustomerTimesCard,
  ) {
    this.cardItem = cardItem;
    makeAutoObservable<UseTimesCardStore, 'saveKey'>(this, {
      cardItem: observableRef,
      customer: observableRef,
      staff: observableRef,
      enableEdit: false,
      saveKey: false,
    });
  }

  async load() {
    const [staff] = await staffsOf();
    runInAction(() => {
      this.staff ??= staff;
    });
    await Promise.all([this.readCard(), this.meetCard()]);
  }

  /** It has been used since the page was opened with it. */
  private async readCard() {
    const { cardItem } = this;
    if (!cardItem) return;
    const { id, compId } = cardItem;
    const { data } = await timesCardApi.ofCustomer({ jsonParam: { id, compId } });
    const card = data.rows?.find((row) => row.id === id);
    if (card && this.cardItem === cardItem) this.setCard(card);
  }

  /** Rejects with a word for whoever lost the answer to the last use. */
  async meetCard() {
    if (this.cardItem) await this.saveKey.checkFormer();
  }

  /** Takes the only card that the customer can use; says whether there is anything left to choose. */
  async setCustomer(customer: { id: number; name?: string }) {
    this.customer = customer;
    this.cardItem = undefined;
    const jsonParam = { compId: customer.id, flag: 1, pageSize: 2, pageNo: 1 };
    const { data } = await timesCardApi.ofCustomer({ jsonParam });
    if (this.customer !== customer) return;
    const cards = data.rows ?? [];
    if (cards.length === 1) this.setCard(cards[0]);
    return cards.length;
  }

  setCard(card: CustomerTimesCard) {
    this.cardItem = card;
  }

  setUseTimes(num: number) {
    this.useTimes = num;
  }

  setStaff(staff: StaffItem) {
    this.staff = staff;
  }

  setRem(rem: string) {
    this.rem = rem;
  }

  /** Why so many can't be booked. */
  faultOf(text: string) {
    const left = this.cardItem?.remainTimes;
    if (!POSITIVE.test(text)) return t('inputThanZero');
    return left && Number(text) > left ? t('inputUseTimesTip') : undefined;
  }

  /** What is in the way with the card as it is now. */
  get fault() {
    const { cardItem, useTimes } = this;
    if (!cardItem) return t(this.customer ? 'pleaseSelTimesCard' : 'selectCustomer');
    const fault = this.faultOf(String(useTimes));
    return fault ?? (useTimes > cardItem.remainTimes ? t('inputUseTimesTip') : undefined);
  }

  async save(): Promise<BillResult> {
    const { fault, cardItem, useTimes, staff, rem } = this;
    if (fault || !cardItem) throw new Error(fault);
    const { id, title, compName } = cardItem;
    const use = { id, useTimes, ownerId: staff?.id, rem };
    const text = `${title} ${t('usesOf', { num: useTimes })}`;
    const { data } = await this.saveKey.save(
      (hashKey) => timesCardApi.use({ jsonParam: { ...use, hashKey } }),
      { text },
    );
    const extraInfo = { title, useTimes };
    return Object.assign(new BillResult(), {
      val: data.val,
      billNo: data.billNo,
      ver: data.ver,
      customer: compName,
      extraInfo,
      customerID: cardItem.compId,
      date: DateUtl.currentTime(),
    });
  }
}
