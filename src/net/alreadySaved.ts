/** Another form was saved under the same key; `data` holds the answer that got lost. */
export const ALREADY_SAVED = -5002;
