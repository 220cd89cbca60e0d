import { minus, plus } from '../../core/numbers/DecimalMath';

/** Amounts by the ids of their accounts. */
type Amounts = ReadonlyMap<number, number>;

/** One account gets so much more, `first` if it has something. Less is taken from the next ones too. */
export function shiftAmount(amounts: Amounts, change: number, first?: number) {
  const shifted = new Map(amounts);
  const filled = [...amounts].filter(([, amount]) => amount !== 0);
  if (!filled.length && first !== undefined) filled.push([first, 0]);
  filled.sort(([a], [b]) => Number(b === first) - Number(a === first));
  let left = change;
  for (const [id, former] of filled) {
    // What was given back on a changed bill has left the shop, whatever it comes to now.
    const amount = Math.max(Math.min(0, former), plus(former, left));
    left = minus(left, minus(amount, former));
    shifted.set(id, amount);
  }
  return shifted;
}

interface Money {
  /** What is to come; without it, what is typed is all. */
  due?: number;
  typed: Amounts;
  /** What was due when something was typed last. */
  dueThen?: number;
  /** The account that takes what nobody typed. */
  restOn?: number;
  /** Nothing was open when something else than an account was chosen to pay. */
  isSettled?: boolean;
}

/**
 * How much each account gets. What was typed stays, as far as it is due. Where it was all that was due, it
 * follows that; otherwise the rest goes where it is to go.
 */
export function dealOut({ due, typed, dueThen, restOn, isSettled }: Money): Amounts {
  if (due === undefined) return typed;
  const sum = plus(0, ...typed.values());
  const rest = minus(due, sum);
  const wasTooMuch = dueThen === undefined || sum > dueThen;
  if (rest < 0) return wasTooMuch ? typed : shiftAmount(typed, rest, restOn);
  const hasPlace = restOn !== undefined && !typed.has(restOn);
  const wasAll = sum > 0 && sum === dueThen;
  if (wasAll || (isSettled && !hasPlace)) return shiftAmount(typed, rest, restOn);
  return hasPlace ? new Map(typed).set(restOn, rest) : typed;
}
