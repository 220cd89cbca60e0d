/*
 * Serves one direction of the transfers within a chain, outgoing or incoming, as a history list.
 * The direction given to the constructor goes into the query for the list and for a single bill,
 * and it picks labels, filters and actions. requestParams shapes the question, TransfersApi
 * answers it, and dataSource turns the loaded rows into cells. Receiving, rolling back and
 * cancelling all run through takeStep, which saves first and reloads the list after that.
 */
import type { ListParams, ListResponse } from '../../../components/list/ListBaseStore';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { Features } from '../../../core/rights/Features';
import { SaveKeys, type SeenRecord } from '../../../core/saving/SaveKeys';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { captioned } from '../../../core/texts/punctuation';
import { BillSubType } from '../../BillSubType';
import { BillType } from '../../BillType';
import { stopping } from '../../refund/withConsent';
import type { SumBarItem } from '../BillHistoryFooterBar';
import { FilterConfig } from '../filter/FilterConfig';
import { EVERY_STATE, HistoryListStore } from '../HistoryListStore';
import { sortItems } from '../SortItem';
import { actionsOf, type DetailAction, DetailOptions } from './DetailOptions';
import type { ChainTransfer } from './ShopBill';
import type { TransferListItem } from './TransferListItem';
import { TransfersApi } from './TransfersApi';
import { TransfersTypes } from './TransfersTypes';

/**
 * One class serves both entries, and transfersType tells the instances apart. The entries are
 * optional, so code that reads them has to reckon with undefined.
 */
declare module '../../../core/stores' {
  interface Stores {
    chainTransfersOutHistoryStore?: ChainTransfersHistoryStore;
    chainTransfersInHistoryStore?: ChainTransfersHistoryStore;
  }
}

/**
 * SENT and RECEIVED are compared with inOutFlag, CANCELLED with flag. These are two separate
 * fields, which is why a transfer counts as under way only after both were tested.
 */
const SENT = 1;
const RECEIVED = 2;
const CANCELLED = -1;
/** Transfers of this kind can't be changed. */
const FIXED = 4;

/** Goods that moved between the shops of a chain, as their sender or their receiver sees them. */
export class ChainTransfersHistoryStore extends HistoryListStore<
  Omit<TransferListItem, 'transfersSum'>,
  ChainTransfer
> {
  private readonly saveKeys = new SaveKeys('chain transfer');

  constructor(readonly transfersType: TransfersTypes) {
    super(sortItems(['bizDate', 'default']));
    this.pageSize = 15;
  }

  private get isOut() {
    return this.transfersType === TransfersTypes.OUT;
  }

  protected override get waiting() {
    return { inOutFlag: String(SENT) };
  }

  protected get allFilters() {
    return this.isOut ? FilterConfig.chain_transfers_out() : FilterConfig.chain_transfers_in();
  }

  /**
   * A search token lifts the limit of days: requestParams then leaves out bizDateGte and
   * bizDateLte, so an old bill can be found too.
   */
  protected override get isAnyDay() {
    return Boolean(this.searchToken) || super.isAnyDay;
  }

  override requestParams(): ListParams {
    // The two day limits are taken out even when they aren't used, so that they don't travel on
    // under their proDate names.
    const { proDateGte, proDateLte, ...asked } = super.requestParams();
    // The order of the spreads matters. The flag 1 is a default that a flag in the asked
    // conditions replaces, while inOutType comes later and can't be replaced by a filter.
    return {
      flag: 1,
      ...asked,
      inOutType: this.transfersType,
      ...(!this.isAnyDay && { bizDateGte: proDateGte, bizDateLte: proDateLte }),
    };
  }

  /**
   * Where this is spread over other conditions, the explicit undefined blots out an inOutFlag such
   * as the one from waiting; leaving the key out would keep it.
   */
  protected override billNoCondition(billNo: string): ListParams {
    return { searchToken: billNo, inOutFlag: undefined, flag: EVERY_STATE };
  }

  /**
   * EVERY_STATE takes the place of the 1 that requestParams starts from, so a single bill isn't
   * asked for in that one state alone.
   */
  protected override oneBill(id: number | string): ListParams {
    return { inOutType: this.transfersType, id, flag: EVERY_STATE };
  }

  executeRequest(params: ListParams): Promise<ListResponse<ChainTransfer>> {
    return TransfersApi.syncChainBills(params);
  }

  override get dataSource() {
    return Array.from(this.rowsByKey.values(), (transfer) => this.itemOf(transfer));
  }

  /**
   * Without an ownerName the owner stays empty instead of showing a bare label. An empty
   * matchedTokens counts like a missing one: with the search token 'AB' the result is ['AB'], and
   * without a search it is [].
   */
  private itemOf({ ownerName, matchedTokens, ...transfer }: ChainTransfer) {
    const label = t(this.isOut ? 'operator' : 'receiver');
    return {
      key: String(transfer.id),
      billNo: transfer.billNo,
      shopId: transfer.shopId,
      time: DateUtl.dateText(transfer.bizDate),
      transfersOut: transfer.outShopName,
      transfersIn: transfer.inShopName,
      owner: ownerName ? captioned(label, ownerName) : '',
      isCancellation: transfer.flag === CANCELLED,
      isRolledBack: this.isOut && transfer.isSentBack,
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

  /** What the bar below a transfer offers. One that was loaded by itself is newer than its row. */
  getDetailsOptions(id: number | string, transfer: Partial<ChainTransfer> = {}): DetailAction[] {
    // Rows are looked up by the id as text, and fields of the given transfer win over those of the
    // row. If neither is known, flag is undefined, nothing is under way, and an outgoing transfer
    // offers printing alone.
    const bill = { ...this.rowsByKey.get(String(id)), ...transfer };
    const { flag, inOutFlag, outShopId, inShopId } = bill;
    const isUnderWay = flag === 1 && inOutFlag === SENT;
    const { commonStore } = stores;
    // Either side has steps of its own, from wherever the bill was opened.
    const isOtherSide = (this.isOut ? inShopId : outShopId) === commonStore.shopId;
    // Being on the other side outweighs any right. If shop 11 sent to shop 12 and the user now
    // works in 12, the outgoing list offers neither cancelling nor editing, but printing stays.
    const may = (right: string) => !isOtherSide && commonStore.hasPermission(right);
    if (this.isOut) {
      const { cancel, edit } = Features.transferOut;
      return actionsOf(
        [DetailOptions.CANCELLATION, isUnderWay && may(cancel)],
        [DetailOptions.EDIT, isUnderWay && transfer.moveType !== FIXED && may(edit)],
        [DetailOptions.PRINT, flag !== CANCELLED],
      );
    }
    const mayReceive = isUnderWay && may(Features.transferIn.in);
    return actionsOf(
      [DetailOptions.SCAN_CHECK, mayReceive],
      [DetailOptions.INV_IN, mayReceive],
      [DetailOptions.ROLLBACK, inOutFlag === RECEIVED && may(Features.transferIn.rollback)],
    );
  }

  /**
   * Settles once the printing code is loaded and the call was made; what printBill returns is
   * neither awaited nor handed on.
   */
  async printBill(id: number | string) {
    // These lists are there from the start, and printing is much to load.
    const { BillPrintSvc } = await import('../../../print/BillPrintSvc');
    const billSubType = this.isOut ? BillSubType.TRANSFERS_OUT : BillSubType.TRANSFERS_IN;
    BillPrintSvc.printBill({
      printType: 'bill',
      id: Number(id),
      billType: BillType.TRANSFERS,
      billSubType,
      extParams: { isChain: true },
    });
  }

  transfersIn(seen: SeenRecord) {
    return this.takeStep('receive', TransfersApi.chainTransfersIn, seen);
  }

  /**
   * The wrapper made by stopping is called at once with the seen record. The step saves the form
   * that the wrapper passes in, not directly the argument given here.
   */
  rollBack(seen: SeenRecord) {
    return stopping((form: SeenRecord) =>
      this.takeStep('rollBack', TransfersApi.chainRollBack, form),
    )(seen);
  }

  cancellationBill(seen: SeenRecord) {
    return this.takeStep('cancel', TransfersApi.cancelChainBill, seen);
  }

  private async takeStep(
    step: string,
    send: (params: ListParams) => Promise<unknown>,
    seen: SeenRecord,
  ) {
    // A failed save rejects here and reaches the caller, and the list isn't reloaded. Reloading
    // before the save is done could fetch the old state.
    await this.saveKeys.save(seen, step, send);
    // It is done, whether or not the list can be loaded again.
    this.reload().catch(() => undefined);
  }

  endSession() {
    this.reset();
  }
}
