/*
 * Holds the goods of each smart tag for a choice of shops. The tags of goods that sell differ in
 * name, rule text and sort keys, and share the request, the search and the sorting, both done in
 * memory by dataSource. Unsalable goods build on another store and add ticks. openTags makes one
 * store for each tag, and seenTags picks those that have had an answer.
 */
import { action, makeObservable, observable, override } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { Ticked } from '../../components/list/Ticked';
import { t } from '../../core/texts/i18n';
import { searchFor } from '../../core/texts/searchable';
import { GoodUnsalableAnalyseStore } from '../goods/GoodUnsalableAnalyseStore';
import type { RestingGoods } from '../reportRows';
import { shopIdsField } from '../shopFilter';
import { LabelMode, OrderMode, tagNames } from './LabelMode';
import { SmartTagSvc, type TaggedGoods } from './SmartTagSvc';
import type { SmartTagRule } from './smartTagRule';

const { by7DaysSales, by30DaysSales, byReplenishNum, bySaleDays } = OrderMode;

interface Sort {
  key: OrderMode;
  displayName: string;
}

const salesOf = (day: number) => t('recentlyXDaysSales', { day });

const bySales = (): Sort[] => [
  { key: by7DaysSales, displayName: salesOf(7) },
  { key: by30DaysSales, displayName: salesOf(30) },
];

/** The goods of a tag that sell. They come all at once: search and order work on what is there. */
export abstract class SmartTagStore extends ListBaseStore<TaggedGoods> {
  orderBy: OrderMode = by30DaysSales;
  orderByDesc = true;
  searchToken = '';
  abstract readonly mode: LabelMode;
  abstract readonly name: string;
  /** How the server calls it. */
  abstract readonly tagName: string;

  constructor(readonly shopId: string) {
    super();
    this.pageSize = 0;
    // dataSource is marked override because the base class has annotated it already, and MobX
    // refuses a second annotation of its own kind.
    makeObservable(this, {
      orderBy: observable,
      orderByDesc: observable,
      searchToken: observable,
      dataSource: override,
      updateSort: action,
      updateSearchToken: action,
    });
  }

  abstract ruleLabel(rule: SmartTagRule): string;

  get sortDataSource(): Sort[] {
    return [...bySales(), { key: byReplenishNum, displayName: t('suggestedPurchaseNum') }];
  }

  /**
   * Another key begins with the highest; the same key again turns the order round. From 30 days
   * descending, a press on 30 days gives ascending, and one on 7 days gives descending. The
   * direction must be worked out first: once orderBy is overwritten, the keys would be equal each
   * time.
   */
  updateSort(key: OrderMode) {
    this.orderByDesc = this.orderBy !== key || !this.orderByDesc;
    this.orderBy = key;
  }

  updateSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  /**
   * Sorts a copy, so rowsByKey keeps its order, and a missing figure counts as 0. Descending, 3
   * against 5 gives -1 * (3 - 5) = 2, which puts the 5 first.
   */
  override get dataSource(): TaggedGoods[] {
    const isFound = searchFor(this.searchToken);
    const { orderBy } = this;
    const sign = this.orderByDesc ? -1 : 1;
    return [...this.rowsByKey.values()]
      .filter(({ name, code }) => isFound(name, code))
      .sort((a, b) => sign * ((a[orderBy] ?? 0) - (b[orderBy] ?? 0)));
  }

  /**
   * The list parameters are ignored, since the request depends on nothing but tag and shops.
   */
  executeRequest(_params: ListParams) {
    const jsonParam = { tagName: this.tagName, ...shopIdsField(this.shopId) };
    return SmartTagSvc.goods({ jsonParam });
  }
}

export class SmartTagHotStore extends SmartTagStore {
  readonly mode = LabelMode.Hot;
  readonly name = t(tagNames[LabelMode.Hot]);
  readonly tagName = 'hot';

  ruleLabel({ hotRate }: SmartTagRule) {
    return t('hotRuleLabel', { to: hotRate });
  }
}

export class SmartTagPopularStore extends SmartTagStore {
  readonly mode = LabelMode.Popular;
  readonly name = t(tagNames[LabelMode.Popular]);
  readonly tagName = 'popular';

  ruleLabel({ hotRate, popularRate }: SmartTagRule) {
    return t('popularRuleLabel', { from: hotRate, to: popularRate });
  }
}

export class SmartTagRegularStore extends SmartTagStore {
  readonly mode = LabelMode.Regular;
  readonly name = t(tagNames[LabelMode.Regular]);
  readonly tagName = 'regular';

  ruleLabel({ popularRate }: SmartTagRule) {
    return t('regularRuleLabel', { from: popularRate });
  }

  /**
   * Offers the days on the shelves in place of the suggested number.
   */
  override get sortDataSource(): Sort[] {
    return [...bySales(), { key: bySaleDays, displayName: t('daysOnShelves') }];
  }
}

/** What lies about, to be put on offer. */
export class SmartTagUnsalableStore extends GoodUnsalableAnalyseStore {
  readonly mode = LabelMode.Unsalable;
  readonly name = t(tagNames[LabelMode.Unsalable]);
  /**
   * Ticks go by goods, not by colour and size.
   */
  readonly ticked = new Ticked<RestingGoods>(({ tenantSpuId }) => tenantSpuId);

  /**
   * Needs no SmartTagRule, as the number of days is kept in this store.
   */
  ruleLabel() {
    return t('unsalableRuleLabel', { days: this.unsalableWarningDays });
  }
}

/**
 * Callers take the stores by position, so the order matters; as const keeps the class of each one
 * known to the compiler.
 */
export const openTags = (shopId: string) =>
  [
    new SmartTagHotStore(shopId),
    new SmartTagPopularStore(shopId),
    new SmartTagRegularStore(shopId),
    new SmartTagUnsalableStore({ shopId }),
  ] as const;

/** Those that were looked at, also where nothing was found: under other rules there may be something. */
export const seenTags = (tags: ReturnType<typeof openTags>) =>
  tags.filter(({ isUnknown }) => !isUnknown);
