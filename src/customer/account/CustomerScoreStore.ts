import { action, computed, makeObservable, observableRef } from 'mobx';
import type { DateBounds } from '../../components/filter/dateBounds';
import { FilterType } from '../../components/filter/FilterType';
import { ALL_SHOPS, defaultRange, firstShop } from '../../components/filter/firstConditions';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { SlideFilterStore } from '../../components/filter/SlideFilterStore';
import { shopOptions } from '../../components/filter/shopOptions';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { sectionsByDay } from '../../components/list/sectionsByDay';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { minus } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { CustomerApiSvc, type ScoreMove } from '../CustomerApiSvc';

const CUSTOMER = 2;

/** What changes points, by the server's number, in the order of the filter. */
const KINDS: [bizType: number, title: TextKey][] = [
  [1112, 'salesBilling'],
  [6200, 'scoreImprove'],
  [6100, 'scoreExchange'],
  [7100, 'recharge'],
  [7120, 'paidMemberIssueCoupon'],
  [6110, 'returnPoints'],
  [6120, 'rechargeGift'],
];
const ADJUSTMENT = 6200;

const titles = new Map<number, TextKey>([...KINDS, [5801, 'initPoints']]);

/** Why points changed: "调整积分 (补录)", "销售开单 (多倍积分)". */
export function scoreTitle({ bizType, rem, scoreTimesFlag, vxCaption }: Partial<ScoreMove>) {
  const title = titles.get(Number(bizType));
  const name = title ? t(title) : (vxCaption?.bizType ?? '');
  const notes = [
    ...(rem && Number(bizType) === ADJUSTMENT ? [rem] : []),
    ...(Number(scoreTimesFlag) ? [t('multiIntegral')] : []),
  ];
  return [name, ...notes.map((note) => `(${note})`)].join(' ');
}

/** Every change of one customer's points. */
export class CustomerScoreStore extends ListBaseStore<ScoreMove> {
  /** The filter panel as it was left, and what was chosen there. */
  readonly panel = new SlideFilterStore();
  filterParams: { date?: DateBounds; shopId?: string; bizTypeIn?: string[] } = {
    date: defaultRange(),
  };
  private readonly saveKey = new SaveKey(
    () => `points of ${this.custId}`,
    () => this.tellChanged(),
  );

  constructor(readonly custId: number) {
    super();
    makeObservable(this, {
      filterParams: observableRef,
      period: computed,
      sections: computed,
      updateFilterParams: action,
    });
  }

  updateFilterParams(chosen: CustomerScoreStore['filterParams']) {
    this.filterParams = chosen;
  }

  /** Above the list; what else was chosen in the panel stays. */
  chooseDays({ start, end }: DateBounds) {
    this.updateFilterParams(this.panel.choose(this.filterDataSource, 'date', { start, end }));
  }

  /** Today, if no day was chosen. */
  get period(): DateBounds {
    const { start, end } = this.filterParams.date ?? {};
    const today = DateUtl.currentDate();
    return start || end ? { start, end } : { start: today, end: today };
  }

  /** By more than its days, which stand above the list. */
  get isFiltered() {
    const { bizTypeIn = [], shopId = firstShop() } = this.filterParams;
    return bizTypeIn.length > 0 || shopId !== firstShop();
  }

  get sections() {
    return sectionsByDay(this.dataSource, ({ proDate }) => proDate);
  }

  get filterDataSource(): SlideFilterItem[] {
    const shop = { key: 'shopId', title: t('shop'), ...shopOptions(firstShop()) };
    return [
      {
        key: 'date',
        title: t('date'),
        filterType: FilterType.DateType,
        showExt: true,
        result: defaultRange(),
      },
      ...(stores.commonStore.enableCheckMultiShopBill ? [shop] : []),
      {
        key: 'bizTypeIn',
        title: t('billKind'),
        filterType: FilterType.MultiSelectType,
        options: KINDS.map(([key, title]) => ({ key: String(key), title: t(title) })),
      },
    ] as SlideFilterItem[];
  }

  override formData(): ListParams {
    const { enableCheckMultiShopBill, shopId: ownShop } = stores.commonStore;
    const { bizTypeIn = [], shopId = firstShop() } = this.filterParams;
    const { start, end } = this.period;
    const asked = enableCheckMultiShopBill ? shopId : ownShop;
    return {
      traderKind: String(CUSTOMER),
      traderId: this.custId,
      proDateGte: start,
      proDateLte: end,
      ...(asked !== ALL_SHOPS && { shopId: asked }),
      ...(bizTypeIn.length > 0 && { bizTypeIn: bizTypeIn.join() }),
    };
  }

  executeRequest(params: ListParams) {
    return CustomerApiSvc.searchScoreList(params);
  }

  /** Rejects with a word for whoever lost the answer to his last correction. */
  meetCustomer() {
    return this.saveKey.checkFormer();
  }

  private tellChanged() {
    EventBus.emit(EventTypes.SCORE_BALANCE_REFRESH);
    stores.partyLists?.renewParty(this.custId, 'customer');
    this.reload().catch(() => undefined);
  }

  /** What the customer has now, with a correction that nobody had heard of; rejects when nobody can say. */
  async loadScore(): Promise<number> {
    await this.saveKey.lostAnswer();
    const { shopId } = stores.commonStore;
    const who = { traderKind: CUSTOMER, traderCap: 2, traderId: this.custId, shopId };
    const { score } = (await CustomerApiSvc.fetchScoreAndBalance(who)).data;
    if (score === undefined) throw new Error(t('listFailed'));
    return score;
  }

  /** Brings the customer from what he has to so many points; refused if he has others meanwhile. */
  async adjustScore(text: string, current: number) {
    if (!NumberUtl.isNumber(text)) throw new Error(t('enterMeaningfulPoints'));
    if (Number(text) < 0) throw new Error(t('pointsCantBeNegative'));
    const { shopId, userId, priceScale } = stores.commonStore;
    const score = NumberUtl.toFixed(minus(Number(text), current), priceScale);
    const who = { shopId, traderId: this.custId, traderKind: CUSTOMER, ownerId: userId };
    const change = { ...who, score, oldScore: current };
    await this.saveKey.save(
      (hashKey) => CustomerApiSvc.saveScoreChange({ jsonParam: { ...change, hashKey } }),
      { text: `${t('scoreImprove')} ${score > 0 ? '+' : ''}${score}` },
    );
  }
}
