import { hidesStock } from '../../bill/hidesStock';
import type { SumBarItem } from '../../bill/history/BillHistoryFooterBar';
import { HistoryListStore } from '../../bill/history/HistoryListStore';
import { sortItems } from '../../bill/history/SortItem';
import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams, ListResponse } from '../../components/list/ListBaseStore';
import { t } from '../../core/texts/i18n';
import { CheckApi } from './CheckApi';
import { type CheckPlan, PlanState } from './checkPlans';

const { DateType, DropDownType, RadioType, CheckBoxType, Spu } = FilterType;

const EVERY_PLAN = Object.values(PlanState).join();

/** The shop's stock checks, the latest first, however long they have been open. */
export class CheckPlanHistoryStore extends HistoryListStore<CheckPlan, CheckPlan> {
  constructor() {
    super(sortItems(['proDate', 'businessTime'], ['billNo', 'billno']));
    this.pageSize = 15;
  }

  protected override get usualDays() {
    return {};
  }

  protected get allFilters(): SlideFilterItem[] {
    const result: SlideFilterItem = {
      key: 'hasDiff',
      title: t('checkResult'),
      filterType: RadioType,
      options: [
        { key: 1, title: t('hasProfitLoss') },
        { key: 2, title: t('noProfitLoss') },
      ],
    };
    return [
      { key: 'shape', title: t('businessTime'), filterType: DateType, showExt: true },
      { key: 'shopId', title: t('shop'), filterType: DropDownType },
      { key: 'tenantSpuId', title: t('goods'), filterType: Spu },
      { key: 'createdBy', title: t('operator'), filterType: DropDownType },
      {
        key: 'planState',
        title: t('checkStatus'),
        filterType: RadioType,
        options: [
          { key: PlanState.processed, title: t('processed') },
          { key: PlanState.open, title: t('notProcessed') },
        ],
      },
      ...(hidesStock() ? [] : [result]),
      { key: 'showDel', title: t('only_show_invalid_bill'), filterType: CheckBoxType },
    ];
  }

  override requestParams(): ListParams {
    const { planState, showDel, proDateGte, proDateLte, searchToken, ...asked } =
      super.requestParams();
    if (this.searchBillNo) return { ...asked, searchKey: searchToken, flag: EVERY_PLAN };
    return {
      ...asked,
      searchKey: searchToken,
      ...(showDel ? { showDel, flag: PlanState.cancelled } : { flag: planState }),
      // A search covers all days.
      ...(!searchToken && { proDateGte, proDateLte }),
    };
  }

  executeRequest(params: ListParams): Promise<ListResponse<CheckPlan>> {
    return CheckApi.fetchCheckPlanList(params);
  }

  get sumBarDataSource(): SumBarItem[] {
    return [{ key: 'total', title: t('checkPlans'), value: this.total }];
  }
}
