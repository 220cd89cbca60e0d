import { round } from '../../core/DecimalMath';
import { RoundMode } from '../RoundMode';

/** Rounds to a whole unit of money as the shop wishes, by the size of the amount without its sign. */
export function roundAmount(amount: number, mode: RoundMode | undefined, priceScale: number) {
  const size = Math.abs(amount);
  const whole = {
    [RoundMode.None]: size,
    [RoundMode.Round]: round(size, 0),
    [RoundMode.Ceil]: Math.ceil(size),
    [RoundMode.Floor]: Math.floor(size),
  }[mode ?? RoundMode.None];
  return round(amount < 0 ? -whole : whole, priceScale);
}
