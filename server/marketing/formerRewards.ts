import { ownerOfShop } from '../core/people/session';
import { rows } from '../core/records/db';
import { annotate, type Rec } from '../core/records/record';
import { REWARD_STATE } from './referralRewards';

/** Only an issued reward has a recharge of its own, or has lost its coupons again. */
const wasIssued = ({ flag, rechargeId, coupons = [], couponNum }: Rec<'referralReward'>) =>
  flag === REWARD_STATE.issued || rechargeId > 0 || (coupons.length > 0 && !couponNum);

/**
 * Issued rewards didn't say once how much they may come to. Without it they count as new, and the next
 * change of their bill would give all of them again.
 */
export function noteFormerRewards() {
  for (const { data } of rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'referralReward' AND json_extract(data, '$.most') IS NULL`,
  )) {
    const reward: Rec<'referralReward'> = JSON.parse(data);
    const { giftMoney, score } = reward;
    const session = ownerOfShop(reward);
    if (wasIssued(reward)) {
      annotate('referralReward', reward.id, { most: { giftMoney, score } }, session);
    }
  }
}
