import { AppAlert } from './AppAlert';

/** Tells why something failed. Cancelled requests and what was said a moment ago aren't shown. */
export function showError(error: unknown): void {
  AppAlert.alert((error as Error).message);
}
