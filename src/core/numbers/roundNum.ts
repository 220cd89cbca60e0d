import { type Operand, round } from './DecimalMath';

/** Cloth is sold by parts of a metre also where money has no parts. */
export const roundNum = (num: Operand) => round(num, 2);
