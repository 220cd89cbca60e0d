import { makeAutoObservable } from 'mobx';
import { NumberUtl } from '../../../core/numbers/NumberUtl';
import { t } from '../../../core/texts/i18n';
import type { ChosenSpec } from '../../specs/ColorSizeStore';
import type { SkuInvWarning } from '../GoodsDetail';
import { skuKey } from '../skuKey';

type Bound = 'min' | 'max';

/** Every bound is above 0 and below this. */
const TOO_MUCH = 1_000_000;
const LIMITS_IN_WORDS = { numberMinLimit: 0.01, numberMaxLimit: 999999.99 };
const DECIMALS = 2;

export interface ShownBounds {
  minValue: number | string;
  maxValue: number | string;
}

/** Between which numbers the stock of one colour and size should stay; "" where there is no bound. */
export class SkuBounds implements ShownBounds {
  minValue: number | string;
  maxValue: number | string;
  private lastBound: Bound = 'min';

  constructor(
    readonly colorId: number,
    readonly sizeId: number,
    given?: SkuInvWarning,
  ) {
    this.minValue = given?.invWarningLower || '';
    this.maxValue = given?.invWarningUpper || '';
    makeAutoObservable(this, { colorId: false, sizeId: false });
  }

  private get isCrossed() {
    const { minValue, maxValue } = this;
    return minValue !== '' && maxValue !== '' && Number(minValue) >= Number(maxValue);
  }

  /** The bound that was typed last is the one in error. */
  get showMinError() {
    return this.isCrossed && this.lastBound === 'min';
  }

  get showMaxError() {
    return this.isCrossed && this.lastBound === 'max';
  }

  get errorMessage() {
    if (!this.isCrossed) return '';
    return t(this.showMinError ? 'setInvWarnMinError' : 'setInvWarnMaxError');
  }

  get confirmed(): SkuInvWarning {
    const { colorId, sizeId, minValue, maxValue } = this;
    return {
      colorId,
      sizeId,
      invWarningLower: Number(minValue) || 0,
      invWarningUpper: Number(maxValue) || 0,
    };
  }

  /** Takes what was typed, and throws what is to be said about it. */
  change(bound: Bound, text: string) {
    const isValid = NumberUtl.isNumber(text) && Number(text) > 0 && Number(text) < TOO_MUCH;
    const value = isValid ? text : '';
    this.lastBound = bound;
    if (bound === 'min') this.minValue = value && NumberUtl.toFixed(value, DECIMALS);
    else this.maxValue = value;
    if (text && !isValid) throw new Error(t('pleaseInputMinToMax', LIMITS_IN_WORDS));
    if (this.errorMessage) throw new Error(this.errorMessage);
  }
}

/** The bounds of all colours and sizes of a style. */
export class StockBoundsStore {
  sections: { color: ChosenSpec; sizes: { size: ChosenSpec; row: SkuBounds }[] }[] = [];
  hasChanges = false;

  constructor() {
    makeAutoObservable(this);
  }

  fill(
    colors: readonly ChosenSpec[] = [],
    sizes: readonly ChosenSpec[] = [],
    skuInvWarnings: readonly SkuInvWarning[] = [],
  ) {
    const given = new Map(skuInvWarnings.map((warning) => [skuKey(warning), warning]));
    this.sections = colors.map((color) => ({
      color,
      sizes: sizes.map((size) => {
        const sku = { colorId: color.codeValue, sizeId: size.codeValue };
        return { size, row: new SkuBounds(sku.colorId, sku.sizeId, given.get(skuKey(sku))) };
      }),
    }));
  }

  private get rows() {
    return this.sections.flatMap(({ sizes }) => sizes.map(({ row }) => row));
  }

  /** What all colours and sizes have in common. */
  get common(): ShownBounds {
    const shared = (bound: keyof ShownBounds) => {
      const values = new Set(this.rows.map((row) => String(row[bound])));
      return values.size === 1 ? [...values][0] : '';
    };
    return { minValue: shared('minValue'), maxValue: shared('maxValue') };
  }

  /** Gives all of them the same bound, and throws the first thing that is to be said about it. */
  changeAll(bound: Bound, text: string) {
    const refusals = this.rows.flatMap((row) => {
      try {
        this.change(row, bound, text);
        return [];
      } catch (error) {
        return [error];
      }
    });
    if (refusals.length) throw refusals[0];
  }

  change(row: SkuBounds, bound: Bound, text: string) {
    this.hasChanges = true;
    row.change(bound, text);
  }

  /** All bounds, colour by colour; an error says what is wrong with them. */
  confirm(): SkuInvWarning[] {
    const wrong = this.rows.find(({ errorMessage }) => errorMessage);
    if (wrong) throw new Error(wrong.errorMessage);
    this.hasChanges = false;
    return this.rows.map(({ confirmed }) => confirmed);
  }
}
