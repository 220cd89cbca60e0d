import { crashReport } from '../../platform/crashReport';
import { onUncaughtError } from '../../platform/uncaughtErrors';
import { AppLogger } from './AppLogger';

/** Errors that no code caught are told to the maker, and the application goes on. */
export function installErrorHandler() {
  onUncaughtError((error, isFatal) => {
    if (!error) return;
    crashReport.captureException(error);
    AppLogger.logDefault(`js error: ${isFatal ? 'Fatal:' : ''} ${error.name} ${error.message}`);
  });
}
