import { times } from '../../../core/numbers/DecimalMath';
import { t } from '../../../core/texts/i18n';
import type { ChosenSpec } from '../../specs/ColorSizeStore';
import type { SkuId, SkuStock } from '../GoodsDetail';
import { SkuNumbers } from './SkuNumbers';

/** How many pieces of a supplier's bill are of this colour and size. */
export interface InvAllocation extends SkuStock {
  color: string;
  size: string;
}

export interface InvAllocationParams {
  colors: ChosenSpec[];
  sizes: ChosenSpec[];
  type?: string | number;
  invAllocation?: SkuStock[];
  totalInvNum: number;
  onAllocationCompleted: (list: InvAllocation[]) => void;
}

const nameOf = (specs: readonly ChosenSpec[], id: number) => {
  const spec = specs.find(({ codeValue }) => Number(codeValue) === Number(id));
  return spec?.codeName || spec?.name || '';
};

/** Spreads what came of a style over its colours and sizes. */
export class GoodsScanInvAllocationStore {
  readonly numbers: SkuNumbers;
  /** How many pieces there are to spread: those that go back are spread like those that come. */
  readonly total: number;
  private readonly sign: 1 | -1;
  isDone = false;

  constructor(private readonly params: InvAllocationParams) {
    const { colors, sizes, invAllocation = [], totalInvNum } = params;
    this.total = Math.abs(totalInvNum);
    this.sign = totalInvNum < 0 ? -1 : 1;
    const isSingle = colors.length === 1 && sizes.length === 1;
    const all = {
      colorId: colors[0]?.codeValue,
      sizeId: sizes[0]?.codeValue,
      stockNum: totalInvNum,
    };
    const given = (isSingle ? [all] : invAllocation).map(this.turned);
    this.numbers = new SkuNumbers(colors, sizes, given);
  }

  private turned = <Row extends SkuStock>(row: Row) => ({
    ...row,
    stockNum: times(this.sign, row.stockNum),
  });

  get hasChanges() {
    return !this.isDone && this.numbers.changedRows.length > 0;
  }

  /** Hands the numbers on, unless pieces are left over or missing. */
  confirm() {
    const { total } = this;
    const num = this.numbers.sumOf();
    if (num !== total) throw new Error(t('allocateAll', { total, num }));
    const { colors, sizes, rows } = this.numbers;
    const named = (sku: SkuId) => ({
      color: nameOf(colors, sku.colorId),
      size: nameOf(sizes, sku.sizeId),
    });
    const spread = rows.map((row) => ({ ...this.turned(row), ...named(row) }));
    this.params.onAllocationCompleted(spread);
    this.isDone = true;
  }
}
