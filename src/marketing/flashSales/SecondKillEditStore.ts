import dayjs from 'dayjs';
import { action, computed, makeObservable, observable, runInAction } from 'mobx';
import type { Json } from '../../core/Json';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { shopNow } from '../../core/numbers/DateUtl';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { type FlashGoods, SecondKillApi } from './SecondKillApi';

const TIME = 'YYYY-MM-DD HH:mm:ss';
const FIELDS = [
  'startDate',
  'endDate',
  'limitFlag',
  'limitNum',
  'goodsItem',
  'execNum',
  'stockNum',
];

export const parseFormTime = (stored: string) => dayjs(stored).valueOf();
export const trimToHour = (date: Date) => dayjs(date).startOf('hour').toDate();

const textOf = fieldTexts(
  { startDate: 'startTime', endDate: 'endTime', execNum: 'flashPrice', stockNum: 'flashStock' },
  { limitFlag: 'limitBuy', limitNum: 'limitBuyNum', goodsItem: 'activityGoods' },
);

/** A flash sale while it is made or changed. */
export class SecondKillEditStore {
  readonly props = observable.map<string, Json>({}, { deep: false });
  isLoaded: boolean;
  dataHasEdit = false;
  private readonly loads = new NewestRequest();
  private readonly record = new SharedRecord<Json, unknown>({
    what: 'flash sale',
    send: (form, hashKey) => SecondKillApi.save({ jsonParam: { ...form, hashKey } }),
    readAnew: async () => {
      const now = new SecondKillEditStore(this.id);
      await now.load();
      return now.form;
    },
    textOf,
  });

  constructor(readonly id?: number) {
    this.isLoaded = !id;
    makeObservable(this, {
      isLoaded: observable,
      dataHasEdit: observable,
      set: action,
      isLimited: computed,
    });
  }

  async load() {
    const { id } = this;
    if (!id) return;
    await this.loads.apply(SecondKillApi.load({ jsonParam: { id } }), ({ data }) => {
      this.props.replace(data);
      this.record.opened(this.form);
      this.isLoaded = true;
      this.dataHasEdit = false;
    });
  }

  get isLimited() {
    return String(this.props.get('limitFlag')) === '1';
  }

  set(field: string, value: Json) {
    this.props.set(field, value);
    this.dataHasEdit = true;
  }

  /** What a time begins with where it is chosen. An end lies after the start, so that it can be taken as it is. */
  proposed(field: 'startDate' | 'endDate') {
    const [start, own] = [this.props.get('startDate'), this.props.get(field)];
    if (own || field === 'startDate') return trimToHour(own ? dayjs(own).toDate() : shopNow());
    return dayjs(trimToHour(start ? dayjs(start).toDate() : shopNow()))
      .add(1, 'hour')
      .toDate();
  }

  /** Takes a time, or says why not. */
  setTime(field: 'startDate' | 'endDate', date: Date): TextKey | undefined {
    const time = dayjs(date).format(TIME);
    const isStart = field === 'startDate';
    const [start, end] = isStart
      ? [time, this.props.get('endDate')]
      : [this.props.get('startDate'), time];
    if (start && end && end <= start) {
      return isStart ? 'startTimeBeforeEndTime' : 'endTimeLaterStartTime';
    }
    this.set(field, time);
    return undefined;
  }

  setLimitNum(text: string): TextKey | undefined {
    if (!/^(100|[1-9]?\d)$/.test(text)) return 'inputIntNumLimit';
    this.set('limitNum', text);
    return undefined;
  }

  setPrice(price: number) {
    this.set('execNum', NumberUtl.toFixed(price, stores.commonStore.priceScale));
  }

  chooseGoods(goods: FlashGoods) {
    this.set('goodsItem', goods);
  }

  private get form(): Json {
    const { id, ver } = Object.fromEntries(this.props);
    const { goodsItem, ...fields } = Object.fromEntries(
      FIELDS.map((field) => [field, this.props.get(field)]),
    );
    const { tenantSpuId, name } = goodsItem ?? {};
    return {
      ...(id && { id, ver }),
      ...fields,
      ...(goodsItem && { goodsItem: { tenantSpuId: Number(tenantSpuId), name } }),
    };
  }

  check(): TextKey | undefined {
    const { startDate, endDate, goodsItem, execNum, stockNum, limitNum } = this.form;
    if (!startDate) return 'selStartTime';
    if (!endDate) return 'selEndTime';
    if (endDate <= startDate) return 'endTimeLaterStartTime';
    if (this.isLimited && !(Number(limitNum) >= 1)) return 'pleaseInputLimitBuyNum';
    if (!goodsItem) return 'pleaseChooseGoods';
    if (!(execNum > 0)) return 'enterFlashPrice';
    return stockNum > 0 ? undefined : 'enterFlashStock';
  }

  async save() {
    const fault = this.check();
    if (fault) throw new Error(t(fault));
    await this.record.save(this.form);
    runInAction(() => {
      this.dataHasEdit = false;
    });
  }
}
