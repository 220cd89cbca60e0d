import { StackActions } from '@react-navigation/native';
import { DefaultScanAdaptor } from '../../../components/scan/ScanAdaptor';
import { ScanSvc } from '../../../components/scan/ScanSvc';
import { TextUtl } from '../../../core/texts/TextUtl';
import type { Navigation } from './FunctionItem';

/** Scans the QR code of a supplier's bill and puts its goods into stock. */
export function scanToStorage(navigation: Navigation) {
  const adaptor = new DefaultScanAdaptor('qrcode');
  adaptor.setResultCb((code) => {
    const param = TextUtl.getBillParamsByUrl(code) ?? { url: code };
    // In place of the scanner, so that going back doesn't lead to it.
    navigation.dispatch(StackActions.replace('ScanStorageScreen', { param }));
    return false;
  });
  return ScanSvc.shared().scan(adaptor);
}
