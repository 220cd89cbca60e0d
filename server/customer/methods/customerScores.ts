import { Features } from '../../../src/core/rights/Features';
import { ownShopIfNeeded } from '../../bill/billList';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { joinShop } from '../../core/people/knownTo';
import { allow, need } from '../../core/people/rights';
import { refuse } from '../../core/people/session';
import { amount } from '../../core/records/amounts';
import { withCaptions } from '../../core/records/captions';
import { post, total } from '../../core/records/ledger';
import { once } from '../../core/records/once';
import { dateText, get, insert, pageOf } from '../../core/records/record';
import { say } from '../../core/texts/say';
import { raiseLevel } from '../../points/vipLevels';
import { getParty } from '../parties';
import { ADJUSTMENT, scoreMoves } from '../partyMoves';

const listScores: HandlerOf<'vx-score-scoreAcctFlow-listByFlowCust'> = (form, session) => {
  need(Features.customer.query, session);
  const { traderId, bizTypeIn, proDateGte, proDateLte, shopId } = ownShopIfNeeded(form, session);
  const { id } = getParty('sc_user_cust', traderId, session);
  const types = String(bizTypeIn ?? '')
    .split(',')
    .filter(Boolean)
    .map(Number);
  const found = scoreMoves(id, session).filter((move) => {
    const day = String(move.proDate).slice(0, 10);
    const isInTime = (!proDateGte || day >= proDateGte) && (!proDateLte || day <= proDateLte);
    const isInShop = !(Number(shopId) > 0) || Number(shopId) === move.shopId;
    return isInTime && isInShop && (!types.length || types.includes(move.bizType));
  });
  const shown = withCaptions(pageOf(found, form), session);
  return { total: found.length, rows: shown.map((move) => ({ ...move, rem: say(move.rem) })) };
};

/** Somebody gives a customer points or takes some; nobody has less than none. */
const adjustScore: HandlerOf<'vx-mdm-saveScoreChange', 'oldScore' | 'rem'> = (
  { traderId, score, oldScore, rem, shopId },
  session,
) => {
  const customer = getParty('sc_user_cust', traderId, session);
  const custId = customer.id;
  const { id: ownShop } = get('shop', Number(shopId) || session.shopId, session);
  joinShop('sc_user_cust', customer, { ...session, shopId: ownShop });
  const change = amount(score);
  const current = total('score', custId);
  if (oldScore !== undefined && amount(oldScore) !== current) refuse('客户积分已变动，请重新调整');
  if (current + change < 0) refuse('积分不能小于0');
  const fields = { custId, score: change, rem, bizType: ADJUSTMENT, proDate: dateText() };
  const { id } = insert('scoreChange', { ...fields, shopId: ownShop }, session);
  post(id, dateText(), [{ what: 'score', a: custId, num: change }]);
  raiseLevel(custId, total('score', custId), session);
  return { val: id };
};

export default {
  'vx-score-scoreAcctFlow-listByFlowCust': listScores,
  'vx-mdm-saveScoreChange': allow(Features.customer.adjustScore, once(adjustScore)),
} satisfies Handlers;
