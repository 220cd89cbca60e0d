import { StackActions } from '@react-navigation/native';
import { DefaultScanAdaptor } from '../../../components/scan/ScanAdaptor';
import { ScanSvc } from '../../../components/scan/ScanSvc';
import { TextUtl } from '../../../core/TextUtl';
import { hasRoute } from '../../../navigation/routeRegistry';
import type { Navigation } from './FunctionItem';

const STORAGE = 'ScanStorageScreen';

/** Scans the QR code of a supplier's bill and puts its goods into stock. */
export function scanToStorage(navigation: Navigation) {
  // Whoever has scanned a code wants more than to hear that it can't be read here.
  if (!hasRoute(STORAGE)) return navigation.navigate(STORAGE);
  const adaptor = new DefaultScanAdaptor('qrcode');
  adaptor.setResultCb((code) => {
    const param = TextUtl.getBillParamsByUrl(code) ?? { url: code };
    // In place of the scanner, so that going back doesn't lead to it.
    navigation.dispatch(StackActions.replace(STORAGE, { param }));
    return false;
  });
  return ScanSvc.shared().scan(adaptor);
}
