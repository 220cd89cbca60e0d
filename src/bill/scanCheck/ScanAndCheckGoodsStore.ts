import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { FormDraft } from '../../core/saving/FormDraft';
import { SaveKey } from '../../core/saving/SaveKey';
import { t } from '../../core/texts/i18n';
import { searchFor } from '../../core/texts/searchable';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsApi, type ScannedCount } from '../../goods/GoodsApi';
import { fileAddress } from '../../net/fileAddress';
import { isUnclear } from '../../net/isUnclear';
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

/** What was counted here, and of which rows that is the whole. */
interface Counted {
  counts: ScannedCount[];
  whole: string[];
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
  propFn?: (isAgreed: boolean) => unknown;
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
  /** There are counts that the server doesn't have. */
  hasChanges = false;
  /** What was counted before is known. */
  isLoaded = false;
  readonly draft = new FormDraft<Counted>(
    () => `scan ${this.billInfo.billType} ${this.billInfo.billId}`,
    { read: () => this.counted, write: (counted) => this.goOnWith(counted) },
  );
  /** What was typed is the whole count, whatever was counted before: the server has yet to say how much that was. */
  private readonly typed = observable.set<string>();
  /** The counts that the server had when it was asked last: what it has besides comes from colleagues. */
  private readonly known = observable.map<string, number>();
  /** Counts were sent, and nobody knows whether the server has them. */
  private isInDoubt = false;
  private readonly reading = new NewestRequest();
  private readonly saveKey = new SaveKey();

  constructor(readonly billInfo: CheckedBill) {
    this.billList = billInfo.details;
    this.billRows = rowsOf(billInfo.details);
    this.order = [...this.billRows.keys()];
    makeObservable<this, 'order' | 'goOnWith' | 'isInDoubt'>(this, {
      goOnWith: action,
      isInDoubt: observable,
      order: observableRef,
      searchToken: observable,
      selectType: observable,
      hasChanges: observable,
      isLoaded: observable,
      dataSource: computed,
      totalInspection: computed,
      countCode: action,
      changeScanNum: action,
      setSearchToken: action,
      setSelectTypeWithSearchToken: action,
    });
  }

  numOf(key: string) {
    return Math.max(0, this.heldNum(key));
  }

  /** Below 0 where fewer were typed than others had counted, and theirs aren't read yet. */
  private heldNum(key: string) {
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

  /** Something was counted, and isn't what the bill says. */
  get differs() {
    const { inputList, billRows } = this;
    return (
      inputList.size > 0 && [...billRows.values()].some(({ key, num }) => this.numOf(key) !== num)
    );
  }

  private get counted(): Counted | undefined {
    if (!this.hasChanges) return undefined;
    // What may have arrived would count along with itself.
    const whole = [...(this.isInDoubt ? this.inputList : this.typed).keys()];
    const counts = [...this.inputList.values()].map((count) => {
      const others = whole.includes(count.barcode) ? 0 : (this.known.get(count.barcode) ?? 0);
      return { ...count, scanNum: minus(count.scanNum, others) };
    });
    return { counts, whole };
  }

  /** The rest counts along with what the server knows, which may be here already. */
  private goOnWith({ counts, whole }: Counted) {
    for (const { barcode, scanNum } of counts) {
      const isWhole = whole.includes(barcode);
      if (isWhole) this.typed.add(barcode);
      this.setNum(barcode, isWhole ? scanNum : plus(this.heldNum(barcode), scanNum));
    }
  }

  private setNum(key: string, scanNum: number) {
    this.inputList.set(key, { ...this.inputList.get(key), barcode: key, scanNum });
    this.hasChanges = true;
  }

  /** Counts one piece. Gives nothing when the bill has no such goods. */
  countCode(barcode: string): CheckedRow | false {
    this.searchToken = '';
    this.selectType = BoxCheckStatus.all;
    const row = this.billRows.get(barcode);
    if (!row) return false;
    this.order = [barcode, ...this.order.filter((key) => key !== barcode)];
    this.setNum(barcode, this.heldNum(barcode) + 1);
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
    if (!this.isInDoubt) this.loadData().catch(() => undefined);
  }

  setSearchToken(text: string) {
    this.searchToken = text;
  }

  setSelectTypeWithSearchToken(type: BoxCheckStatus) {
    this.selectType = type;
  }

  /** What was counted before, or by a colleague since, counts along with what was scanned here. */
  async loadData() {
    const { billId, billType } = this.billInfo;
    await this.reading.apply(GoodsApi.getVerifyGoods({ billId, billType }), ({ data }) => {
      this.isLoaded = true;
      for (const count of data.rows ?? []) {
        const key = String(count.barcode);
        const num = Number(count.scanNum) || 0;
        const others = minus(num, this.known.get(key) ?? 0);
        this.known.set(key, num);
        if (!others || this.typed.has(key)) continue;
        const scanNum = Math.max(0, plus(this.heldNum(key), others));
        this.inputList.set(key, { ...count, barcode: key, scanNum });
      }
      this.typed.clear();
    });
  }

  async saveVerifyGoods(): Promise<{ status: boolean; msg?: string }> {
    const { billId, billType } = this.billInfo;
    try {
      // Without what others have counted, the new counts would take its place.
      if (!this.isInDoubt) await this.loadData();
      const counts = [...this.inputList.values()];
      if (!counts.length) return { status: false, msg: t('enterGoodsNumber') };
      const list = counts.map((count) => ({ ...count, billId, billType }));
      runInAction(() => {
        this.isInDoubt = true;
      });
      await this.saveKey.save((hashKey, id) =>
        GoodsApi.saveVerifyGoods({ hashKey, ...(id && { id }), jsonParam: list }),
      );
      runInAction(() => this.noteSaved(counts));
      return { status: true };
    } catch (error) {
      runInAction(() => {
        this.isInDoubt &&= isUnclear(error as KZError);
      });
      return { status: false, msg: (error as KZError).message };
    }
  }

  private noteSaved(counts: ScannedCount[]) {
    this.isInDoubt = false;
    const isSame = (count: ScannedCount) => this.inputList.get(count.barcode) === count;
    for (const count of counts) {
      this.known.set(count.barcode, Number(count.scanNum) || 0);
      if (isSame(count)) this.typed.delete(count.barcode);
    }
    this.hasChanges = !counts.every(isSame) || counts.length !== this.inputList.size;
  }

  async exportVerifyGoods() {
    const { billId, billNo, billType } = this.billInfo;
    const { data } = await GoodsApi.exportVerifyGoods({ billId, billNo, billType });
    return fileAddress(data);
  }
}
