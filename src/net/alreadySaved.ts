import type { KZError } from './KZError';

/** Another form was saved under the same key; `data` holds the answer that got lost. */
export const ALREADY_SAVED = -5002;

/**
 * Whether the record that somebody saves is done with, also where he saved it himself and somebody has
 * taken it back since. What he entered can only go on as a new one.
 */
export const hasEnded = ({ extErrorInfo }: KZError) => Boolean(extErrorInfo?.data?.isEnded);
