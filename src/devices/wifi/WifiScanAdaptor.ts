import { DefaultScanAdaptor } from '../../components/scan/ScanAdaptor';

/** Reads the QR code of a network, which holds its password. */
export class WifiScanAdaptor extends DefaultScanAdaptor {
  override cameraOnly = true;
  override sensitiveContent = true;
  override preserveRawValue = true;

  constructor() {
    super('qrcode');
  }

  override async initSetup() {
    await super.initSetup();
    this.enableBothCode = false;
  }
}
