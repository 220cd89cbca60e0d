import { CommonErrorDealSvc } from '../../net/CommonErrorDealSvc';
import type { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { AppAlert } from './AppAlert';

/** Why something is missing, as its page says it; a dialogue alone leads to where the user can go on. */
export function reasonOf(error: unknown): string | undefined {
  if (!error) return undefined;
  const { type, message } = error as KZError;
  const hasWay = CommonErrorDealSvc.getInstance().namesWay(error as KZError);
  return hasWay || type === NetErrorType.cancelRequest ? undefined : message;
}

/**
 * Tells why something failed, and where to go on if the server names a page. Cancelled requests and what
 * was said a moment ago aren't shown. The title names what failed where something else was just done.
 */
export function showError(error: unknown, title?: string): void {
  const isDealt = CommonErrorDealSvc.getInstance().dealError(error as KZError);
  if (isDealt) return;
  const { message } = error as Error;
  if (title) AppAlert.alert(title, message);
  else AppAlert.alert(message);
}
