import { computed, makeObservable, observable, runInAction } from 'mobx';
import { type TextKey, t } from '../../core/texts/i18n';
import { GoodsQuery } from '../../db/GoodsQuery';
import { GoodsSvc } from '../../db/GoodsSvc';
import { operation, type Rows } from '../../net/operation';
import { IConflictSPUErrorType } from '../editor/ScanStorageTypes';
import type { BatchAddGoodsStore } from './BatchAddGoodsStore';

type CodeConflict = 'BILL_DRES_CODE_REPEAT' | 'DRES_CODE_REPEAT';

export const ConflictBarcodeErrorType = {
  SHOP_BARCODE_REPEAT: 'shopBarcodeRepeat',
  SPU_BARCODE_REPEAT: 'spuBarcodeRepeat',
  BATCH_BARCODE_REPEAT: 'batchBarcodeRepeat',
} as const;
export type BarcodeConflict =
  (typeof ConflictBarcodeErrorType)[keyof typeof ConflictBarcodeErrorType];

const CODE_TEXTS: Record<CodeConflict, TextKey> = {
  BILL_DRES_CODE_REPEAT: 'duplicateStyleNumberWithOtherGoodsInThisCreation',
  DRES_CODE_REPEAT: 'duplicateStyleNumberWithLocalGoods',
};

const BARCODE_TEXTS: Record<BarcodeConflict, TextKey> = {
  shopBarcodeRepeat: 'duplicateBarcodeWithLocalGoods',
  spuBarcodeRepeat: 'duplicateBarcodeWithOtherBarcodesOfSameGoods',
  batchBarcodeRepeat: 'duplicateBarcodeWithOtherGoodsInThisCreation',
};

export const getConflictBarcodeErrorTypeMsg = (kind?: BarcodeConflict) =>
  kind && BARCODE_TEXTS[kind] ? t(BARCODE_TEXTS[kind]) : '';

const getBeanByCode = operation<{ spuCommonDto?: object } | null>('vx-dres-spu-getBeanByCode');
const checkCodes = operation<Record<string, { flag: number }>>('vx-dres-spu-checkUqInBatch');
const checkBarcode = operation<{ flag: number }>('vx-dres-barcode-checkUq');
const checkBarcodes = operation<Rows<{ barcode: string; flag: number }>>(
  'vx-dres-barcode-checkRepeatBatch',
);

const { BILL_DRES_CODE_REPEAT, DRES_CODE_REPEAT } = IConflictSPUErrorType;
const { SHOP_BARCODE_REPEAT, SPU_BARCODE_REPEAT, BATCH_BARCODE_REPEAT } = ConflictBarcodeErrorType;

const isTaken = (flag: unknown) => String(flag) === '1';

/** Where something stands more than once: each text with the goods that have it. */
function placesOf(entries: [text: string, uniqueID: string][]) {
  const places = new Map<string, string[]>();
  for (const [text, id] of entries) {
    if (text) places.set(text, [...(places.get(text) ?? []), id]);
  }
  return places;
}

/**
 * Style codes and barcodes that two goods would share. What exists elsewhere is remembered by its text,
 * so that no late answer undoes another; the rest follows from the goods as they are now.
 */
export class BatchAddConflicts {
  private readonly existingCodes = observable.set<string>();
  private readonly existingBarcodes = observable.set<string>();

  constructor(private readonly batch: BatchAddGoodsStore) {
    makeObservable(this, {
      conflictSPUCodeMap: computed,
      conflictBarcodeMap: computed,
      barcodeConflictsByGoods: computed,
      conflictUniqueIDs: computed,
    });
  }

  private get codes() {
    return placesOf(
      this.batch.ids.map((id) => [String(this.batch.valueOf(id, 'code') ?? '').trim(), id]),
    );
  }

  private get barcodes() {
    return placesOf(
      this.batch.ids.flatMap((id) =>
        [...(this.batch.barcodes.get(id)?.values() ?? [])].map((code): [string, string] => [
          code,
          id,
        ]),
      ),
    );
  }

  get conflictSPUCodeMap(): Map<string, { msg: string; type: CodeConflict }> {
    const conflicts = Array.from(this.codes).flatMap(([code, ids]) => {
      const type = this.existingCodes.has(code)
        ? DRES_CODE_REPEAT
        : ids.length > 1 && BILL_DRES_CODE_REPEAT;
      return type ? [[code, { msg: t(CODE_TEXTS[type]), type }] as const] : [];
    });
    return new Map(conflicts);
  }

  get conflictBarcodeMap(): Map<string, BarcodeConflict> {
    if (!this.batch.uiConfig.showBarcode) return new Map();
    const conflicts = Array.from(this.barcodes).flatMap(
      ([code, ids]): [string, BarcodeConflict][] => {
        if (this.existingBarcodes.has(code)) return [[code, SHOP_BARCODE_REPEAT]];
        if (ids.length < 2) return [];
        const isOneGoods = new Set(ids).size === 1;
        return [[code, isOneGoods ? SPU_BARCODE_REPEAT : BATCH_BARCODE_REPEAT]];
      },
    );
    return new Map(conflicts);
  }

  get barcodeConflictsByGoods(): Map<string, string[]> {
    const byGoods = new Map<string, string[]>();
    for (const code of this.conflictBarcodeMap.keys()) {
      for (const id of new Set(this.barcodes.get(code))) {
        byGoods.set(id, [...(byGoods.get(id) ?? []), code]);
      }
    }
    return byGoods;
  }

  /** Why a barcode can't be that of a goods: others have it. */
  barcodeConflictOf(uniqueID: string, barcode: string) {
    if (this.existingBarcodes.has(barcode)) {
      return getConflictBarcodeErrorTypeMsg(SHOP_BARCODE_REPEAT);
    }
    const isElsewhere = this.barcodes.get(barcode)?.some((id) => id !== uniqueID);
    return isElsewhere ? getConflictBarcodeErrorTypeMsg(BATCH_BARCODE_REPEAT) : '';
  }

  codeConflictOf(uniqueID: string) {
    const code = String(this.batch.valueOf(uniqueID, 'code') ?? '').trim();
    return this.conflictSPUCodeMap.get(code)?.msg;
  }

  get conflictUniqueIDs(): string[] {
    return this.batch.ids.filter(
      (id) => this.barcodeConflictsByGoods.has(id) || this.codeConflictOf(id),
    );
  }

  private note(known: Set<string>, text: string, exists: boolean) {
    runInAction(() => {
      if (exists) known.add(text);
      else known.delete(text);
    });
  }

  /** Whether goods of the shop have the code: the device knows most of them. What can't be asked stays. */
  async checkCode(text: string) {
    const code = text.trim();
    if (!code) return;
    try {
      const local = await GoodsQuery.getGoodsWithCode(code);
      const exists = Boolean(local) || Boolean((await getBeanByCode({ code })).data?.spuCommonDto);
      this.note(this.existingCodes, code, exists);
    } catch {}
  }

  async checkBarcode(barcode: string) {
    if (!barcode) return;
    try {
      const local = await GoodsSvc.fetchGoodsItemWithBarcode(barcode);
      const exists =
        Boolean(local) || isTaken((await checkBarcode({ jsonParam: { barcode } })).data.flag);
      this.note(this.existingBarcodes, barcode, exists);
    } catch {}
  }

  /** Everything at once, after a draft has come back. What can't be asked stays. */
  async checkAll() {
    const codes = [...this.codes.keys()];
    const barcodes = [...this.barcodes.keys()];
    const unknown = () => undefined;
    const [knownCodes, knownBarcodes] = await Promise.all([
      codes.length
        ? checkCodes({
            jsonParam: codes.map((checkToken) => ({ checkType: 1, checkToken })),
          }).catch(unknown)
        : undefined,
      barcodes.length
        ? checkBarcodes({ jsonParam: barcodes.map((barcode) => ({ barcode })) }).catch(unknown)
        : undefined,
    ]);
    for (const [code, { flag }] of Object.entries(knownCodes?.data ?? {})) {
      this.note(this.existingCodes, code, isTaken(flag));
    }
    for (const { barcode, flag } of knownBarcodes?.data.rows ?? []) {
      this.note(this.existingBarcodes, barcode, isTaken(flag));
    }
  }
}
