import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { FormDraft } from '../../core/saving/FormDraft';
import { newHashKey } from '../../core/saving/newHashKey';
import { SaveKey } from '../../core/saving/SaveKey';
import { t } from '../../core/texts/i18n';
import { searchFor } from '../../core/texts/searchable';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsApi, type ScannedCount } from '../../goods/GoodsApi';
import { fileAddress } from '../../net/fileAddress';
import type { KZError } from '../../net/KZError';

/** What the count of a row says about it; `all` is there for the filter. */
export enum BoxCheckStatus {
  all = 0,
  exceed = 1,
  part = 2,
  noScan = 3,
  normal = 4,
}

/** A line of the bill. Some servers name its goods `spuId`. */
interface CheckedLine {
  barcode?: string;
  tenantSpuId?: number;
  spuId?: number;
  colorId?: number;
  sizeId?: number;
  num: number;
  dresCode?: string;
  dresName?: string;
  docId?: string;
  shopSpuFlag?: number;
  vxCaption?: { colorId?: string; sizeId?: string };
}

/** What was counted here, of which rows that is the whole, and on which counts of the server the others rest. */
interface Counted {
  counts: ScannedCount[];
  whole: string[];
  /** Former drafts have only what came on top of it. */
  known?: [barcode: string, num: number][];
  sent?: readonly ScannedCount[];
  visit?: string;
}

/** All pieces of the bill with one barcode. */
export interface CheckedRow extends CheckedLine {
  key: string;
}

export interface CheckedBill {
  billId: number;
  billNo: string;
  billType: string;
  details: readonly CheckedLine[];
  /** What follows when the goods are counted. Who agreed to a difference isn't asked again. */
  propFn?: (isAgreed: boolean, byCount: boolean) => unknown;
}

const SEARCHED = ['barcode', 'dresCode', 'dresName'] as const;

function withText(rows: readonly CheckedRow[], text: string) {
  const isFound = searchFor(text);
  return rows.filter((row) => isFound(...SEARCHED.map((key) => row[key])));
}

/** The goods of a line, as `GoodsItem.key` names them. */
const goodsKeyOf = ({ tenantSpuId, spuId, colorId, sizeId }: CheckedLine) =>
  [tenantSpuId ?? spuId, colorId || 0, sizeId || 0].join('_');

/** Goods without a barcode are told apart by colour and size. */
const keyOf = (line: CheckedLine) => String(line.barcode || goodsKeyOf(line));

/** The rows of a bill: one for each barcode, with all of its pieces. */
function rowsOf(lines: readonly CheckedLine[]) {
  const rows = new Map<string, CheckedRow>();
  for (const line of lines) {
    const key = keyOf(line);
    const known = rows.get(key);
    rows.set(key, { ...(known ?? line), key, num: plus(known?.num ?? 0, Number(line.num) || 0) });
  }
  return rows;
}

/** The goods of a bill while they are counted, piece by piece, before they are taken in. */
export class ScanAndCheckGoodsStore {
  readonly billList: readonly CheckedLine[];
  private readonly billRows: Map<string, CheckedRow>;
  /** The rows by key, the one counted last at the top. */
  private order: string[];
  inputList = observable.map<string, ScannedCount>({}, { deep: false });
  searchToken = '';
  selectType = BoxCheckStatus.all;
  /** What was counted before is known. */
  isLoaded = false;
  private isToldOfCounts = false;
  readonly draft = new FormDraft<Counted>(
    () => `scan ${this.billInfo.billType} ${this.billInfo.billId}`,
    { read: () => this.counted, write: (counted) => this.goOnWith(counted) },
  );
  /** What was typed is the whole count, whatever was counted before: the server has yet to say how much that was. */
  private readonly typed = observable.set<string>();
  /** The counts that the server had when it was asked last: what it has besides comes from colleagues. */
  private readonly known = observable.map<string, number>();
  /** Counts that were sent, and nobody knows whether the server has them. */
  private sent?: readonly ScannedCount[] = undefined;
  private readonly reading = new NewestRequest();
  /** Under this name the device keeps the key of what was sent: others may count the same bill there. */
  private visit = newHashKey();
  private readonly saveKey = new SaveKey(() => `counts ${this.visit}`);

  constructor(readonly billInfo: CheckedBill) {
    this.billList = billInfo.details;
    this.billRows = rowsOf(billInfo.details);
    this.order = [...this.billRows.keys()];
    makeObservable<this, 'order' | 'goOnWith' | 'sent' | 'isToldOfCounts'>(this, {
      goOnWith: action,
      order: observableRef,
      sent: observableRef,
      searchToken: observable,
      selectType: observable,
      hasChanges: computed,
      isLoaded: observable,
      isToldOfCounts: observable,
      dataSource: computed,
      totalInspection: computed,
      countCode: action,
      changeScanNum: action,
      setSearchToken: action,
      setSelectTypeWithSearchToken: action,
    });
  }

  numOf(key: string) {
    return Number(this.inputList.get(key)?.scanNum) || 0;
  }

  statusOf({ key, num }: CheckedRow) {
    const counted = this.numOf(key);
    if (!counted) return BoxCheckStatus.noScan;
    if (counted === num) return BoxCheckStatus.normal;
    return counted < num ? BoxCheckStatus.part : BoxCheckStatus.exceed;
  }

  get dataSource(): CheckedRow[] {
    const rows = this.order.flatMap((key) => this.billRows.get(key) ?? []);
    const { selectType } = this;
    const wanted = selectType ? rows.filter((row) => this.statusOf(row) === selectType) : rows;
    return withText(wanted, this.searchToken);
  }

  get totalStock() {
    return plus(0, ...[...this.billRows.values()].map(({ num }) => num));
  }

  get totalInspection() {
    return plus(0, ...[...this.billRows.keys()].map((key) => this.numOf(key)));
  }

  /** As many pieces as were counted can be taken in, and the sender hears of it. */
  get takesCounts() {
    return this.isToldOfCounts && this.totalInspection > 0;
  }

  /** Goods of which more or less were counted than the bill says; none as long as nothing was. */
  get differences() {
    if (!this.inputList.size) return [];
    return [...this.billRows.values()]
      .map((row) => ({ row, more: minus(this.numOf(row.key), row.num) }))
      .filter(({ more }) => more);
  }

  get differs() {
    return this.differences.length > 0;
  }

  /** There are counts that the server doesn't have, as far as anybody knows. */
  get hasChanges() {
    const { sent, inputList, known } = this;
    return (
      sent !== undefined ||
      [...inputList.values()].some(({ barcode, scanNum }) => scanNum !== known.get(barcode))
    );
  }

  private get counted(): Counted | undefined {
    if (!this.hasChanges) return undefined;
    const { inputList, typed, known, sent, visit } = this;
    return { counts: [...inputList.values()], whole: [...typed], known: [...known], sent, visit };
  }

  /** The rest counts along with what the server knows, which may be here already. */
  private goOnWith({ counts, whole, known = [], sent, visit }: Counted) {
    if (sent && visit) {
      // What was read since may have them.
      this.reading.drop();
      this.known.clear();
      this.inputList.clear();
      this.sent = sent;
      this.visit = visit;
    }
    const former = new Map(known);
    for (const { barcode, scanNum } of counts) {
      const before = former.get(barcode) ?? 0;
      const now = this.known.get(barcode) ?? before;
      this.known.set(barcode, now);
      const isWhole = whole.includes(barcode);
      if (isWhole) this.typed.add(barcode);
      this.setNum(barcode, isWhole ? scanNum : Math.max(0, plus(scanNum, minus(now, before))));
    }
    return sent && this.goOnSending(sent);
  }

  private async goOnSending(sent: readonly ScannedCount[]) {
    if (await this.saveKey.resume()) return;
    // They arrived after all, and the application ended before the draft heard of it.
    runInAction(() => this.noteSaved(sent));
    await this.loadData().catch(() => undefined);
  }

  private setNum(key: string, scanNum: number) {
    this.inputList.set(key, { ...this.inputList.get(key), barcode: key, scanNum });
  }

  /** Counts one piece. Gives nothing when the bill has no such goods. */
  countCode(barcode: string): CheckedRow | false {
    this.searchToken = '';
    this.selectType = BoxCheckStatus.all;
    const row = this.billRows.get(barcode);
    if (!row) return false;
    this.order = [barcode, ...this.order.filter((key) => key !== barcode)];
    this.setNum(barcode, this.numOf(barcode) + 1);
    return row;
  }

  /** Counts one piece of goods that the bill has under another barcode, or without any. */
  countGoods({ barcode = '', key }: Pick<GoodsItem, 'barcode' | 'key'>) {
    const row =
      this.billRows.get(barcode) ??
      [...this.billRows.values()].find((line) => goodsKeyOf(line) === key);
    return row ? this.countCode(row.key) : false;
  }

  /** Whole numbers only; nothing typed is none. */
  changeScanNum(text: string, { key }: Pick<CheckedRow, 'key'>) {
    if (!/^\d*$/.test(text)) return;
    this.typed.add(key);
    this.setNum(key, Number(text));
    // Otherwise the next save reads what the others had counted by now.
    this.loadData().catch(() => undefined);
  }

  setSearchToken(text: string) {
    this.searchToken = text;
  }

  setSelectTypeWithSearchToken(type: BoxCheckStatus) {
    this.selectType = type;
  }

  /** What was counted before, or by a colleague since, counts along with what was scanned here. */
  async loadData() {
    // They would count along with themselves.
    if (this.sent) return;
    const { billId, billType } = this.billInfo;
    await this.reading.apply(GoodsApi.getVerifyGoods({ billId, billType }), ({ data }) => {
      this.isLoaded = true;
      this.isToldOfCounts = data.takesCounts === true;
      for (const count of data.rows ?? []) {
        const key = String(count.barcode);
        const num = Number(count.scanNum) || 0;
        const others = minus(num, this.known.get(key) ?? 0);
        this.known.set(key, num);
        if (!others || this.typed.has(key)) continue;
        const scanNum = Math.max(0, plus(this.numOf(key), others));
        this.inputList.set(key, { ...count, barcode: key, scanNum });
      }
      this.typed.clear();
    });
  }

  async saveVerifyGoods(): Promise<{ status: boolean; msg?: string }> {
    try {
      const { sent } = this;
      // Only the very same counts are taken once; what was scanned since follows them.
      if (sent) await this.send(sent);
      if (!sent || this.hasChanges) {
        // Without what others have counted, the new counts would take its place.
        await this.loadData();
        const counts = this.countsToSend();
        if (!counts.length) return { status: false, msg: t('enterGoodsNumber') };
        await this.send(counts);
      }
      // Somebody may have saved at the same moment: who takes the goods in is asked about all of it.
      await this.loadData().catch(() => undefined);
      return { status: true };
    } catch (error) {
      return { status: false, msg: (error as KZError).message };
    }
  }

  /** What colleagues save at the same moment comes on top of `beforeNum`, where the server knows it. */
  private countsToSend() {
    const { billId, billType } = this.billInfo;
    return [...this.inputList.values()].map((count) => ({
      ...count,
      billId,
      billType,
      beforeNum: this.known.get(count.barcode) ?? 0,
    }));
  }

  private async send(counts: readonly ScannedCount[]) {
    // What is read from now on may have them already.
    this.reading.drop();
    runInAction(() => {
      this.sent = counts;
    });
    try {
      await this.saveKey.save((hashKey) =>
        GoodsApi.saveVerifyGoods({ hashKey, jsonParam: counts }),
      );
    } catch (error) {
      runInAction(() => {
        if (!this.saveKey.isInDoubt) this.sent = undefined;
      });
      throw error;
    }
    runInAction(() => this.noteSaved(counts));
  }

  private noteSaved(counts: readonly ScannedCount[]) {
    this.sent = undefined;
    for (const { barcode, scanNum } of counts) {
      this.known.set(barcode, scanNum);
      if (this.numOf(barcode) === scanNum) this.typed.delete(barcode);
    }
  }

  async exportVerifyGoods() {
    const { billId, billNo, billType } = this.billInfo;
    const { data } = await GoodsApi.exportVerifyGoods({ billId, billNo, billType });
    return fileAddress(data);
  }
}
