import { plus } from './DecimalMath';

/** One more, or one less. Nothing lies between what is sold and what comes back: 0.35 metres less one are none. */
export function stepped(num: number, by: number): number {
  const next = plus(num, by);
  return num * next < 0 ? 0 : next;
}
