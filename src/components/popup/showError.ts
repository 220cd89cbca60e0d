import { CommonErrorDealSvc } from '../../net/CommonErrorDealSvc';
import type { KZError } from '../../net/KZError';
import { AppAlert } from './AppAlert';

/** Tells why something failed, and where to go on if the server names a page. Cancelled requests and what was said a moment ago aren't shown. */
export function showError(error: unknown): void {
  const isDealt = CommonErrorDealSvc.getInstance().dealError(error as KZError);
  if (!isDealt) AppAlert.alert((error as Error).message);
}
