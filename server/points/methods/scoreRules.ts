import { Features } from '../../../src/core/rights/Features';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { refuse, type Session } from '../../core/people/session';
import { insert, update } from '../../core/records/record';
import { SCORE_RULES, scoreRule } from '../points';

const scoreRules = (_form: unknown, session: Session) => {
  const rules = [SCORE_RULES.consumption, SCORE_RULES.recharge, SCORE_RULES.deduction].flatMap(
    (kind) => scoreRule(kind, session) ?? [],
  );
  const active = rules.find((rule) => rule.flag === 1 && rule.domainKind !== SCORE_RULES.deduction);
  const items = rules.map((rule) => [rule.domainKind, { ...rule, scoreFlag: 1 }]);
  const { domainKind, money, score } = active ?? {};
  return { domainKind, money, score, ...Object.fromEntries(items) };
};

/** Points come from buying or from recharging, never from both. */
const saveScoreRule: HandlerOf<'vx-score-rule-scoreRule-saveRuleFromMeta'> = (
  { domainKind, money, score },
  session,
) => {
  const kind = Number(domainKind);
  const isKnown = Object.values<number>(SCORE_RULES).includes(kind);
  if (!isKnown || !(Number(money) > 0) || !(Number(score) >= 0)) refuse('请输入大于0的数字');
  const fields = { domainKind: kind, money: Number(money), score: Number(score), flag: 1 };
  const known = scoreRule(kind, session);
  if (known) update('scoreRule', known.id, fields, session);
  else insert('scoreRule', fields, session);
  const earning: number[] = [SCORE_RULES.consumption, SCORE_RULES.recharge];
  const other = earning.includes(kind) && scoreRule(earning[1 - earning.indexOf(kind)], session);
  if (other) update('scoreRule', other.id, { flag: 0 }, session);
  return { val: 1 };
};

export default {
  'vx-score-rule-scoreRule-getRuleToMeta': scoreRules,
  'vx-score-rule-salesBillProduceScoreFact-getRuleToMeta': scoreRules,
  'vx-score-rule-scoreRule-saveRuleFromMeta': allow(Features.score.edit, saveScoreRule),
} satisfies Handlers;
