import { PriceIntegerMethod } from '../prices/PriceIntegerMethod';

/** The rounding of mall prices by its number on the server; at 0 there is none. */
const METHODS: PriceIntegerMethod[] = [
  PriceIntegerMethod.None,
  PriceIntegerMethod.Round,
  PriceIntegerMethod.Ceil,
  PriceIntegerMethod.Floor,
];

export const mallRoundingMethods = METHODS.slice(1);

export const methodOfCode = (pricedec: number) =>
  pricedec > 0 ? (METHODS[pricedec] ?? PriceIntegerMethod.Round) : PriceIntegerMethod.Round;

export const codeOfMethod = (isOn: boolean, method: PriceIntegerMethod) =>
  isOn ? METHODS.indexOf(method) : 0;
