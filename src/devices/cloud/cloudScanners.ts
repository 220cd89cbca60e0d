import { CloudDeviceManager } from './CloudDeviceManager';

/** The one connection to the scanner of the person at this device. */
export const cloudScanners = new CloudDeviceManager();
