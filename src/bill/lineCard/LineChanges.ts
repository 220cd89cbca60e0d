import { stores } from '../../core/stores';
import type { BillDetailItem } from '../editor/BillDetailItem';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { BillDetailEditorStore } from '../grid/BillDetailEditorStore';
import { confirmReturn } from '../grid/confirmReturn';

/** Changes a line of a bill where it stands, by the rules of the page for one line. */
export class LineChanges {
  private last: Promise<unknown> = Promise.resolve();

  constructor(
    private readonly line: BillDetailItem,
    private readonly billStore: PickerEditorStore,
  ) {}

  /** Each change waits for the one before, and goes out from the quantity that it left. */
  changeNum(next: (num: number) => number): Promise<void> {
    const change = this.last.then(() => this.applyNum(next));
    this.last = change.catch(() => undefined);
    return change;
  }

  private async applyNum(next: (num: number) => number) {
    const { line, billStore } = this;
    const editor = new BillDetailEditorStore(line, billStore);
    const isStockKnown = !stores.commonStore.checksStock || line.goodsItem.stockNum !== undefined;
    // Earlier bills say how many pieces may come back.
    if (next(line.num) < 0) await editor.load('sale');
    else if (!isStockKnown) await editor.loadInv();
    // More may have been scanned while the server was asked.
    editor.follow();
    await editor.updateNum(next(editor.item.num), confirmReturn);
    await editor.save();
  }

  changePrice(realPrice: number) {
    // More pieces may have been scanned while the price was typed.
    const editor = new BillDetailEditorStore(this.line, this.billStore);
    editor.item.agreePrice(realPrice);
    return editor.save();
  }
}
