import { AppConfig } from '../../core/AppConfig';

/** A printer's own network has the password of its family, which its name begins with. */
export function resolvePrinterHotspotPassword(ssid: string, fallback: string): string {
  const family = ssid.trim().slice(0, 2).toLowerCase();
  return AppConfig.printerHotspotPasswords[family] ?? fallback;
}
