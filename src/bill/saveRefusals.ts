/** The server asks whether goods really come back after so long. */
export const RETURN_IS_LATE = -5001;

/** Another form was saved under the bill's key; `data` holds the answer that got lost. */
export const ALREADY_SAVED = -5002;
