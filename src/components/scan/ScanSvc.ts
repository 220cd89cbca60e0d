import { navigationRef } from '../../navigation/navigationRef';
import type { ScanAdaptor } from './ScanAdaptor';

/** Reads codes with the camera. */
export class ScanSvc {
  private static instance?: ScanSvc;

  static shared(): ScanSvc {
    ScanSvc.instance ??= new ScanSvc();
    return ScanSvc.instance;
  }

  async scan(adaptor: ScanAdaptor): Promise<void> {
    await adaptor.initSetup();
    navigationRef.navigate('CommonScanScreen', { adaptor });
  }
}
