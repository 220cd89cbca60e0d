import { shareOf } from '../../core/numbers/shareOf';
import { stores } from '../../core/stores';
import type { RechargeTier } from '../pay/RechargeStore';
import type { RechargeRule } from './RechargeActApi';
import { RechargeType } from './RechargeType';

/** The tiers with the money that each gives, also where the rule names a percentage. */
export function tiersInMoney({ execVal, roundMode }: RechargeRule): RechargeTier[] {
  const tiers = execVal?.execOther ?? [];
  if (Number(execVal?.execType) !== RechargeType.Scale) return tiers;
  const { priceScale } = stores.commonStore;
  return tiers.map((tier) => {
    const percent = Number(tier.value) || 0;
    return { ...tier, value: shareOf(Number(tier.num), percent, roundMode, priceScale) };
  });
}
