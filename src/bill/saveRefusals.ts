/** The server asks whether goods really come back after so long. */
export const RETURN_IS_LATE = -5001;

export { ALREADY_SAVED } from '../core/SaveKey';
