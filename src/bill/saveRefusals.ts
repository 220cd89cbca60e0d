/** The server asks whether goods really come back after so long. */
export const RETURN_IS_LATE = -5001;

/** The server asks whether somebody knows what else will happen; its words are the question. */
export const NEEDS_CONSENT = -5010;

/** An amount of an earlier day has changed: the server asks whether that money moved today. */
export const ASKS_MONEY_DAY = -5030;

/** The goods cost something else by now than this device knows. */
export const PRICE_HAS_CHANGED = -5020;

/** An activity of the bill has ended since it was worked out. */
export const OFFER_HAS_ENDED = -5040;

export { ALREADY_SAVED, hasEnded } from '../net/alreadySaved';
