import { hidesStock } from '../../bill/hidesStock';
import type { SumBarItem } from '../../bill/history/BillHistoryFooterBar';
import { EVERY_STATE, HistoryListStore } from '../../bill/history/HistoryListStore';
import { sortItems } from '../../bill/history/SortItem';
import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams, ListResponse } from '../../components/list/ListBaseStore';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { CheckApi } from './CheckApi';
import type { CheckBill } from './checkPlans';

const { DateType, DropDownType, RadioType, CheckBoxType } = FilterType;

/** Who counted what, over all plans of the shop. */
export class CheckBillHistoryStore extends HistoryListStore<CheckBill, CheckBill> {
  constructor() {
    super(sortItems(['proDate', 'businessTime'], ['totalNum', 'checkNum']));
  }

  protected get allFilters(): SlideFilterItem[] {
    const result: SlideFilterItem = {
      key: 'profitLose',
      title: t('checkResult'),
      filterType: RadioType,
      options: [
        { key: '1', title: t('hasProfitLoss') },
        { key: '0', title: t('noProfitLoss') },
      ],
    };
    return [
      { key: 'shape', title: t('date'), filterType: DateType, showExt: true },
      { key: 'shopId', title: t('shop'), filterType: DropDownType },
      { key: 'deliver', title: t('operator'), filterType: DropDownType },
      {
        key: 'clearOutFlag',
        title: t('checkScope'),
        filterType: RadioType,
        options: [
          { key: '0', title: t('partialCheck') },
          { key: '1', title: t('allCheck') },
        ],
      },
      ...(hidesStock() ? [] : [result]),
      { key: 'flag', title: t('only_show_invalid_bill'), filterType: CheckBoxType },
    ];
  }

  protected override billNoCondition(billNo: string): ListParams {
    return { billNo, flag: EVERY_STATE };
  }

  executeRequest(params: ListParams): Promise<ListResponse<CheckBill>> {
    return CheckApi.fetchCheckBills(params);
  }

  get sumBarDataSource(): SumBarItem[] {
    const { totalNum = 0 } = this.sumInfo;
    const unit = stores.goodPropsStore.defUnit;
    return [{ key: 'totalNum', title: t('checkNum'), value: totalNum, unit }];
  }
}
