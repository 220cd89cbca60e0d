import { makeAutoObservable } from 'mobx';
import { NumberUtl } from '../../../core/numbers/NumberUtl';
import { t } from '../../../core/texts/i18n';
import type { ChosenSpec } from '../../specs/ColorSizeStore';
import type { SkuInvWarning } from '../GoodsDetail';
import { skuKey } from '../skuKey';

type Bound = 'min' | 'max';

const LIMIT = 1_000_000;
const limits = { numberMinLimit: 0.01, numberMaxLimit: 999999.99 };

/** Between which numbers the stock of one colour and size should stay; "" where there is no bound. */
export class InvWarnRow {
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
    const isGood = NumberUtl.isNumber(text) && Number(text) > 0 && Number(text) < LIMIT;
    const value = isGood ? text : '';
    this.lastBound = bound;
    if (bound === 'min') this.minValue = value && NumberUtl.toFixed(value, 2);
    else this.maxValue = value;
    if (text && !isGood) throw new Error(t('pleaseInputMinToMax', limits));
    if (this.errorMessage) throw new Error(this.errorMessage);
  }
}

/** The bounds of all colours and sizes of a style. */
export class GoodsInvWarnManagerStore {
  dataSource: { color: ChosenSpec; sizeArr: { size: ChosenSpec; row: InvWarnRow }[] }[] = [];
  isEditingUI = false;

  constructor() {
    makeAutoObservable(this);
  }

  initDataSource(
    colors: readonly ChosenSpec[] = [],
    sizes: readonly ChosenSpec[] = [],
    skuInvWarnings: readonly SkuInvWarning[] = [],
  ) {
    const given = new Map(skuInvWarnings.map((warning) => [skuKey(warning), warning]));
    this.dataSource = colors.map((color) => ({
      color,
      sizeArr: sizes.map((size) => {
        const sku = { colorId: color.codeValue, sizeId: size.codeValue };
        return { size, row: new InvWarnRow(sku.colorId, sku.sizeId, given.get(skuKey(sku))) };
      }),
    }));
  }

  private get rows() {
    return this.dataSource.flatMap(({ sizeArr }) => sizeArr.map(({ row }) => row));
  }

  change(row: InvWarnRow, bound: Bound, text: string) {
    this.isEditingUI = true;
    row.change(bound, text);
  }

  /** All bounds, colour by colour; an error says what is wrong with them. */
  confirm(): SkuInvWarning[] {
    const wrong = this.rows.find(({ errorMessage }) => errorMessage);
    if (wrong) throw new Error(wrong.errorMessage);
    this.isEditingUI = false;
    return this.rows.map(({ confirmed }) => confirmed);
  }
}
