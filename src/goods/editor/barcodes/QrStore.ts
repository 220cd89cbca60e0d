import { computedStruct, makeAutoObservable, observable } from 'mobx';
import { t } from '../../../core/texts/i18n';
import type { ChosenSpec } from '../../specs/ColorSizeStore';
import type { SkuBarcode, SkuId } from '../GoodsDetail';
import { skuKey } from '../skuKey';

/** The barcodes of a style while they are edited. */
export class QrStore {
  private readonly codes = observable.map<string, string>();
  private saved = '';
  /** Where a scanned code goes. */
  current = '';

  constructor(
    readonly colors: readonly ChosenSpec[],
    readonly sizes: readonly ChosenSpec[],
    given: readonly SkuBarcode[] = [],
    /** Hears of each barcode that was typed to its end, or scanned. */
    private readonly onEntered?: (barcode: string) => void,
  ) {
    this.codes.replace(given.map((row) => [skuKey(row), row.barcode ?? '']));
    makeAutoObservable<QrStore, 'onEntered'>(this, {
      onEntered: false,
      colors: false,
      sizes: false,
      codeOf: false,
      // Every row asks for them, and few entries change them.
      repeated: computedStruct,
    });
    this.saved = JSON.stringify(this.list);
  }

  private get skus(): SkuId[] {
    return this.colors.flatMap(({ codeValue: colorId }) =>
      this.sizes.map(({ codeValue: sizeId }) => ({ colorId, sizeId })),
    );
  }

  codeOf(key: string): string {
    return this.codes.get(key) ?? '';
  }

  /** Every barcode that there is, colour by colour. */
  get list(): SkuBarcode[] {
    return this.skus.flatMap((sku) => {
      const barcode = this.codeOf(skuKey(sku)).trim();
      return barcode ? { ...sku, barcode } : [];
    });
  }

  /** The codes that stand at more than one colour and size. */
  get repeated(): Set<string> {
    const codes = this.list.map(({ barcode }) => barcode);
    return new Set(codes.filter((code, index) => codes.indexOf(code) !== index));
  }

  get hasChanges() {
    return JSON.stringify(this.list) !== this.saved;
  }

  select(key: string) {
    this.current = key;
  }

  /** What was entered there stays: the next scanned code goes to a later one. */
  leave() {
    const code = this.codeOf(this.current).trim();
    if (!code) return;
    this.onEntered?.(code);
    this.goOnAfter(this.current);
  }

  change(key: string, code: string) {
    this.codes.set(key, code);
  }

  /**
   * Puts a scanned code where one is typing, or to the next that has none, and goes on from there. An
   * error says that there is no place for it.
   */
  takeScanned(code: string) {
    const place = this.current || this.skus.map(skuKey).find((key) => !this.codeOf(key));
    if (!place) throw new Error(t('allHaveBarcodes'));
    this.change(place, code);
    this.onEntered?.(code);
    this.goOnAfter(place);
  }

  private goOnAfter(place: string) {
    const keys = this.skus.map(skuKey);
    const later = keys.slice(keys.indexOf(place) + 1);
    this.current = later.find((key) => !this.codeOf(key)) ?? '';
  }

  /** The list to hand on; an error says which code is there twice. */
  confirm(): SkuBarcode[] {
    const [code] = this.repeated;
    if (code) throw new Error(t('barcodeTwice', { code }));
    this.saved = JSON.stringify(this.list);
    return this.list;
  }
}
