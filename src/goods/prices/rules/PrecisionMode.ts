import type { TextKey } from '../../../core/texts/i18n';
import { PriceIntegerMethod } from '../PriceIntegerMethod';

/** How the result of a price rule is rounded: the flag that is set in the stored rule. */
export const PrecisionMode = {
  Round: 'isRound',
  Ceil: 'isCeil',
  Floor: 'isFloor',
  /** The decimals stay. */
  Retention: 'isRetention',
  /** The last digit is a fixed one. */
  Mantissa: 'isMantissa',
} as const;

export type PrecisionMode = (typeof PrecisionMode)[keyof typeof PrecisionMode];

export const PrecisionModeLabelMap: Record<PrecisionMode, TextKey> = {
  isRound: 'round',
  isCeil: 'roundUp',
  isFloor: 'roundDown',
  isRetention: 'notRound',
  isMantissa: 'customMantissa',
};

const METHODS: Record<PrecisionMode, PriceIntegerMethod> = {
  isRound: PriceIntegerMethod.Round,
  isCeil: PriceIntegerMethod.Ceil,
  isFloor: PriceIntegerMethod.Floor,
  isRetention: PriceIntegerMethod.None,
  isMantissa: PriceIntegerMethod.Custom,
};

const MODES = Object.values(PrecisionMode);

export const methodOf = (mode: PrecisionMode) => METHODS[mode];

export const modeOf = (method: PriceIntegerMethod) =>
  MODES.find((mode) => METHODS[mode] === method) ?? PrecisionMode.Round;

/** Of several flags the first counts. */
export const modeIn = (rule: Partial<Record<PrecisionMode, unknown>>) =>
  MODES.find((mode) => rule[mode] === 1) ?? PrecisionMode.Round;

/** The flags of a stored rule, of which one is set. */
export const flagsFor = (mode: PrecisionMode) =>
  Object.fromEntries(MODES.map((one) => [one, one === mode ? 1 : 0])) as Record<
    PrecisionMode,
    0 | 1
  >;
