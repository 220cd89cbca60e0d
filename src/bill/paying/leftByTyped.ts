import { minus, plus } from '../../core/numbers/DecimalMath';
import type { BillPayingScreenStore } from './BillPayingScreenStore';

/** What typed amounts leave of what is due, whether it will be owed or comes by itself. */
export const leftByTyped = ({
  payingStore,
  besideTyped,
}: Pick<BillPayingScreenStore, 'payingStore' | 'besideTyped'>) =>
  plus(minus(payingStore.owe, payingStore.openRest), besideTyped?.money ?? 0);
