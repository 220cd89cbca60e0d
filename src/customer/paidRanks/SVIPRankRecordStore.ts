import { FilterConfig } from '../../bill/history/filter/FilterConfig';
import { EVERY_STATE, HistoryListStore } from '../../bill/history/HistoryListStore';
import { sortItems } from '../../bill/history/SortItem';
import type { ListParams } from '../../components/list/ListBaseStore';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { paidRankApi, type RankSale } from './paidRankApi';

/** The bills that sold paid ranks. */
export class SVIPRankRecordStore extends HistoryListStore<RankSale> {
  constructor() {
    super(sortItems(['proDate', 'default'], ['billNo', 'billNo']));
  }

  protected get allFilters() {
    return FilterConfig.receipt();
  }

  override requestParams(): ListParams {
    return { flag: 1, ...super.requestParams() };
  }

  protected override billNoCondition(billNo: string): ListParams {
    return { billNo, flag: EVERY_STATE };
  }

  executeRequest(params: ListParams) {
    return paidRankApi.bills(params);
  }

  get sumBarDataSource() {
    const maySee = stores.commonStore.hasPermission(Features.homePage.saleSum);
    const { payMoney = 0 } = this.sumInfo;
    return [
      { key: 'total', title: t('billCount'), value: this.total },
      {
        key: 'payMoney',
        title: t('receivedShort'),
        value: maySee ? moneyText(payMoney) : HIDDEN,
      },
    ];
  }
}
