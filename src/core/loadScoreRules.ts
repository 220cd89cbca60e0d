import type { ServerResponse } from '../net/NetClient';
import { operation } from '../net/operation';

interface ScoreRule {
  domainKind: number;
  money: number;
  score: number;
  flag: number;
  /** Points come of it. */
  scoreFlag: number;
}

/** The rule by which points are earned now, and all rules by their number. */
export interface ScoreRules {
  domainKind?: number;
  money?: number;
  score?: number;
  [kind: number]: ScoreRule | undefined;
}

const DEDUCTION = 22;

const earning = operation<ScoreRules>('vx-score-rule-scoreRule-getRuleToMeta');
const ofSales = operation<ScoreRules>('vx-score-rule-salesBillProduceScoreFact-getRuleToMeta');

/** How points are earned and how they pay, which some servers tell apart. */
export async function loadScoreRules(): Promise<ServerResponse<ScoreRules>> {
  const reply = await earning();
  if (reply.data?.[DEDUCTION]) return reply;
  // A server without such an answer has no way to pay with points.
  const sales = await ofSales().catch(() => undefined);
  return { ...reply, data: { ...reply.data, [DEDUCTION]: sales?.data?.[DEDUCTION] } };
}
