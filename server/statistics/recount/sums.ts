import { plus } from '../../../src/core/DecimalMath';

/** Adds up what each of them comes to. */
export const sumOf = <One>(all: readonly One[], worth: (one: One) => number) =>
  plus(0, ...all.map(worth));

export function grouped<One, Key>(all: readonly One[], keyOf: (one: One) => Key) {
  const groups = new Map<Key, One[]>();
  for (const one of all) {
    const key = keyOf(one);
    groups.set(key, [...(groups.get(key) ?? []), one]);
  }
  return groups;
}
