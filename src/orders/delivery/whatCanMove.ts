import { openNum } from './DeliveryCounts';
import type { OrderLine } from './OrderDetailsStore';

const DELETED = -1;

/** Whether the goods that are still to come with an order all exist, or only some, or none of them. */
export function whatCanMove(lines: readonly OrderLine[]): 'all' | 'some' | 'none' {
  const open = lines.filter((line) => openNum(line) > 0);
  const left = open.filter(({ shopSpuFlag }) => shopSpuFlag !== DELETED);
  if (left.length === open.length) return 'all';
  return left.length ? 'some' : 'none';
}
