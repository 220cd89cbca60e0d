import { Features } from '../../../src/core/rights/Features';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { rows } from '../../core/records/db';
import { once } from '../../core/records/once';
import { say } from '../../core/texts/say';
import { moveLevelCoupons } from '../../marketing/couponPlans';
import { saveVipLevels, vipLevels } from '../vipLevels';

/** By which a level is told at a glance. */
const RANK_COLORS = [
  { color: '#8C9BB0', darkColor: '#9FB0C6' },
  { color: '#5B8FF9', darkColor: '#7FA8FF' },
  { color: '#C9A063', darkColor: '#D9B87E' },
  { color: '#9A6BD8', darkColor: '#B48AE8' },
  { color: '#3A3A44', darkColor: '#A9A9B8' },
];

const listLevels: HandlerOf<'vx-mdm-cust-rule-get'> = ({ includeCustNum }, session) => {
  const counts = new Map<number, number>();
  if (String(includeCustNum) === 'true' || Number(includeCustNum) === 1) {
    const found = rows<{ rank: number; num: number }>(
      `SELECT ifnull(json_extract(data, '$.rank'), 0) rank, count(*) num FROM rec
       WHERE kind = 'sc_user_cust' AND unitId = ? AND flag = 1 GROUP BY 1`,
      session.unitId,
    );
    for (const { rank, num } of found) counts.set(rank, num);
  }
  return {
    rows: vipLevels(session).map((level) => ({
      ...level,
      ...RANK_COLORS[Math.min(level.custRank, RANK_COLORS.length - 1)],
      custNum: counts.get(level.custRank) ?? 0,
    })),
  };
};

export default {
  'vx-config-loadVipRulesColor': () => ({ rows: RANK_COLORS }),
  'vx-mdm-cust-rule-get': listLevels,
  'vx-mdm-cust-rule-save': allow(
    Features.vip.edit,
    once(({ list = [] }, session) => {
      moveLevelCoupons(saveVipLevels([list].flat(), session), session);
      return { val: say('会员等级已保存') };
    }),
  ),
} satisfies Handlers;
