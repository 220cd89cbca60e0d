import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { dateText, records } from '../core/records/record';
import type { CouponCount } from '../marketing/couponKinds';

export interface Benefits {
  /** A fraction, 1 for none. */
  discount?: number;
  score?: number;
  giftMoney?: number;
  coupons?: CouponCount[];
}

/** The bill that sold somebody a rank says from when to when he has it. */
export interface RankBill extends Bill {
  svipId: number;
  svipName: string;
  effectiveMonths: number;
  benefits: Benefits;
  svipFrom?: string;
  svipTo?: string;
}

/** The ranks that are in force today; an expired one is gone by itself. */
const runningRanks = (compId: number, session: Session) => {
  const today = dateText();
  const days = { svipFromLte: today, svipToGte: today };
  return records('svipBill', { compId, flag: 1, ...days }, session) as RankBill[];
};

/** Who has a rank today, as a condition on customers. */
export const HAS_RANK = `SELECT json_extract(data, '$.compId') FROM rec WHERE kind = 'svipBill'
  AND flag = 1 AND unitId = ? AND ? BETWEEN json_extract(data, '$.svipFrom')
  AND json_extract(data, '$.svipTo')`;

const discountIn = ({ benefits }: RankBill) => amount(benefits.discount) || 1;

/** The rank that makes prices lowest, and until when the customer has it. */
export function paidRankOf(compId: number, session: Session) {
  const [rank] = runningRanks(compId, session).sort((a, b) => discountIn(a) - discountIn(b));
  if (!rank) return undefined;
  const { svipId: id, svipName: name, svipTo: endDate } = rank;
  return { id, name, endDate, discount: discountIn(rank), flag: 1 };
}
