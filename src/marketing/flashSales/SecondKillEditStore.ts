import dayjs from 'dayjs';
import { action, computed, makeObservable, observable, runInAction } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { shopNow } from '../../core/numbers/DateUtl';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { type FlashGoods, type FlashSale, SecondKillApi } from './SecondKillApi';

const TIME = 'YYYY-MM-DD HH:mm:ss';
const FIELDS = ['startDate', 'endDate', 'limitFlag', 'limitNum', 'execNum', 'stockNum'] as const;

interface FlashForm extends Partial<Omit<FlashSale, 'goodsItem'>> {
  goodsItem?: Pick<FlashGoods, 'tenantSpuId' | 'name'>;
}

export const parseFormTime = (stored: string) => dayjs(stored).valueOf();
export const trimToHour = (date: Date) => dayjs(date).startOf('hour').toDate();

const textOf = fieldTexts(
  { startDate: 'startTime', endDate: 'endTime', execNum: 'flashPrice', stockNum: 'flashStock' },
  { limitFlag: 'limitBuy', limitNum: 'limitBuyNum', goodsItem: 'activityGoods' },
);

/** A flash sale while it is made or changed. */
export class SecondKillEditStore {
  readonly props = observable.map<string, unknown>({}, { deep: false });
  isLoaded: boolean;
  dataHasEdit = false;
  private readonly loads = new NewestRequest();
  private readonly record = new SharedRecord<FlashForm, unknown>({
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
      this.props.replace(Object.entries(data));
      this.record.opened(this.form);
      this.isLoaded = true;
      this.dataHasEdit = false;
    });
  }

  get sale() {
    return Object.fromEntries(this.props) as Partial<FlashSale>;
  }

  get isLimited() {
    return String(this.sale.limitFlag) === '1';
  }

  set<Field extends keyof FlashSale>(field: Field, value?: FlashSale[Field]) {
    this.props.set(field, value);
    this.dataHasEdit = true;
  }

  /** What a time begins with where it is chosen. An end lies after the start, so that it can be taken as it is. */
  proposed(field: 'startDate' | 'endDate') {
    const { startDate: start, [field]: own } = this.sale;
    if (own || field === 'startDate') return trimToHour(own ? dayjs(own).toDate() : shopNow());
    return dayjs(trimToHour(start ? dayjs(start).toDate() : shopNow()))
      .add(1, 'hour')
      .toDate();
  }

  /** Takes a time, or says why not. */
  setTime(field: 'startDate' | 'endDate', date: Date): TextKey | undefined {
    const time = dayjs(date).format(TIME);
    const isStart = field === 'startDate';
    const [start, end] = isStart ? [time, this.sale.endDate] : [this.sale.startDate, time];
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

  private get form(): FlashForm {
    const { id, ver, goodsItem } = this.sale;
    return {
      ...(id && { id, ver }),
      ...Object.fromEntries(FIELDS.map((field) => [field, this.sale[field]])),
      ...(goodsItem && {
        goodsItem: { tenantSpuId: Number(goodsItem.tenantSpuId), name: goodsItem.name },
      }),
    };
  }

  check(): TextKey | undefined {
    const { startDate, endDate, goodsItem, execNum = 0, stockNum = 0, limitNum } = this.form;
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
