import { divide, round, times } from '../../core/numbers/DecimalMath';
import { coinsPerUnit, RoundMode } from '../RoundMode';

function toWhole(size: number, mode: RoundMode | undefined) {
  const coins = coinsPerUnit(mode);
  if (coins) return divide(round(times(size, coins), 0), coins);
  if (mode === RoundMode.Round) return round(size, 0);
  if (mode === RoundMode.Ceil) return Math.ceil(size);
  return mode === RoundMode.Floor ? Math.floor(size) : size;
}

/** Rounds an amount as the shop wishes, by the size of the amount without its sign. */
export function roundAmount(amount: number, mode: RoundMode | undefined, priceScale: number) {
  const size = toWhole(Math.abs(amount), mode);
  return round(amount < 0 ? -size : size, priceScale);
}
