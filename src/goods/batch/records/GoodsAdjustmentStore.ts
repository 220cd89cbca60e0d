import { action, computed, makeObservable, observableRef } from 'mobx';
import type { DateSpan } from '../../../components/filter/FilterBarModel';
import { FilterBarModel } from '../../../components/filter/FilterBarModel';
import {
  ListBaseStore,
  type ListParams,
  type ListResponse,
} from '../../../components/list/ListBaseStore';
import { sectionsByDay } from '../../../components/list/sectionsByDay';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { saveStep } from '../../../core/saving/saveStep';
import { type TextKey, t } from '../../../core/texts/i18n';
import { spaced } from '../../../core/texts/punctuation';
import { StaffQuery } from '../../../db/StaffQuery';
import { GoodsPropsAdjustApi } from '../../props/GoodsPropsAdjustApi';

export interface Adjustment {
  id: number;
  /** "flag", "price" or the changed property. */
  propName: string;
  val?: string | number;
  typeid?: number;
  createdDate: string;
  updatedDate?: string;
  /** JSON text: how many goods there were, and how many of them stayed as they were. */
  execResult?: string;
  vxCaption?: { updatedBy?: string; createdBy?: string };
}

/** The changes of one kind, and who takes them back. */
export type AdjustmentKind = 'delete' | 'state' | 'props' | 'price';

/** What the kind filter of the property changes offers. */
const CHANGED_PROPS: [key: string, title: TextKey][] = [
  ['special', 'specialPrice'],
  ['discount', 'discount'],
  ['suppId', 'provider'],
  ['season', 'season'],
  ['saleCycle', 'saleDays'],
  ['invWarning', 'invWarning'],
  ['inmaterial', 'outerFabric'],
  ['ingredients', 'fabricContent'],
  ['execStdId', 'execStandard'],
  ['safetyCatId', 'safetyCategory'],
  ['gradeId', 'grade'],
  ['inspecterId', 'inspector'],
  ['originId', 'placeOfOrigin'],
];

const WARNINGS = ['spuInvWarning', 'skuInvWarning'];

/** The server knows the stock warning by two names. */
const namesOf = (key: string) => (key === 'invWarning' ? WARNINGS.join() : key);

const allPropNames = CHANGED_PROPS.map(([key]) => namesOf(key)).join();

const CONDITIONS: Record<AdjustmentKind, ListParams> = {
  delete: { propName: 'flag', val: -1 },
  state: { propName: 'flag', val: '1,0' },
  props: { propNames: allPropNames },
  price: {},
};

/** How a change is called in its record. */
export function getPropName({ propName, val }: Pick<Adjustment, 'propName' | 'val'>) {
  if (propName === 'price') return t('batchAdjustPrice');
  if (propName === 'special') {
    return t(String(val) === '1' ? 'batchSetSpecialPrice' : 'batchCancelSpecialPrice');
  }
  const key = WARNINGS.includes(propName) ? 'invWarning' : propName;
  const [, title] = CHANGED_PROPS.find(([name]) => name === key) ?? [];
  return spaced(t('adjust'), title ? t(title) : key);
}

export function outcomeOf({ execResult }: Adjustment) {
  try {
    return JSON.parse(execResult ?? '') as { total: number; failedNum: number };
  } catch {
    return undefined;
  }
}

/** What was done to many goods at once, the newest first. */
export class GoodsAdjustmentStore extends ListBaseStore<Adjustment> {
  queryParams: ListParams = {};
  filterBarDataSource: FilterBarModel[] = [];

  constructor(
    readonly kind: AdjustmentKind,
    private readonly spuIds?: string,
  ) {
    super();
    makeObservable(this, {
      queryParams: observableRef,
      filterBarDataSource: observableRef,
      sections: computed,
      filterChanged: action,
      setBar: action,
    });
  }

  get sections() {
    return sectionsByDay(this.dataSource, ({ createdDate }) => createdDate);
  }

  override formData(): ListParams {
    return {
      // Those that are told apart here come at once: a page could have none of them.
      pageSize: CONDITIONS[this.kind].val === undefined ? this.pageSize : 0,
      flag: 1,
      orderBy: 'createdDate desc',
      ...CONDITIONS[this.kind],
      ...(this.spuIds && { spuIds: this.spuIds }),
      ...this.queryParams,
    };
  }

  override executeRequest(params: ListParams) {
    const { pageNo, pageSize, wrapper, flag, orderBy, ...jsonParam } = params;
    const { fetchPriceBatchList, fetchPropAdjustList } = GoodsPropsAdjustApi;
    const list = this.kind === 'price' ? fetchPriceBatchList : fetchPropAdjustList;
    const page = { pageNo, pageSize, wrapper, flag, orderBy };
    return list({ ...page, jsonParam }) as Promise<ListResponse<Adjustment>>;
  }

  /** Deleted and stopped goods are told apart here too: not every server does it. */
  override dealResponse(response: ListResponse<Adjustment>, isRefresh: boolean) {
    const states = String(CONDITIONS[this.kind].val ?? '');
    const rows = response.data?.rows?.filter(
      ({ val }) => !states || states.split(',').includes(String(val)),
    );
    super.dealResponse({ ...response, data: { ...response.data, rows } }, isRefresh);
  }

  /** Property changes are many: they are found by their day, their kind and who made them. */
  async loadFilters() {
    const staff = await StaffQuery.getFormerToo();
    const date = Object.assign(new FilterBarModel(), { key: 'dateRange', type: 'date' });
    date.displayName = t('operatorTime');
    const kinds = CHANGED_PROPS.map(([key, title]) => ({
      key: namesOf(key),
      displayName: t(title),
    }));
    const kind = Object.assign(new FilterBarModel(), {
      key: 'propNames',
      type: 'one',
      displayName: t('adjustType'),
      defaultKey: allPropNames,
      currentSelectedKey: allPropNames,
      dataSource: [{ key: allPropNames, displayName: t('all') }, ...kinds],
    });
    const operator = Object.assign(new FilterBarModel(), {
      key: 'createdBy',
      type: 'one',
      displayName: t('operatorTitle'),
      defaultKey: '',
      currentSelectedKey: '',
      dataSource: [
        { key: '', displayName: t('anybody') },
        ...staff.map(({ id, userName }) => ({ key: id, displayName: userName })),
      ],
    });
    this.setBar([date, kind, operator]);
  }

  setBar(items: FilterBarModel[]) {
    this.filterBarDataSource = items;
  }

  filterChanged({ key, currentSelectedKey, currentSelectedDateRange }: FilterBarModel) {
    const { createdDateStart, createdDateEnd, [key]: _former, ...others } = this.queryParams;
    const days = { createdDateStart, createdDateEnd };
    if (key === 'dateRange') {
      this.queryParams = { ...others, ...daysOf(currentSelectedDateRange) };
      return;
    }
    this.queryParams = {
      ...others,
      ...(createdDateStart && days),
      ...(currentSelectedKey && { [key]: currentSelectedKey }),
    };
  }

  /** Gives the goods back what they had; how many of them stay, having been changed again since. */
  async revoke({ id, propName }: Adjustment): Promise<number> {
    const { revokePriceBatchRecord, revokePropAdjustRecord } = GoodsPropsAdjustApi;
    const { data } = await saveStep(
      `adjustment ${id}`,
      'revoke',
      (hashKey) =>
        this.kind === 'price'
          ? revokePriceBatchRecord({ id, hashKey })
          : revokePropAdjustRecord(propName, id, hashKey),
      () => {
        EventBus.emit(EventTypes.REFRESH_GOODS_LIST);
        this.reload().catch(() => undefined);
      },
    );
    return data.stayedNum ?? 0;
  }
}

const daysOf = (span?: DateSpan) =>
  span && {
    createdDateStart: `${span.start.dateString} 00:00:00`,
    createdDateEnd: `${span.end.dateString} 23:59:59`,
  };
