import { minus } from '../../core/numbers/DecimalMath';
import { autoFavorMoney } from './autoFavor';

/** How the end of an amount is let go. The order is that of the list. */
export const EraseMode = {
  eraseUnit: 0,
  eraseDecimal: 1,
  eraseCustom: 2,
  eraseTo: 3,
  noErase: 4,
} as const;

export type EraseModeName = keyof typeof EraseMode;

/** How the end of an amount was let go, and what that left of the price of which pieces. */
export interface Erasure {
  mode: EraseModeName;
  goodsMoney: number;
  pieces: string;
}

const UNITS_TOO = 1;
const DECIMALS = 0;

const erased: Record<EraseModeName, (due: number, typed: number) => number> = {
  eraseUnit: (due) => autoFavorMoney(due, UNITS_TOO),
  eraseDecimal: (due) => autoFavorMoney(due, DECIMALS),
  eraseCustom: (_due, typed) => typed,
  // An emptied field doesn't give the whole bill away.
  eraseTo: (due, typed) => (typed ? minus(due, typed) : 0),
  noErase: () => 0,
};

/** What is taken off an amount; `typed` says how much, or what is to be left of it. */
export const eraseMoney = (mode: EraseModeName, due: number, typed = 0) => erased[mode](due, typed);

export const isTyped = (mode: EraseModeName) => mode === 'eraseCustom' || mode === 'eraseTo';
