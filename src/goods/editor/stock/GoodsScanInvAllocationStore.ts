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
  isDone = false;

  constructor(private readonly params: InvAllocationParams) {
    const { colors, sizes, invAllocation = [], totalInvNum } = params;
    const isSingle = colors.length === 1 && sizes.length === 1;
    const all = {
      colorId: colors[0]?.codeValue,
      sizeId: sizes[0]?.codeValue,
      stockNum: totalInvNum,
    };
    this.numbers = new SkuNumbers(colors, sizes, isSingle ? [all] : invAllocation);
  }

  get hasChanges() {
    return !this.isDone && this.numbers.changedRows.length > 0;
  }

  /** Hands the numbers on, unless pieces are left over or missing. */
  confirm() {
    const { totalInvNum: total, onAllocationCompleted } = this.params;
    const num = this.numbers.sumOf();
    if (num !== total) throw new Error(t('allocateAll', { total, num }));
    const { colors, sizes, rows } = this.numbers;
    const named = (sku: SkuId) => ({
      color: nameOf(colors, sku.colorId),
      size: nameOf(sizes, sku.sizeId),
    });
    onAllocationCompleted(rows.map((row) => ({ ...row, ...named(row) })));
    this.isDone = true;
  }
}
