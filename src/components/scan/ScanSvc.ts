import { navigationRef } from '../../navigation/navigationRef';
import type { ScanTask } from './ScanAdaptor';

/** Reads codes with the camera. */
export class ScanSvc {
  private static instance?: ScanSvc;

  static shared(): ScanSvc {
    ScanSvc.instance ??= new ScanSvc();
    return ScanSvc.instance;
  }

  async scan(adaptor: ScanTask): Promise<void> {
    await adaptor.initSetup();
    navigationRef.navigate('CommonScanScreen', { adaptor });
  }
}
