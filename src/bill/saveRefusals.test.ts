import { expect, test } from 'vitest';
import { CHANGED_MEANWHILE } from '../net/changedMeanwhile';
import {
  ALREADY_SAVED,
  NEEDS_CONSENT,
  OFFER_HAS_ENDED,
  PRICE_HAS_CHANGED,
  RETURN_IS_LATE,
} from './saveRefusals';

/** That the rule for recharges has changed, or asks for a tier. */
const RECHARGES = [-5003, -5004];

test('no refusal is taken for another one, and answered by a step that nobody meant', () => {
  const codes = [
    ALREADY_SAVED,
    CHANGED_MEANWHILE,
    NEEDS_CONSENT,
    OFFER_HAS_ENDED,
    PRICE_HAS_CHANGED,
    RETURN_IS_LATE,
    ...RECHARGES,
  ];
  expect(new Set(codes).size).toBe(codes.length);
});
