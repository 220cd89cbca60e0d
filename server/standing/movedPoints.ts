import { minus, round } from '../../src/core/numbers/DecimalMath';
import { sum } from '../core/records/amounts';
import { scoreFor } from '../points/scoreTerms';
import type { Part } from './parts';
import type { Standing } from './standing';

/** Points that came or went with a bill. */
export interface PointsMove {
  /** The sale that had brought them. */
  sale: number;
  score: number;
  usedScore: number;
  /** The record with which the score ended: an older one than the bill where it was no more by then. */
  endedBy: number;
}

/** The points that a bill moves, as it shows them: those that its goods bring, less those of others that came back. */
export function pointsOn({ id, moves, points }: Standing) {
  // Points that have ended aren't taken once more.
  const score = sum(moves.map((move) => (move.endedBy === id ? move.score : 0)));
  const used = sum(moves.map((move) => (move.sale === id ? 0 : move.usedScore)));
  const { takes, usedScore = 0 } = points ?? {};
  return takes
    ? { score: takes.score ? score : 0, usedScore: takes.usedScore ? used : 0 }
    : { score: sum([score, -used]), usedScore };
}

/** The points of all that a sale sold. */
const broughtBy = ({ price, points }: Standing) =>
  points?.terms ? scoreFor(price, points.terms) : points?.score;

type Bills = ReadonlyMap<number, Standing>;

/** Points go with the goods that brought them, and those that paid come back with theirs, in whole ones if they were such. */
export function movePoints(own: Standing, parts: readonly Part[], sign: 1 | -1, bills: Bills) {
  for (const part of parts) {
    const from = bills.get(part.sale);
    if (!from || !(part.score || part.usedScore)) continue;
    const moved = (name: 'score' | 'usedScore') => {
      const whole = name === 'score' ? broughtBy(from) : from.points?.usedScore;
      const decimals = Number.isInteger(whole) ? 0 : 2;
      const before = from[name];
      from[name] = sum([before, sign * part[name]]);
      return minus(round(from[name], decimals), round(before, decimals));
    };
    const [score, usedScore] = [moved('score'), moved('usedScore')];
    const endedBy = Math.min(from.points?.endedBy ?? own.id, own.id);
    own.moves = [...own.moves, { sale: from.id, score, usedScore, endedBy }];
  }
}

/** Goods that others came back for have the points of these, and by their own terms those for what is dearer. */
export function bringPoints(own: Standing, bills: Bills) {
  if (!own.points) return;
  const { score, usedScore, terms } = own.points;
  movePoints(own, own.parts, 1, bills);
  const part = own.parts.at(-1) as Part;
  part.usedScore = Math.max(0, usedScore);
  const brought = terms ? scoreFor(part.worth, terms) : score - pointsOn(own).score;
  part.score = Number.isInteger(broughtBy(own)) ? Math.round(brought) : brought;
  movePoints(own, [part], 1, bills);
}
