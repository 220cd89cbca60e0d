import { sum } from '../core/records/amounts';
import { listed } from '../core/texts/say';

export interface CountedGoods {
  /** As whoever reads of it calls them. */
  title: string;
  num: number;
}

/** Longer lists are read on the bill. */
const MOST_NAMED = 5;

/** Names the goods of which more or less came than a bill says: "W2001 red M -1". */
export function differingGoods(said: CountedGoods[], came: CountedGoods[]) {
  const differences = new Map<string, number>();
  const add = (goods: CountedGoods[], sign: number) => {
    for (const { title, num } of goods) {
      differences.set(title, sum([differences.get(title) ?? 0, sign * num]));
    }
  };
  add(came, 1);
  add(said, -1);
  const named = [...differences]
    .filter(([, num]) => num)
    .map(([title, num]) => `${title} ${num > 0 ? '+' : ''}${num}`);
  return listed(named.slice(0, MOST_NAMED)) + (named.length > MOST_NAMED ? '…' : '');
}
