import { ScanGunManager } from './ScanGunManager';

/** The Bluetooth scan guns of this device. */
export const scanGuns = new ScanGunManager();
