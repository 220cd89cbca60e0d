import { t } from '../../core/texts/i18n';
import { inTime } from './inTime';

/** A printer without paper takes nothing more; there is time to put some in. */
const LIMIT_MS = 60_000;

/** Waits until a device has what was sent. */
export const untilTaken = (sending: Promise<unknown>) =>
  inTime(sending, LIMIT_MS, t('bluetoothWriteFailed'));
