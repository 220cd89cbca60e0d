import type { SumBarItem } from '../../bill/history/BillHistoryFooterBar';
import { FilterConfig } from '../../bill/history/filter/FilterConfig';
import { HistoryListStore } from '../../bill/history/HistoryListStore';
import { sortItems } from '../../bill/history/SortItem';
import type { ListParams, ListResponse } from '../../components/list/ListBaseStore';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import type { ShopBillRow } from '../shopBills/ShopBillCard';
import { askBillApi } from './askBillApi';
import type { Requisition } from './Requisition';

const OWN = 1;
const RECEIVED = 2;

const OPEN = '1';

export const ASK_STATES: Record<number, { text: TextKey; status: string }> = {
  1: { text: 'requisitionOpen', status: 'warning' },
  2: { text: 'requisitionDelivered', status: 'success' },
  3: { text: 'alreadyEnd', status: 'default' },
};

/** What the shop asked others for, or what others want from it. */
export class ApplyGoodsRecordStore extends HistoryListStore<ShopBillRow, Requisition> {
  constructor(readonly isApply: boolean) {
    super(sortItems(['bizDate', 'default']));
  }

  protected override get waiting() {
    return { doneFlags: OPEN };
  }

  protected get allFilters() {
    return FilterConfig.apply_goods();
  }

  override requestParams(): ListParams {
    const { flag: _flag, ...asked } = super.requestParams();
    return { ...asked, type: this.isApply ? OWN : RECEIVED };
  }

  protected override billNoCondition(billNo: string): ListParams {
    return { searchToken: billNo, doneFlags: undefined };
  }

  protected override oneBill(id: number | string): ListParams {
    return { id, type: this.isApply ? OWN : RECEIVED };
  }

  executeRequest(params: ListParams): Promise<ListResponse<Requisition>> {
    return askBillApi.loadApplyGoodsRecord(params);
  }

  override get dataSource(): ShopBillRow[] {
    return Array.from(this.rowsByKey.values(), ({ vxCaption = {}, matchedTokens, ...bill }) => {
      const { text, status } = ASK_STATES[bill.doneFlag] ?? ASK_STATES[1];
      return {
        key: String(bill.id),
        billNo: bill.billNo,
        time: DateUtl.dateText(bill.bizDate),
        from: vxCaption.targetShopId ?? '',
        to: vxCaption.shopId ?? '',
        figures: [
          `${t('quantityDemanded')} ${bill.totalNum}`,
          `${t('transferNum')} ${bill.deliverNum}`,
        ],
        owner: captioned(t('operator'), vxCaption.deliver ?? ''),
        state: { text: t(text), status },
        isCancellation: false,
        matchedTokens: matchedTokens?.length ? matchedTokens : [this.searchToken].filter(Boolean),
      };
    });
  }

  get sumBarDataSource(): SumBarItem[] {
    const { totalNum = 0, deliverNum = 0 } = this.sumInfo;
    const unit = stores.goodPropsStore.defUnit;
    return [
      { key: 'totalNum', title: t('quantityDemanded'), value: totalNum, unit },
      { key: 'deliverNum', title: t('transferNum'), value: deliverNum, unit },
    ];
  }
}
