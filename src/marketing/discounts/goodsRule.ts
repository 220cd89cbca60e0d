import { round } from '../../core/numbers/DecimalMath';
import { discountFrom, discountIn } from '../../core/numbers/discount';
import { stores } from '../../core/stores';
import type { TextKey } from '../../core/texts/i18n';
import type { ActivityGoods } from '../activities/ActivityApi';

/** What makes goods cheaper: a discount, or a price of their own. */
export const ExecType = { discount: 1, price: 2 } as const;
export type ExecType = (typeof ExecType)[keyof typeof ExecType];

/** The offer for one style as it is typed: 85 for 85 %, or the price. New goods have no number yet. */
export interface GoodsRule {
  spuId: number;
  spuName: string;
  execType: ExecType;
  execNum?: number;
}

export const faultTexts: Record<ExecType, TextKey> = {
  [ExecType.discount]: 'inputNumberDiscount',
  [ExecType.price]: 'inputNumberDiscountPrice',
};

/** The number that a rule takes for what was typed, or nothing where it can't be one. */
export function ruleNumber(execType: ExecType, typed: number): number | undefined {
  if (execType === ExecType.discount) {
    return typed >= 1 && typed <= 99 ? round(typed, 0) : undefined;
  }
  const price = round(typed, stores.commonStore.priceScale);
  return price > 0 ? price : undefined;
}

/** Activities write 85 % as 8.5. */
export function ruleOf({ spuId, spuName, execVal }: ActivityGoods): GoodsRule {
  const isPrice = Boolean(execVal) && Number(execVal?.execType) !== ExecType.discount;
  const num = execVal?.execNum;
  const percent = (tenths: number) => discountIn('percent', discountFrom('tenths', tenths));
  return {
    spuId: Number(spuId),
    spuName,
    execType: isPrice ? ExecType.price : ExecType.discount,
    ...(num && { execNum: isPrice ? Number(num) : percent(num) }),
  };
}

export function entryOf({ spuId, spuName, execType, execNum }: GoodsRule): ActivityGoods {
  if (!execNum) return { spuId, spuName };
  const isPrice = execType === ExecType.price;
  const num = isPrice ? execNum : discountIn('tenths', discountFrom('percent', execNum));
  return { spuId, spuName, execVal: { execType, execNum: num } };
}
