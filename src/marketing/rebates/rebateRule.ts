import { SpuRange } from '../activities/ActivityApi';

/** How a rebate is worked out: a share of the bill, or an amount from each step on. */
export const ExecType = { ByProportion: 31, ByLadder: 32 } as const;
export type ExecType = (typeof ExecType)[keyof typeof ExecType];

/** How a share becomes whole, as screens hold it. */
export const REBATE_PRECISION_MODE = {
  Round: '4',
  Ceil: '0',
  Floor: '1',
  Retention: '-1',
} as const;

export const EffectiveShopType = { All: '-1', Current: '1' } as const;

/** By what the statistics are sorted. */
export const OrderByField = { GiftsMoney: 'giftsMoney', CouponNum: 'couponNum' } as const;

export interface RebateStep {
  /** From this amount on. */
  num: number | string;
  /** A percentage, or the money that comes back. */
  value: number | string;
}

/** The rule as screens hold it. The server writes shops, switches and rounding otherwise. */
export interface RebateRule {
  id?: number;
  ver?: number;
  flag?: number;
  shopId?: number;
  execVal: { execType: number; execOther: RebateStep[] };
  shopIds: string;
  spuRange: SpuRange;
  spuList?: { spuId: number; spuName: string }[];
  includeGiftPay: boolean;
  roundMode?: string;
}

/** The same as the server has it. */
export interface StoredRebate extends Partial<Omit<RebateRule, 'includeGiftPay' | 'roundMode'>> {
  includeGiftPay?: number;
  roundMode?: number | string | null;
}

const isNil = (value: unknown): value is null | undefined => value === undefined || value === null;

export function convertApiDataToUIData(rule?: StoredRebate | null): RebateRule | undefined {
  if (isNil(rule)) return undefined;
  return {
    ...rule,
    roundMode: isNil(rule.roundMode) ? undefined : String(rule.roundMode),
    shopIds:
      rule.shopIds === EffectiveShopType.All ? EffectiveShopType.All : EffectiveShopType.Current,
    spuRange: isNil(rule.spuRange) ? SpuRange.all : rule.spuRange,
    includeGiftPay: rule.includeGiftPay === 1,
  } as RebateRule;
}

/** For a save. An empty amount of a proportion becomes 0 on the screen too. */
export function convertUIDataToApiData(rule: RebateRule) {
  const { id, shopId, execVal, shopIds, spuRange, spuList, includeGiftPay, roundMode } = rule;
  const form = {
    id,
    shopId,
    execVal,
    spuRange: spuRange || SpuRange.all,
    spuList: spuList || [],
    ...(shopIds !== EffectiveShopType.Current && { shopIds }),
    includeGiftPay: includeGiftPay ? 1 : 0,
  };
  if (execVal.execType === ExecType.ByLadder) return form;
  const [step] = execVal.execOther;
  if (execVal.execType === ExecType.ByProportion && !step.num) step.num = 0;
  return isNil(roundMode) ? form : { ...form, roundMode: Number(roundMode) };
}
