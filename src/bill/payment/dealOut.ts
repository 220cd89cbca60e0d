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
  /** The account that takes what nobody typed. */
  restOn?: number;
}

/** How much each account gets: what was typed stays, and the rest goes where nobody typed anything else. */
export function dealOut({ due, typed, restOn }: Money): Amounts {
  if (due === undefined || restOn === undefined || typed.has(restOn)) return typed;
  return new Map(typed).set(restOn, Math.max(0, minus(due, ...typed.values())));
}
