/*
 * Turns a scan's settings into the formats to look for; `enableBothCode` outweighs `codeType`, and
 * anything but 'all' or 'qrcode' means bar codes.
 */
import type { BarcodeType } from 'expo-camera';
import type { ScanTask } from '../../components/scan/ScanAdaptor';

const BARCODES: BarcodeType[] = ['code39', 'code93', 'code128', 'ean8', 'ean13', 'upc_a', 'upc_e'];

/** The kinds of codes that a scan accepts. */
export function codeTypes({
  codeType,
  enableBothCode,
}: Pick<ScanTask, 'codeType' | 'enableBothCode'>): BarcodeType[] {
  if (codeType === 'all' || enableBothCode) return [...BARCODES, 'qr'];
  return codeType === 'qrcode' ? ['qr'] : BARCODES;
}
