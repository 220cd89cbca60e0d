import { t } from '../../core/i18n';
import { timers } from '../../platform/timers';

/** A printer without paper takes nothing more; there is time to put some in. */
const LIMIT_MS = 60_000;

/** Waits until a device has what was sent. Whoever prints next waits for this: it has to end. */
export function untilTaken(sending: Promise<unknown>) {
  return new Promise<unknown>((resolve, reject) => {
    const stop = timers.start(LIMIT_MS, () => reject(new Error(t('bluetoothWriteFailed'))));
    sending.then(resolve, reject).finally(stop);
  });
}
