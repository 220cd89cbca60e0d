import { Features } from '../../../src/core/rights/Features';
import { beginLongWork } from '../../core/background/longWork';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { shopParam } from '../../core/params';
import { allow, bossOnly } from '../../core/people/rights';
import { type Handler, refuse } from '../../core/people/session';
import { once } from '../../core/records/once';
import { dateText, get, update } from '../../core/records/record';
import { say } from '../../core/texts/say';
import { clearScores, expireScores, expiryMonths, settingOf } from '../scoreUpkeep';

const { score } = Features;

const saveSpecialGoods: HandlerOf<'vx-dres-speicalSpu-save'> = (form, session) => {
  const known = get('specialGoods', form.id, session);
  update('specialGoods', known.id, { scoreCount: Number(form.scoreCount) ? 1 : 0 }, session);
  return { val: known.id };
};

const clearShop: Handler<Fields<'shopId' | 'keepCustRank'>> = (
  { shopId, keepCustRank },
  session,
) => {
  const { id } = get('shop', Number(shopId) || session.shopId, session);
  const keepsLevels = keepCustRank === true || String(keepCustRank) === 'true';
  return { val: clearScores(session, [id], keepsLevels) };
};

const expireByHand: HandlerOf<'vx-score-expire-manual'> = ({ shopId, shopIds }, session) => {
  const months = expiryMonths(settingOf('score_auto_expire_config', session));
  if (!months) refuse('请先设置积分有效期');
  const isShared = shopParam('sales_client_score_share', session) === '1';
  const shops = String(shopIds ?? shopId ?? '')
    .split(',')
    .filter(Boolean)
    .map((id) => get('shop', id, session).id);
  if (!shops.length) refuse('请选择门店');
  return { val: expireScores(session, months, dateText(), isShared ? undefined : shops) };
};

export default {
  'vx-dres-speicalSpu-save': allow(score.edit, saveSpecialGoods),
  'vx-rofa-recalculationRofaScore': allow(score.edit, (_form, session) => ({
    val: say(
      beginLongWork('recalcScore', session) ? '积分已重新计算' : '正在重新计算积分，完成后会通知您',
    ),
  })),
  'vx-config-cleanScore': allow(bossOnly, once(clearShop)),
  'vx-score-expire-manual': allow(bossOnly, once(expireByHand)),
} satisfies Handlers;
