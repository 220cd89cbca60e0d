import { StackActions } from '@react-navigation/native';
import { DefaultScanAdaptor } from '../../../components/scan/ScanAdaptor';
import { ScanSvc } from '../../../components/scan/ScanSvc';
import { TextUtl } from '../../../core/texts/TextUtl';
import type { Navigation } from './FunctionItem';

/** The bill that a supplier's code names, or the whole text of any other code. */
export const scannedBill = (code: string) => TextUtl.getBillParamsByUrl(code) ?? { url: code };

/** Scans the QR code of a supplier's bill and puts its goods into stock. */
export function scanToStorage(navigation: Navigation) {
  const adaptor = new DefaultScanAdaptor('qrcode');
  adaptor.setResultCb((code) => {
    const param = scannedBill(code);
    // In place of the scanner, so that going back doesn't lead to it.
    navigation.dispatch(StackActions.replace('ScanStorageScreen', { param }));
    return false;
  });
  return ScanSvc.shared().scan(adaptor);
}
