import { computed, makeObservable } from 'mobx';
import { t } from '../../core/texts/i18n';
import { IConflictSPUErrorType, StorageType } from '../../goods/editor/ScanStorageTypes';
import {
  type Conflict,
  changedRow,
  genSKUKey,
  type Namesake,
  numOf,
  type SkuRow,
  type StyleEdit,
  type StyleRecord,
  sumOf,
} from './ScanPreview';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';

const NO_EDIT: StyleEdit = {};

const idsIn = (text?: string) => [
  ...new Set(
    String(text ?? '')
      .split(',')
      .map((id) => id.trim())
      .filter(Boolean),
  ),
];

/** Codes are compared without the blanks around them, and however they are written. */
export const normalizeScanStorageCode = (code?: string) =>
  String(code ?? '')
    .trim()
    .toLowerCase();

const { BARCODE_REPEAT, BILL_DRES_CODE_REPEAT, DRES_CODE_REPEAT } = IConflictSPUErrorType;

/** A style of the bill as it stands now. It follows from its own edits alone, and so do its rows. */
export class ScanStyle {
  readonly id: string;

  constructor(
    private readonly store: ScanStorageStoreV2,
    readonly record: StyleRecord,
  ) {
    this.id = String(record.spuOrigId);
    makeObservable(this, {
      allRows: computed,
      leftRows: computed,
      rows: computed,
      rowCount: computed,
      lines: computed,
      num: computed,
      money: computed,
      code: computed,
      errors: computed,
      isMerged: computed,
      isRemoved: computed,
    });
  }

  get edit() {
    return this.store.userCustomEditSPUs.get(this.id) ?? NO_EDIT;
  }

  // --- Its rows

  /** With those that were taken off. */
  get allRows(): ReadonlyMap<string, SkuRow> {
    const { edit, id, record } = this;
    return (
      edit.colorSizeFromScanPreviewMap ??
      new Map(record.colorSizeDetails.map((row) => [genSKUKey(id, row), row]))
    );
  }

  get leftRows(): SkuRow[] {
    const removed = this.store.delSpuMap.get(this.id);
    const rows = [...this.allRows];
    const left = removed ? rows.filter(([key]) => !removed.includes(key)) : rows;
    return left.map(([, row]) => row);
  }

  get isRemoved() {
    return !this.leftRows.length;
  }

  get isMerged() {
    return this.store.mergeSpuMap.has(this.id);
  }

  /** What the list shows: one row where colours and sizes are merged. */
  get rows(): SkuRow[] {
    const { leftRows, isMerged, edit } = this;
    if (!isMerged || !leftRows.length) return leftRows;
    return [this.mergedRow(leftRows, edit.mergedQuantity)];
  }

  /** The list follows this alone, not each number that is typed. */
  get rowCount() {
    return this.rows.length;
  }

  /** What there is to store. */
  get lines(): SkuRow[] {
    const { leftRows, isMerged, edit } = this;
    const filled = leftRows.filter(({ num }) => num);
    if (!isMerged) return filled;
    if (edit.mergedQuantity !== undefined) {
      return edit.mergedQuantity ? [this.mergedRow(leftRows, edit.mergedQuantity)] : [];
    }
    return filled.length ? [this.mergedRow(filled)] : [];
  }

  private mergedRow(rows: SkuRow[], num?: number): SkuRow {
    const whole =
      num === undefined
        ? {
            ...rows[0],
            num: numOf(rows),
            money: rows[0].price === undefined ? undefined : sumOf(rows),
          }
        : changedRow(rows[0], { num });
    return { ...whole, color: t('uniformColor'), size: t('uniformSize') };
  }

  get num() {
    return numOf(this.lines);
  }

  get money() {
    return sumOf(this.lines);
  }

  /** By this the sale prices follow from what it costs. */
  get purPrice() {
    const [first] = this.allRows.values();
    return first?.price ?? 0;
  }

  // --- What it is called, and which goods it becomes

  get isStrictMatch() {
    return Number(this.record.isStrictMatch) === 1;
  }

  get local() {
    return this.store.bindLocalSPUs.get(this.id);
  }

  get covers() {
    return this.store.coverSpuMap.has(this.id);
  }

  get takesBarcodes() {
    return this.store.useProviderBarCodeSPUMap.has(this.id);
  }

  /** It becomes new goods under a code that the user may type. */
  get isManualCodeTarget() {
    return !this.isStrictMatch && !this.local && !this.edit.goodsId;
  }

  get plan() {
    const plan = this.store.batchNewPlans.get(this.id);
    const isMeant = this.isManualCodeTarget && !this.covers;
    return isMeant && plan?.sourceCode === this.record.providerStyleCode ? plan : undefined;
  }

  get code(): string {
    const { record, plan, edit, isStrictMatch, local } = this;
    if (plan) return plan.code;
    if (local) return local.code;
    if (edit.code) return edit.code;
    return (isStrictMatch ? record.localDresCode : record.providerStyleCode) ?? '';
  }

  /** Goods of the shop that have the code, as far as that was looked up: a cover changes them. */
  get namesake(): Namesake | undefined {
    const { record, edit } = this;
    const read = record.localTenantSpuId && {
      id: record.localTenantSpuId,
      code: record.localDresCode,
      price: Number(record.localStdPrice) || 0,
    };
    const code = normalizeScanStorageCode(this.code);
    return [edit.namesake, read || undefined].find(
      (goods) => goods && normalizeScanStorageCode(goods.code) === code,
    );
  }

  /** Under which code the supplier knows it. */
  get upstreamCode() {
    return resolveScanStorageUpstreamCode({
      storageType: this.store.storageType,
      businessCode: this.code,
      providerStyleCode: this.record.providerStyleCode,
    });
  }

  get typedName(): string | undefined {
    const { name } = this.store.newSpuDto.get(this.id) ?? {};
    return name && String(name.showValue);
  }

  get name(): string {
    const { record, edit, local, isStrictMatch, typedName } = this;
    return (
      local?.name ||
      typedName ||
      edit.dresName ||
      (isStrictMatch && record.dresName) ||
      record.providerStyleName
    );
  }

  /** Its pictures: the user's, those of the shop's own goods, or the supplier's. */
  get docIds(): string[] {
    const { record, edit, local, isStrictMatch, store } = this;
    if (edit.docIds) return edit.docIds;
    if (local) return idsIn(local.docId);
    if (isStrictMatch && record.docId) return idsIn(record.docId);
    if (record.spuOrigDocId && !store.uiConfig.notUseUpstreamPic) return idsIn(record.spuOrigDocId);
    return store.storageType === StorageType.AI ? idsIn(record.docId) : [];
  }

  // --- What stands in its way

  /** Also what was dealt with, which may come back. */
  get errors(): Conflict[] {
    const { store, code, takesBarcodes, covers } = this;
    const known = (store.preConflictSPUCodes.get(normalizeScanStorageCode(code)) ?? []).filter(
      ({ type }) => type === BARCODE_REPEAT || this.isManualCodeTarget || !isAboutCode(type),
    );
    const isTwice =
      this.isManualCodeTarget &&
      !covers &&
      store.conflicts.repeatedCodes.has(normalizeScanStorageCode(code));
    const twice: Conflict = {
      type: BILL_DRES_CODE_REPEAT,
      msg: t('duplicate_item_number_imported_this_time'),
    };
    return [...known, ...(isTwice ? [twice] : [])].map((error) => {
      if (error.type === BARCODE_REPEAT) return { ...error, handled: !takesBarcodes };
      return error.type === DRES_CODE_REPEAT ? { ...error, handled: covers } : error;
    });
  }

  /** What of it has to be decided before it can be stored: another code, or whose barcodes it gets. */
  get open() {
    const isRefused = this.store.conflictSPUs.has(this.id);
    const types = this.errors.flatMap(({ type, handled }) => (handled ? [] : type));
    return {
      barcodes: types.includes(BARCODE_REPEAT) || (isRefused && this.takesBarcodes),
      code: isRefused || (this.isManualCodeTarget && types.some((type) => type !== BARCODE_REPEAT)),
    };
  }

  /** What the list says about it: the server's own words after a refusal. */
  get messages(): string[] {
    const refused = this.store.conflictSPUs.get(this.id);
    if (refused) return [refused];
    return this.errors.filter(({ handled }) => !handled).map(({ msg }) => msg);
  }
}

const isAboutCode = (type: Conflict['type']) =>
  type !== IConflictSPUErrorType.SPU_INVALID && type !== BARCODE_REPEAT;

interface UpstreamCode {
  storageType: StorageType;
  providerStyleCode?: string;
  businessCode: string;
}

export const resolveScanStorageUpstreamCode = (given: UpstreamCode) =>
  (given.storageType === StorageType.SCAN && given.providerStyleCode?.trim()) || given.businessCode;
