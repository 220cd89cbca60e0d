import type { ListParams, ListResponse } from '../../../components/list/ListBaseStore';
import { DateUtl } from '../../../core/DateUtl';
import { t } from '../../../core/i18n';
import type { Json } from '../../../core/Json';
import { stores } from '../../../core/stores';
import type { SumBarItem } from '../BillHistoryFooterBar';
import { FilterConfig } from '../filter/FilterConfig';
import { HistoryListStore } from '../HistoryListStore';
import { sortItems } from '../SortItem';
import type { TransferListItem } from './TransferListItem';
import { TransfersApi } from './TransfersApi';
import { TransfersTypes } from './TransfersTypes';

declare module '../../../core/stores' {
  interface Stores {
    chainTransfersOutHistoryStore?: ChainTransfersHistoryStore;
    chainTransfersInHistoryStore?: ChainTransfersHistoryStore;
  }
}

const RECEIVED = 2;

/** Goods that moved between the shops of a chain, as their sender or their receiver sees them. */
export class ChainTransfersHistoryStore extends HistoryListStore<
  Omit<TransferListItem, 'transfersSum'>
> {
  constructor(readonly transfersType: TransfersTypes) {
    super(sortItems(['bizDate', 'default']));
    this.pageSize = 15;
  }

  private get isOut() {
    return this.transfersType === TransfersTypes.OUT;
  }

  protected get allFilters() {
    return this.isOut ? FilterConfig.chain_transfers_out() : FilterConfig.chain_transfers_in();
  }

  override requestParams(): ListParams {
    const { proDateGte, proDateLte, ...asked } = super.requestParams();
    return {
      flag: 1,
      ...asked,
      inOutType: this.transfersType,
      // A search covers all days.
      ...(!asked.searchToken && { bizDateGte: proDateGte, bizDateLte: proDateLte }),
    };
  }

  protected override billNoCondition(billNo: string): ListParams {
    return { searchToken: billNo };
  }

  protected override oneBill(id: number | string): ListParams {
    return { inOutType: this.transfersType, ...super.oneBill(id) };
  }

  executeRequest(params: ListParams): Promise<ListResponse<Json>> {
    return TransfersApi.syncChainBills(params);
  }

  override get dataSource() {
    return Array.from(this.datas.values(), (transfer) => this.itemOf(transfer));
  }

  private itemOf({ ownerName, matchedTokens, ...transfer }: Json) {
    const label = t(this.isOut ? 'operator' : 'receiver');
    return {
      key: String(transfer.id),
      billNo: transfer.billNo,
      shopId: transfer.shopId,
      time: DateUtl.dateStr(transfer.bizDate),
      transfersOut: transfer.outShopName,
      transfersIn: transfer.inShopName,
      owner: ownerName ? `${label}：${ownerName}` : '',
      isCancellation: transfer.flag === -1,
      isTransfersIn: transfer.inOutFlag === RECEIVED,
      transfersNum: transfer.totalNum ?? 0,
      enableCancellation: false,
      matchedTokens: matchedTokens?.length ? matchedTokens : [this.searchToken].filter(Boolean),
    };
  }

  get sumBarDataSource(): SumBarItem[] {
    const { totalNum = 0 } = this.sumInfo;
    const unit = stores.goodPropsStore.defUnit;
    return [{ key: 'totalNum', title: t('transferNumber'), value: totalNum, unit }];
  }

  endSession() {
    this.reset();
  }
}
