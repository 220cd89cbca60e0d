import { AppAlert } from '../components/popup/AppAlert';
import { OperationSounds } from './OperationSounds';

/**
 * Tells that a scanned piece doesn't count. The scanner itself has beeped, and whoever looks at the goods, or
 * hears nothing, takes them for scanned: the reason stays until it is read, while further codes are taken.
 */
export function refuseCode(reason: string) {
  // Somebody didn't choose which piece it is.
  if (!reason) return;
  OperationSounds.playFailureSound();
  AppAlert.alert(reason);
}
