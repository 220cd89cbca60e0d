/*
 * Serves the requisitions between shops of a chain as a history list, either those the shop raised
 * or those addressed to it. The type given to the constructor goes into the queries and decides
 * which shop counts as the other end. Loaded rows become cells in itemOf, which also translates
 * the state into a text and a colour. The store reads and shows; it has no steps that change a
 * requisition.
 */
import type { ListParams, ListResponse } from '../../../components/list/ListBaseStore';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { stores } from '../../../core/stores';
import { type TextKey, t } from '../../../core/texts/i18n';
import type { SumBarItem } from '../BillHistoryFooterBar';
import { FilterConfig } from '../filter/FilterConfig';
import { HistoryListStore } from '../HistoryListStore';
import { sortItems } from '../SortItem';
import type { Demand } from './ShopBill';
import { TransfersApi } from './TransfersApi';

declare module '../../../core/stores' {
  interface Stores {
    moveGoodsApplyHistoryStore?: MoveGoodsHistoryStore;
    moveGoodsTransferHistoryStore?: MoveGoodsHistoryStore;
  }
}

/** Requisitions that the shop raised, or that others addressed to it; the server counts alike. */
export const MoveGoodsTypes = { APPLY: 1, TRANSFER: 2 } as const;

export type MoveGoodsTypes = (typeof MoveGoodsTypes)[keyof typeof MoveGoodsTypes];

/**
 * Both are values of askFlag, which tells how far a requisition got. Whether it was cancelled
 * stands apart from that, in flag.
 */
const NOT_SENT = 1;
const ENDED = 2;

const states: Record<number, { text: TextKey; askStatusColor: string }> = {
  [NOT_SENT]: { text: 'notTransfers', askStatusColor: '#29B6F6' },
  [ENDED]: { text: 'alreadyEnd', askStatusColor: '#FF6E33' },
};
/**
 * Stands in for an askFlag that states doesn't list, also for a missing one, which Number turns
 * into NaN.
 */
const unknownState = { text: 'unknownState', askStatusColor: '#999999' } as const;

export interface RequisitionListItem {
  key: string;
  billNo: string;
  time: string;
  /** The shop at the other end. */
  targetShopName: string;
  moveGoodsType: MoveGoodsTypes;
  askNum: number;
  /** How much was sent, once that is settled. */
  actualTotalMoveNum?: number;
  owner: string;
  askStatus: string;
  askStatusColor: string;
  isCancellation: boolean;
  matchedTokens: string[];
}

/** What shops of a chain asked of each other. */
export class MoveGoodsHistoryStore extends HistoryListStore<RequisitionListItem, Demand> {
  constructor(readonly transfersType: MoveGoodsTypes) {
    super(sortItems(['proDate', 'default']));
    this.pageSize = 15;
  }

  private get isOwn() {
    return this.transfersType === MoveGoodsTypes.APPLY;
  }

  protected override get waiting() {
    return { askFlags: String(NOT_SENT) };
  }

  protected get allFilters() {
    return this.isOwn ? FilterConfig.move_goods_apply() : FilterConfig.move_goods_transfer();
  }

  override requestParams(): ListParams {
    const asked = super.requestParams();
    // A cancelled one has the flag 0 here.
    const ofState = Number(asked.flag) === -1 ? 0 : 1;
    // A search by bill number asks for both kinds at once. Otherwise a flag of -1 becomes 0, and
    // anything else becomes 1, even a missing flag, since NaN isn't -1.
    const flag = this.searchBillNo ? '0,1' : ofState;
    // flag and type come after the spread, so they replace what the base class put under these
    // names. The day limits go on unchanged.
    return { ...asked, flag, type: this.transfersType };
  }

  /**
   * The undefined is there on purpose: spread over other conditions, it removes an askFlags like
   * the one from waiting.
   */
  protected override billNoCondition(billNo: string): ListParams {
    return { searchToken: billNo, askFlags: undefined };
  }

  protected override oneBill(id: number | string): ListParams {
    return { type: this.transfersType, id };
  }

  executeRequest(params: ListParams): Promise<ListResponse<Demand>> {
    return TransfersApi.syncRequisitions(params);
  }

  override get dataSource(): RequisitionListItem[] {
    return Array.from(this.rowsByKey.values(), (requisition) => this.itemOf(requisition));
  }

  private itemOf({ vxCaption = {}, matchedTokens, ...requisition }: Demand): RequisitionListItem {
    // Made a number first, because the comparison with ENDED is strict and a '2' in text would
    // fail it.
    const askFlag = Number(requisition.askFlag);
    // For the shop's own requisition the other end is the shop that was asked, otherwise the one
    // that asks. An empty caption falls through to the plain name, thanks to || instead of ??.
    const otherShop = this.isOwn
      ? vxCaption.targetShopId || requisition.targetShopName
      : vxCaption.shopId || requisition.shopName;
    const { text, askStatusColor } = states[askFlag] ?? unknownState;
    // Spreading false adds nothing, so a requisition that isn't ended has no actualTotalMoveNum at
    // all. One that ended without a number shows 0, which tells "nothing sent" from "not settled
    // yet".
    return {
      key: String(requisition.id),
      billNo: requisition.billNo,
      time: DateUtl.dateText(requisition.proDate || requisition.bizDate),
      targetShopName: otherShop ?? '',
      moveGoodsType: this.transfersType,
      askNum: requisition.totalAskNum ?? 0,
      ...(askFlag === ENDED && { actualTotalMoveNum: requisition.actualTotalMoveNum ?? 0 }),
      owner: vxCaption.ownerId || requisition.ownerName || '',
      askStatus: t(text),
      askStatusColor,
      isCancellation: requisition.flag === 0,
      matchedTokens: matchedTokens?.length ? matchedTokens : [this.searchToken].filter(Boolean),
    };
  }

  /**
   * Here the sent number is shown whatever the states of the rows are, and a sum that the server
   * leaves out counts as 0.
   */
  get sumBarDataSource(): SumBarItem[] {
    const { totalAskNum = 0, actualTotalMoveNum = 0 } = this.sumInfo;
    const unit = stores.goodPropsStore.defUnit;
    return [
      { key: 'totalAskNum', title: t('quantityDemanded'), value: totalAskNum, unit },
      { key: 'actualTotalMoveNum', title: t('transferNum'), value: actualTotalMoveNum, unit },
    ];
  }

  endSession() {
    this.reset();
  }
}
