import { stores } from '../../core/stores';
import { CloudDeviceManager } from './CloudDeviceManager';

declare module '../../core/stores' {
  interface Stores {
    cloudScanners?: CloudDeviceManager;
  }
}

/** The one connection to the scanner of the person at this device. */
export const cloudScanners = new CloudDeviceManager();

// Loaded with the first page that waits for codes, it ends with the session like the others.
stores.cloudScanners = cloudScanners;
