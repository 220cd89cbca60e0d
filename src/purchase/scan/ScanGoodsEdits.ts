/*
 * Corrections that a user makes to a scanned bill are laid beside the supplier's records, which
 * nothing here writes to. Row, number, code and editor changes end up in one edit object per style
 * in the store's userCustomEditSPUs. Taking off, merging, covering, binding and barcode use are
 * kept in separate maps of the store. The class holds no state but the store, so styles read back
 * from it show a change as soon as it is written. Code and barcode changes then hand over to the
 * store's conflicts, price changes to its prices. Several methods throw a translated message
 * before they write anything, and callers have to show it.
 */
import { runInAction } from 'mobx';
import { newHashKey } from '../../core/saving/newHashKey';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { type EditedGoods, GoodsHandBack } from '../../goods/editor/GoodsHandBack';
import { IConflictSPUErrorType, StorageType } from '../../goods/editor/ScanStorageTypes';
import type { InvAllocation } from '../../goods/editor/stock/GoodsScanInvAllocationStore';
import type { ChosenSpec } from '../../goods/specs/ColorSizeStore';
import { LocalRequireSettingSvc, SettingKeys } from '../../settings/LocalRequireSettingSvc';
import {
  type BoundGoods,
  changedRow,
  genSKUKey,
  numOf,
  type SkuRow,
  type StyleEdit,
} from './ScanPreview';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';
import { normalizeScanStorageCode, type ScanStyle } from './ScanStyle';
import { isSameSpec, spreadPieces } from './spreadPieces';
import type { TakenProp } from './supplierProps';

/**
 * Only rows still on the bill are compared, and a style with none left passes as well.
 */
const hasOnePrice = ({ leftRows }: ScanStyle) =>
  new Set(leftRows.map(({ price }) => price)).size < 2;

/** What the user corrects of a supplier's bill before its goods are in stock. */
export class ScanGoodsEdits {
  constructor(private readonly store: ScanStorageStoreV2) {}

  /** Tells the maker which steps shops take here. */
  addActionTrack(path1: string, isOn?: boolean) {
    // A step that switches nothing is sent without path2; a step that switches something off still
    // sends it, since only undefined leaves it out.
    track('UA_PUR_SCAN', { path1, ...(isOn !== undefined && { path2: isOn ? '开' : '关' }) });
  }

  /** Lays a change over what was changed of the style before. */
  updateCustomEdit(id: string, change: StyleEdit) {
    const { store } = this;
    // The key alone decides, not its value: a change that names docIds is refused while pictures
    // are being sent, even if it sets them to undefined. Throwing comes before the action, so
    // nothing is half written.
    if ('docIds' in change && store.batchImageUpload.isSpuLocked(id)) {
      throw new Error(t('batchImageUploadLocked'));
    }
    runInAction(() => {
      // A plan made for the style no longer fits once its code or its goods are others. Taking a
      // typed code back, as { code: undefined }, counts too, because "in" sees the key.
      if ('code' in change || 'goodsId' in change) store.batchNewPlans.delete(id);
      // A key given as undefined overwrites the earlier value, which is how callers take a
      // correction back; keys that are left out keep what they had.
      store.userCustomEditSPUs.set(id, { ...store.userCustomEditSPUs.get(id), ...change });
    });
  }

  // --- Colours, sizes and numbers

  private setRows(style: ScanStyle, rows: Iterable<SkuRow>, change: StyleEdit = {}) {
    // Rows are stored under the key of what they are now, so a new colour or size moves a row to
    // another key. Of two rows with the same key only the later one would remain. The map goes in
    // together with the other changes, so both arrive as one edit.
    const map = new Map([...rows].map((row) => [genSKUKey(style.id, row), row]));
    this.updateCustomEdit(style.id, { ...change, colorSizeFromScanPreviewMap: map });
  }

  /** Changes each row of a style; those that were taken off stay so. */
  changeRows(style: ScanStyle, change: (row: SkuRow) => SkuRow, edit: StyleEdit = {}) {
    // allRows includes the rows that were taken off. They have to be written back too, or they
    // would vanish from the map while delSpuMap still names their keys.
    this.setRows(
      style,
      [...style.allRows.values()].map((row) => changedRow(change(row), {})),
      edit,
    );
  }

  private changeRow(style: ScanStyle, row: SkuRow, next: SkuRow, edit?: StyleEdit) {
    // The key comes from the row as it was, because next may already have another colour or size.
    // Replacing it in place keeps the order of the rows.
    const key = genSKUKey(style.id, row);
    this.setRows(
      style,
      [...style.allRows].map(([own, old]) => (own === key ? next : old)),
      edit,
    );
  }

  updateCustomSkuNumEdit(style: ScanStyle, row: SkuRow, num: number) {
    this.addActionTrack('修改货品明细数量（单个明细）');
    // While a style is merged its rows aren't counted one by one, so the number goes to the whole
    // style and the row is ignored.
    if (style.isMerged) this.setMergedQuantity(style, num);
    else this.changeRow(style, row, changedRow(row, { num }));
  }

  /** The same number for all colours and sizes. */
  updateCustomSpuNumEdit(style: ScanStyle, num: number) {
    this.addActionTrack('修改货品明细数量（所有明细）');
    if (style.isMerged) this.setMergedQuantity(style, num);
    else this.changeRows(style, (row) => ({ ...row, num }));
  }

  private setMergedQuantity(style: ScanStyle, num: number) {
    // Fractions are ignored without a message, and so are negative numbers when the bill becomes
    // an order.
    if (!Number.isInteger(num) || (num < 0 && this.store.convertToOrder)) return;
    // Rows of 3 and 4 pieces with 7 typed give undefined, so nothing has to be spread later; 8 is
    // kept as 8. Zero is stored even where the rows add up to zero.
    const isAsRead = num !== 0 && num === numOf(style.leftRows);
    this.updateCustomEdit(style.id, { mergedQuantity: isAsRead ? undefined : num });
  }

  /** A purchase price; the sale prices follow that of the first row. */
  async updateCustomPriceEdit(style: ScanStyle, row: SkuRow | undefined, price: number) {
    this.addActionTrack(`修改货品明细价格（${row ? '单个' : '所有'}明细）`);
    // Read before the rows change, to tell at the end whether the purchase price really moved.
    const before = style.purPrice;
    const change = { detailPriceHasUpdate: true };
    // A merged style has one price, so a change meant for one row reaches all of them.
    if (!row || style.isMerged) this.changeRows(style, (one) => ({ ...one, price }), change);
    else this.changeRow(style, row, changedRow(row, { price }), change);
    // What was merged has one price, which the supplier didn't give it.
    if (style.isMerged && this.store.storageType === StorageType.SCAN) {
      // With a number of its own the style stays merged: those pieces have to be spread over
      // colours and sizes first.
      if (style.edit.mergedQuantity === undefined) {
        runInAction(() => this.store.mergeSpuMap.delete(style.id));
      }
    }
    // The style is read anew here. If only a later row changed and the purchase price is the same,
    // the sale prices stay as they are.
    if (style.purPrice !== before) await this.store.prices.followPurPrice(style);
  }

  updateCustomSizeOrColorEdit(style: ScanStyle, row: SkuRow, spec: Partial<SkuRow>) {
    // The row is made anew instead of just changed, because the barcode belongs to the old colour
    // and size.
    this.changeRow(style, row, this.madeRow(style, { ...row, ...spec }));
  }

  /** A row that the supplier didn't send: it has his barcode if he sent the same colour and size. */
  private madeRow({ record }: ScanStyle, row: SkuRow): SkuRow {
    // Only the supplier's rows that have a barcode can lend one.
    const supplied = record.colorSizeDetails.flatMap(({ colorId, sizeId, barcode }) =>
      barcode ? { colorId, sizeId, barcode } : [],
    );
    // The row may be a copy of another, so its barcode is dropped and it gets an index of its own
    // before the supplier's barcode is looked up.
    const bare = { ...row, barcode: '', index: newHashKey() };
    return { ...row, ...GoodsHandBack.withSupplierBarcodes([bare], supplied)[0] } as SkuRow;
  }

  addSKU(style: ScanStyle, colors: readonly ChosenSpec[], sizes: readonly ChosenSpec[]) {
    // The first row left lends its price and other fields to the new ones. Without any row left
    // there is nothing to copy, and nothing is added.
    const [template] = style.leftRows;
    if (!template) return;
    const made = colors.flatMap((color) =>
      sizes.flatMap((size) => {
        const spec = { colorId: Number(color.codeValue), sizeId: Number(size.codeValue) };
        // Combinations already on the bill are skipped. With red in S there, choosing red and blue
        // in S and M makes three rows, not four.
        if (style.leftRows.some((row) => isSameSpec(row, spec))) return [];
        const names = { color: color.codeName || color.name, size: size.codeName || size.name };
        const row = { ...template, ...spec, ...names };
        // New rows start at zero, so adding them doesn't change the number of pieces on the bill.
        return this.madeRow(style, changedRow(row, { num: 0 }));
      }),
    );
    if (made.length) this.setRows(style, [...style.allRows.values(), ...made]);
  }

  // --- What isn't taken in

  private checkPictures({ id }: ScanStyle) {
    if (this.store.batchImageUpload.isSpuLocked(id)) throw new Error(t('batchImageUploadLocked'));
  }

  delSPU(style: ScanStyle) {
    this.checkPictures(style);
    runInAction(() => {
      this.store.batchNewPlans.delete(style.id);
      // All keys are written, also those of rows taken off earlier, so the new list can replace
      // the old one.
      this.store.delSpuMap.set(style.id, [...style.allRows.keys()]);
    });
  }

  /** Rows that the supplier didn't send can't be taken off his bill alone: its sum wouldn't say which. */
  private canRemoveSku({ record, allRows, id }: ScanStyle) {
    const isTicket = this.store.storageType === StorageType.AI;
    // ScanBillForm finds what was taken off by comparing these keys with the supplier's own rows.
    // If one of his rows is no longer under its key, its money couldn't be found there. A
    // photographed ticket has no such sum to keep, so there any row may go.
    return isTicket || record.colorSizeDetails.every((row) => allRows.has(genSKUKey(id, row)));
  }

  delSKU(style: ScanStyle, row: SkuRow) {
    const { delSpuMap } = this.store;
    if (style.isMerged) return this.delSPU(style);
    if (!this.canRemoveSku(style)) throw new Error(t('scanSpreadAnew'));
    // With its last row the whole style goes, so the same rule about pictures applies as in
    // delSPU.
    if (style.leftRows.length === 1) this.checkPictures(style);
    const removed = delSpuMap.get(style.id) ?? [];
    runInAction(() => delSpuMap.set(style.id, [...removed, genSKUKey(style.id, row)]));
  }

  // --- One colour and size for all

  /** How many pieces have to be spread before the merge can end; nothing where they add up. */
  getMergeReallocation({ isMerged, isRemoved, edit, leftRows }: ScanStyle) {
    // An undefined total means that nobody typed another number. Rows of 2 and 3 with a total of 8
    // are handed back for spreading; with a total of 5 nothing is.
    const { mergedQuantity: total } = edit;
    if (!isMerged || isRemoved || total === undefined || total === numOf(leftRows))
      return undefined;
    return { rows: leftRows, total };
  }

  merge(style: ScanStyle) {
    // A merged style is stored without barcodes, see lineOf in ScanBillForm, so taking them over
    // and merging exclude each other.
    if (style.takesBarcodes) throw new Error(t('pleaseDisableSyncUpstreamBarcodeFirst'));
    if (!hasOnePrice(style)) throw new Error(t('noMergeSizeColor'));
    runInAction(() => this.store.mergeSpuMap.set(style.id, true));
  }

  closeCustomSkuMerge(style: ScanStyle) {
    // Ends quietly and leaves the style merged while pieces still have to be spread; otherwise the
    // typed number would be lost.
    if (this.getMergeReallocation(style)) return;
    this.updateCustomEdit(style.id, { mergedQuantity: undefined });
    runInAction(() => this.store.mergeSpuMap.delete(style.id));
  }

  updateMergeAllState(isOn: boolean) {
    const { styles, mergeSpuMap } = this.store;
    if (isOn) {
      // One style that takes barcodes refuses the step for the whole bill.
      const mixed = styles.some(({ takesBarcodes }) => takesBarcodes);
      if (mixed) throw new Error(t('pleaseDisableSyncUpstreamBarcodeFirst'));
      // Styles with several prices are passed over without a message, but one that is merged
      // already stays so.
      const merged = styles.filter((style) => style.isMerged || hasOnePrice(style));
      runInAction(() => mergeSpuMap.replace(merged.map(({ id }) => [id, true])));
      return;
    }
    // All styles are looked at before the first is opened, so either every merge ends or none
    // does.
    if (styles.some((style) => this.getMergeReallocation(style))) {
      throw new Error(t('scanStorageReallocateIndividually'));
    }
    for (const style of styles) if (style.isMerged) this.closeCustomSkuMerge(style);
  }

  /** Spreads the pieces of a style anew, each colour and size with the barcode that it had. */
  reGenColorSizeFromScanPreviewMap(style: ScanStyle, items: readonly InvAllocation[]) {
    const { leftRows, allRows, id } = style;
    // Compared by identity: leftRows has to hold the same row objects as allRows.
    const removed = [...allRows.values()].filter((row) => !leftRows.includes(row));
    // If everything was taken off, the removed rows serve as the pattern for the spread.
    const spread = spreadPieces(leftRows.length ? leftRows : removed, items);
    // Order doesn't matter, only that each spread row has a counterpart with the same colour,
    // size, number and price.
    const isAsBefore =
      spread.length === leftRows.length &&
      spread.every((row) =>
        leftRows.some(
          (one) => isSameSpec(one, row) && one.num === row.num && one.price === row.price,
        ),
      );
    runInAction(() => {
      this.store.mergeSpuMap.delete(id);
      if (isAsBefore) {
        // The old rows stay with their barcodes and indexes; only the typed number, which is
        // settled now, goes.
        if (style.edit.mergedQuantity !== undefined) {
          this.updateCustomEdit(id, { mergedQuantity: undefined });
        }
        return;
      }
      // What was taken off stays so.
      const rows = [...spread.map((row) => this.madeRow(style, row)), ...removed];
      this.setRows(style, rows, { mergedQuantity: undefined });
    });
  }

  /** Takes over how somebody spread the pieces, of which none may get lost. */
  completeMergeReallocation(style: ScanStyle, items: readonly InvAllocation[], total: number) {
    // Colours and sizes without pieces aren't passed on.
    const filled = items.filter(({ stockNum }) => stockNum);
    if (!filled.length) throw new Error(t('scanStorageZeroReallocation'));
    const nums = filled.map(({ stockNum }) => stockNum);
    const isWhole = nums.every(
      (num) => Number.isInteger(num) && (num >= 0 || !this.store.convertToOrder),
    );
    // For a total of 8, 5 and 3 are accepted and 5 and 2 are refused. Negative pieces count in the
    // sum where the bill isn't an order.
    const sum = nums.reduce((all, num) => all + num, 0);
    if (!isWhole || sum !== total) {
      throw new Error(t('scanStorageReallocationMismatch', { name: t('scanEditNumbers') }));
    }
    this.reGenColorSizeFromScanPreviewMap(style, filled);
  }

  // --- Which goods it becomes

  /** The code that somebody typed. */
  async updateSPUCode(style: ScanStyle, code: string) {
    // Leaving the field without a change costs no request and keeps the conflicts that are known.
    if (code.trim() === style.code) return;
    // An empty entry takes the typed code back. This has to be stored before checkCode, which
    // reads the code from the style.
    this.updateCustomEdit(style.id, { code: code.trim() || undefined });
    runInAction(() => this.store.conflictSPUs.delete(style.id));
    await this.store.conflicts.checkCode(style);
  }

  updateCoverState({ id, covers }: ScanStyle) {
    this.addActionTrack('点击覆盖款号', !covers);
    const { store } = this;
    runInAction(() => {
      store.batchNewPlans.delete(id);
      store.conflictSPUs.delete(id);
      // Switching off does nothing where covering is forced, as updateGoods does for tickets.
      if (!covers) store.coverSpuMap.set(id, true);
      else if (!store.forceCoverSpuMap.has(id)) store.coverSpuMap.delete(id);
    });
  }

  updateCoverAllState(isOn: boolean) {
    this.addActionTrack('点击覆盖款号（全局）', isOn);
    const { store } = this;
    runInAction(() => {
      if (isOn) store.batchNewPlans.clear();
      // Switching off keeps the forced styles: of three styles with one forced, that one stays
      // covered.
      const kept = store.styles.filter(({ id }) => isOn || store.forceCoverSpuMap.has(id));
      store.coverSpuMap.replace(kept.map(({ id }) => [id, true]));
    });
  }

  /** Its pieces go into goods that the shop has; nothing of them changes. */
  bindLocal({ id }: ScanStyle, goods?: BoundGoods) {
    // Called without goods, it undoes the binding.
    const { store } = this;
    runInAction(() => {
      store.batchNewPlans.delete(id);
      store.conflictSPUs.delete(id);
      if (goods) store.bindLocalSPUs.set(id, goods);
      else store.bindLocalSPUs.delete(id);
    });
  }

  /** What the goods editor has made of a style. */
  updateGoods(style: ScanStyle, result: EditedGoods) {
    const { store } = this;
    // allocationInv is taken out only so that it doesn't end up in the edit with the rest of
    // given.
    const {
      flag,
      restoreProps = {},
      allocationChange,
      allocationInv: _inv,
      docIds,
      ...given
    } = result;
    runInAction(() => {
      if (style.code) store.preConflictSPUCodes.delete(normalizeScanStorageCode(given.code));
      // Both false and 0, also as text, mean disabled. An undefined flag doesn't, since
      // Number(undefined) is NaN.
      if (flag === false || Number(flag) === 0) {
        const msg = t('dress_code_disabled', { code: given.code, dressName: given.name });
        store.preConflictSPUCodes.set(normalizeScanStorageCode(given.code), [
          { type: IConflictSPUErrorType.SPU_INVALID, msg },
        ]);
      }
      // Empty and zero values are left out, so they can't overwrite properties that the style got
      // before.
      const props = Object.entries(restoreProps).filter(
        ([, { value }]) => value && String(value) !== '0',
      );
      store.newSpuDto.set(style.id, {
        ...store.newSpuDto.get(style.id),
        ...Object.fromEntries(props),
      });
      // Goods saved from a ticket are covered from now on, and the switches above can't undo it.
      if (store.storageType === StorageType.AI) {
        store.forceCoverSpuMap.set(style.id, true);
        store.coverSpuMap.set(style.id, true);
      }
      store.conflictSPUs.delete(style.id);
      // docIds must be left out while pictures are locked, or updateCustomEdit would throw in the
      // middle of this action. Without decidedPrices, lineOf in ScanBillForm treats the goods as
      // saved and sends updateSpuFlag 0.
      this.updateCustomEdit(style.id, {
        ...given,
        // Pictures that are still on their way take their place anyhow.
        ...(docIds &&
          !store.batchImageUpload.isSpuLocked(style.id) && { docIds: String(docIds).split(',') }),
        userSavePrice: true,
        // The editor has saved them.
        decidedPrices: undefined,
      });
      // Comes last, as it lays the new rows over the edit just stored.
      if (allocationChange) this.reGenColorSizeFromScanPreviewMap(style, allocationChange.items);
    });
  }

  // --- What comes from the supplier

  updateUseProviderBarcodeState({ id }: ScanStyle, isOn: boolean) {
    this.addActionTrack('修改取用上游条码状态(单个)', isOn);
    const { useProviderBarCodeSPUMap } = this.store;
    runInAction(() => {
      this.store.upstreamStateHasUserEdit = true;
      if (isOn) useProviderBarCodeSPUMap.set(id, true);
      else useProviderBarCodeSPUMap.delete(id);
    });
    // Asked after the action, so that the details sent for checking already contain the barcodes.
    if (isOn) this.lookForTakenBarcodes();
  }

  /** Goods of the shop may bear the barcodes already: the list marks them before the bill is stored. */
  private lookForTakenBarcodes() {
    const { provider, conflicts } = this.store;
    // Nobody waits for the answer and a failure stays silent; the precheck is run again before the
    // bill goes on.
    if (provider?.id) conflicts.precheck().catch(() => undefined);
  }

  /** The device remembers it for the next bill. */
  async updateAllUseProviderBarcodeState(isOn: boolean) {
    this.addActionTrack('修改取用上游条码状态(全部)', isOn);
    const { useProviderBarCodeSPUMap, styles } = this.store;
    runInAction(() => {
      this.store.upstreamStateHasUserEdit = true;
      // Switching on replaces single choices with all styles, switching off leaves none.
      useProviderBarCodeSPUMap.replace(isOn ? styles.map(({ id }) => [id, true]) : []);
    });
    if (isOn) this.lookForTakenBarcodes();
    const { SCAN_STORAGE_USE_PROVIDER_BARCODE } = SettingKeys;
    await LocalRequireSettingSvc.shared().update(SCAN_STORAGE_USE_PROVIDER_BARCODE, isOn);
  }

  /** A property that comes from the supplier's goods, of one style or of all; the device remembers the latter. */
  async updateSupplierProp({ key, setting, name }: TakenProp, isOn: boolean, style?: ScanStyle) {
    this.addActionTrack(`修改同步上游${name}状态(${style ? '单个' : '全部'})`, isOn);
    const { supplierProps, styles } = this.store;
    runInAction(() => {
      this.store.upstreamStateHasUserEdit = true;
      for (const { id } of style ? [style] : styles) {
        // The key is removed first and then added again, so it can't stand in the list twice.
        const others = (supplierProps.get(id) ?? []).filter((one) => one !== key);
        supplierProps.set(id, isOn ? [...others, key] : others);
      }
    });
    // A choice for one style concerns this bill alone and leaves the setting untouched.
    if (!style) await LocalRequireSettingSvc.shared().update(setting, isOn);
  }

  /** Pictures that were sent meanwhile. */
  saveBatchImages(saved: { spuOrigId: string; docIds: string[] }[]) {
    const { userCustomEditSPUs } = this.store;
    runInAction(() => {
      for (const { spuOrigId, docIds } of saved) {
        // Written past updateCustomEdit, which refuses docIds while a style is locked for its
        // pictures. The other corrections of the style are kept, and the list is copied so that
        // the caller's array isn't shared.
        userCustomEditSPUs.set(spuOrigId, {
          ...userCustomEditSPUs.get(spuOrigId),
          docIds: [...docIds],
        });
      }
    });
  }
}
