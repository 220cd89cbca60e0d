import { divide, times } from '../../../core/numbers/DecimalMath';

interface Redeemed {
  newMoney?: number | string;
  newScore?: number | string;
}

const steps = (amount: number | string, perStep: number) => Math.floor(divide(amount, perStep));

/** The points that so much money costs, or the money that so many points pay; whole steps only. */
export function getMoneyOrScoreValue(
  { newMoney, newScore }: Redeemed,
  moneyPerStep: number,
  scorePerStep: number,
): string {
  if (Number(newMoney)) {
    return String(Math.floor(times(steps(newMoney ?? 0, moneyPerStep), scorePerStep)));
  }
  if (!Number(newScore)) return '0';
  return String(Math.floor(times(steps(newScore ?? 0, scorePerStep), moneyPerStep)));
}
