import { CommonErrorDealSvc } from '../../net/CommonErrorDealSvc';
import type { KZError } from '../../net/KZError';
import { AppAlert } from './AppAlert';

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
