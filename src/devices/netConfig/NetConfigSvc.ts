import { askPrinterService } from '../cloud/CloudDeviceStore';
import type { ModelCredentials, OnlineStatus, RegisterInfo } from './netConfigTypes';

interface RegisterRequest extends ModelCredentials {
  deviceId: string;
  serialNo: string;
}

interface ScannerQrRequest extends ModelCredentials {
  deviceId: string;
  serialNumber: string;
  deviceModel: string;
  wifiName: string;
  wifiPassword: string;
}

/** What the service for cloud devices does while one of them is set up. */
export const NetConfigSvc = {
  /** Nothing where the service has no such device. */
  async registerDevice(request: RegisterRequest) {
    const { data } = await askPrinterService<Partial<RegisterInfo>>(
      'vx-printer-registerDevice',
      request,
    );
    return data?.deviceId ? { deviceId: data.deviceId } : undefined;
  },

  /** What the scanner has to read to get onto the network. */
  async getScannerQrCode(request: ScannerQrRequest) {
    const { data } = await askPrinterService<{ val?: string }>(
      'vx-printer-getScannerQrCode',
      request,
    );
    return data?.val;
  },

  async getOnlineStatus(request: ModelCredentials & { deviceId: string }) {
    const { data } = await askPrinterService<{ val?: OnlineStatus }>(
      'vx-printer-getOnlineStatus',
      request,
    );
    return data?.val;
  },
};
