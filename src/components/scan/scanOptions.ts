import { AppStorage } from '../../core/AppStorage';

/** Ending of the setting that lets a scan for one kind of code read the other kind too. */
export const SCAN_ENABLE_BOTH_CODE_SUB_FIX = 'enableBothCode';
/** Reads only codes inside the frame on the screen. */
export const SCAN_INTEREST_RECT_ENABLE = 'interestRectEnable';

export const BARCODE_READS_BOTH = `barcode-${SCAN_ENABLE_BOTH_CODE_SUB_FIX}`;
export const QRCODE_READS_BOTH = `qrcode-${SCAN_ENABLE_BOTH_CODE_SUB_FIX}`;

/** How the camera reads codes on this device; everything is off until the user wants it. */
export const scanOptions = {
  isOn: (key: string) => AppStorage.load<boolean>({ key }).catch(() => false),
  set: (key: string, isOn: boolean) => AppStorage.save({ key, data: isOn }),
};
