/** The server asks whether goods really come back after so long. */
export const RETURN_IS_LATE = -5001;

/** The server asks whether somebody knows what else will happen; its words are the question. */
export const NEEDS_CONSENT = -5010;

export { ALREADY_SAVED } from '../net/alreadySaved';
