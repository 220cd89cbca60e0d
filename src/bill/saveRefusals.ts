import type { KZError } from '../net/KZError';

/** The server asks whether goods really come back after so long. */
export const RETURN_IS_LATE = -5001;

/** The server asks whether somebody knows what else will happen; its words are the question. */
export const NEEDS_CONSENT = -5010;

/** The goods cost something else by now than this device knows. */
export const PRICE_HAS_CHANGED = -5020;

/** The record that was being changed is done with, so its content can only go on as a new one. */
export const hasEnded = ({ extErrorInfo }: KZError) => Boolean(extErrorInfo?.data?.isEnded);

export { ALREADY_SAVED } from '../net/alreadySaved';
