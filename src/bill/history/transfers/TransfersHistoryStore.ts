/*
 * Serves the transfers between shops of one business as a history list, seen by the sender or the
 * receiver according to the type given at construction. flagIn settles which states are asked for,
 * and dataSource applies it again to the loaded rows, so a row whose state changed drops out
 * without a new load. Steps are saved through takeStep. Receiving then reloads the list by itself,
 * while after cancelling or rolling back the caller has to refresh it. Amounts in rows and sums
 * pass through shownMoney.
 */
import { makeObservable, observable } from 'mobx';
import type { ListParams, ListResponse } from '../../../components/list/ListBaseStore';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { Features } from '../../../core/rights/Features';
import { SaveKeys, type SeenRecord } from '../../../core/saving/SaveKeys';
import { stores } from '../../../core/stores';
import { HIDDEN } from '../../../core/texts/hidden';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { captioned } from '../../../core/texts/punctuation';
import { BillSubType } from '../../BillSubType';
import { BillType } from '../../BillType';
import { maySeeTransferPrices } from '../../maySeeTransferPrices';
import { stopping } from '../../refund/withConsent';
import type { SumBarItem } from '../BillHistoryFooterBar';
import { FilterConfig } from '../filter/FilterConfig';
import { HistoryListStore } from '../HistoryListStore';
import { sortItems } from '../SortItem';
import { countedText } from './countedText';
import { actionsOf, type DetailAction, DetailOptions } from './DetailOptions';
import type { Transfer } from './ShopBill';
import type { TransferListItem } from './TransferListItem';
import { TransfersApi } from './TransfersApi';
import { TransfersTypes } from './TransfersTypes';

declare module '../../../core/stores' {
  interface Stores {
    transfersOutHistoryStore?: TransfersHistoryStore;
    transfersInHistoryStore?: TransfersHistoryStore;
  }
}

/**
 * Here all four states are values of the one field flag, so comparing it is enough to tell how far
 * a transfer got.
 */
const SENT = 1;
const RECEIVED = 2;
const CANCELLED = -1;
const ROLLED_BACK = -2;
/** Its goods are with the sender again. */
const OVER = `${CANCELLED},${ROLLED_BACK}`;
/**
 * States are joined as text because requestParams sends them that way; dataSource splits the same
 * text, here into '1' and '2'.
 */
const UNDER_WAY_OR_RECEIVED = `${SENT},${RECEIVED}`;

/**
 * A missing amount counts as 0 for those who may see prices. The right is asked for on each call,
 * so nothing about it is kept in the rows.
 */
const shownMoney = (money = 0) => (maySeeTransferPrices() ? moneyText(money) : HIDDEN);

/** What the shop sent to others, or what others sent to it. */
export class TransfersHistoryStore extends HistoryListStore<TransferListItem, Transfer> {
  /** The bills that whoever opened the list wants to see, whenever they were made. */
  injectIds = '';
  private readonly saveKeys = new SaveKeys('transfer');

  constructor(readonly transfersType: TransfersTypes) {
    super(sortItems(['billNo', 'billNo']));
    this.pageSize = 15;
    // Lets observers notice when setInjectIds or reset changes the ids.
    makeObservable(this, { injectIds: observable });
  }

  private get isOut() {
    return this.transfersType === TransfersTypes.OUT;
  }

  protected get allFilters() {
    return this.isOut ? FilterConfig.transfers_out() : FilterConfig.transfers_in();
  }

  /** The states that the list shows now. */
  private get flagIn(): string {
    // Comes before the filters, so a search by number covers '1,2,-1,-2' whatever else is set.
    if (this.searchBillNo) return `${UNDER_WAY_OR_RECEIVED},${OVER}`;
    // Passed parameters win over the user's filter where both have a key. A flag of -1 then asks
    // for '-1,-2'; otherwise a status of [2] becomes '2', and with nothing set the result is
    // '1,2'.
    const { flag, status, flagIn } = { ...this.filterInfo, ...this.passedFilterParam };
    if (Number(flag) === CANCELLED) return OVER;
    return String(flagIn || status || UNDER_WAY_OR_RECEIVED);
  }

  /**
   * Bills named by id or by a search are wanted whatever their date, so either one keeps the day
   * limits out of the request.
   */
  protected override get isAnyDay() {
    return Boolean(this.searchToken || this.injectIds) || super.isAnyDay;
  }

  override requestParams(): ListParams {
    // flag and status are dropped because flagIn already carries what they say. The day limits are
    // taken out to be sent under other names.
    const {
      proDateGte,
      proDateLte,
      flag: _flag,
      status: _status,
      ...asked
    } = super.requestParams();
    // Our own values follow the spread and so replace equal names in it. An empty injectIds adds
    // no ids key at all.
    return {
      ...asked,
      inOutType: this.transfersType,
      flagIn: this.flagIn,
      ...(this.injectIds && { ids: this.injectIds }),
      ...(!this.isAnyDay && { bizDateS: proDateGte, bizDateE: proDateLte }),
    };
  }

  /**
   * Needs no state, since flagIn already covers all four during a search by number.
   */
  protected override billNoCondition(billNo: string): ListParams {
    return { searchToken: billNo };
  }

  protected override oneBill(id: number | string): ListParams {
    return { inOutType: this.transfersType, id };
  }

  executeRequest(params: ListParams): Promise<ListResponse<Transfer>> {
    return TransfersApi.syncBills(params);
  }

  /** What was cancelled or sent back since it was loaded is no longer shown. */
  override get dataSource(): TransferListItem[] {
    // Compared as text, since the split gives strings and rows hold numbers. With '1,2' a row that
    // was updated to -2 disappears at once.
    const shown = this.flagIn.split(',');
    return [...this.rowsByKey.values()]
      .filter(({ flag }) => shown.includes(String(flag)))
      .map((transfer) => this.itemOf(transfer));
  }

  private itemOf(transfer: Transfer): TransferListItem {
    const { vxCaption = {}, flag, matchedTokens, totalNum = 0, totalMoney } = transfer;
    // The captions hold names under the keys of the ids. The record belongs to shopId, so own is
    // the sender in the outgoing list and the receiver in the incoming one.
    const { shopId: own = '', otherShopId: other = '', deliver = '', receiver } = vxCaption;
    const receivedBy = receiver ? captioned(t('receiver'), receiver) : '';
    // The receiver's row shows the sender's number, outBillNo, so that both shops speak of the
    // same one; it stays empty if that is missing.
    return {
      key: String(transfer.id),
      billNo: this.isOut ? transfer.billNo : (transfer.outBillNo ?? ''),
      shopId: transfer.shopId,
      time: DateUtl.dateText(transfer.bizDate),
      transfersOut: this.isOut ? own : other,
      transfersIn: this.isOut ? other : own,
      owner: this.isOut ? captioned(t('operator'), deliver) : receivedBy,
      isCancellation: flag === CANCELLED,
      isRolledBack: flag === ROLLED_BACK,
      isTransfersIn: flag === RECEIVED,
      transfersNum: totalNum,
      counted: countedText(transfer),
      transfersSum: shownMoney(totalMoney),
      enableCancellation: this.mayCancel(flag),
      matchedTokens: matchedTokens?.length ? matchedTokens : [this.searchToken].filter(Boolean),
    };
  }

  get sumBarDataSource(): SumBarItem[] {
    // totalMoney has no default here, because shownMoney deals with undefined itself.
    const { totalNum = 0, totalMoney } = this.sumInfo;
    const unit = stores.goodPropsStore.defUnit;
    return [
      { key: 'totalNum', title: t('transferNumber'), value: totalNum, unit },
      { key: 'totalMoney', title: t('transferPrice'), value: shownMoney(totalMoney) },
    ];
  }

  cancellationBill(seen: SeenRecord) {
    // Sender and receiver cancel through different operations, so the direction of the store has
    // to pick the right one.
    const cancel = this.isOut ? TransfersApi.cancellationBill : TransfersApi.cancellationInBill;
    return this.takeStep('cancel', cancel, seen);
  }

  /** All that the bill says, or as many pieces as were counted. */
  async transfersIn(seen: SeenRecord, byCount = false) {
    const receiver = stores.userStore.user?.userId;
    // The receiver is whoever is logged in now and replaces one in the seen record. byCount is
    // added as 1 when asked for, and otherwise not added.
    const form = { ...seen, receiver, ...(byCount && { byCount: 1 }) };
    // A failed save rejects here and reaches the caller, and the reload below isn't tried.
    await this.takeStep('receive', TransfersApi.transfersIn, form);
    // The goods are in, whether or not the list can be loaded again.
    this.reload().catch(() => undefined);
  }

  /**
   * The step is wrapped by stopping and started at once with the seen record. It resolves without
   * reloading the list.
   */
  rollBack(seen: SeenRecord) {
    return stopping((form: SeenRecord) => this.takeStep('rollBack', TransfersApi.rollBack, form))(
      seen,
    );
  }

  private takeStep(
    step: string,
    send: (params: ListParams) => Promise<unknown>,
    fields: SeenRecord & { receiver?: number; byCount?: number },
  ) {
    // These operations expect the fields inside jsonParam. The wrapping happens in the callback,
    // so the save itself works with the bare fields.
    return this.saveKeys.save(fields, step, (jsonParam) => send({ jsonParam }));
  }

  /** What the bar below a transfer offers. One that was loaded by itself is newer than its row. */
  getDetailsOptions(id: number | string, transfer: Partial<Transfer> = {}): DetailAction[] {
    // Fields of the given transfer win over the row, which is found by the id as text. If both are
    // unknown, flag is undefined, and nothing that needs SENT or RECEIVED is offered.
    const { flag } = { ...this.rowsByKey.get(String(id)), ...transfer };
    const may = (right: string) => stores.commonStore.hasPermission(right);
    if (this.isOut) {
      return actionsOf(
        [DetailOptions.PRINT, flag !== CANCELLED && flag !== ROLLED_BACK],
        [DetailOptions.ADD, may(Features.transferOut.add)],
        [DetailOptions.EDIT, flag === SENT && may(Features.transferOut.edit)],
      );
    }
    // Scanning and receiving are two ways to take the goods in, so they share one condition.
    const mayReceive = flag === SENT && may(Features.transferIn.in);
    return actionsOf(
      [DetailOptions.PRINT, flag === RECEIVED],
      [DetailOptions.SCAN_CHECK, mayReceive],
      [DetailOptions.INV_IN, mayReceive],
      [DetailOptions.ROLLBACK, flag === RECEIVED && may(Features.transferIn.rollback)],
    );
  }

  /** What the menu above it offers. */
  getDetailsOptionsHeader(id: number | string, transfer: Partial<Transfer> = {}): DetailAction[] {
    const { flag } = { ...this.rowsByKey.get(String(id)), ...transfer };
    return actionsOf(
      [DetailOptions.CANCELLATION, this.mayCancel(flag)],
      [DetailOptions.PRINTTAG, true],
    );
  }

  /**
   * Used for the cells of the list and for the menu above a transfer, so both agree. Only a
   * transfer still under way qualifies, and each side needs its own right.
   */
  private mayCancel(flag?: number) {
    const right = this.isOut ? Features.transferOut.cancel : Features.transferIn.cancel;
    return flag === SENT && stores.commonStore.hasPermission(right);
  }

  async printBill(id: number | string) {
    // These lists are there from the start, and printing is much to load.
    const { BillPrintSvc } = await import('../../../print/BillPrintSvc');
    const billSubType = this.isOut ? BillSubType.TRANSFERS_OUT : BillSubType.TRANSFERS_IN;
    BillPrintSvc.printBill({
      printType: 'bill',
      id: Number(id),
      billType: BillType.TRANSFERS,
      billSubType,
    });
  }

  async getTransferHistoryDetails(id: number | string) {
    // Asks the server anew and returns the bill to the caller; the row in the list isn't touched.
    const { data } = await TransfersApi.syncBillDetails({ wrapper: true, jsonParam: { id } });
    return data;
  }

  /**
   * Stores the ids without loading anything; they take effect with the next request.
   */
  setInjectIds(ids: string) {
    this.injectIds = ids;
  }

  /**
   * Ids left over would keep narrowing the list to those bills, and keep lifting the day limits,
   * the next time it is opened.
   */
  override reset() {
    super.reset();
    this.injectIds = '';
  }

  endSession() {
    this.reset();
  }
}
