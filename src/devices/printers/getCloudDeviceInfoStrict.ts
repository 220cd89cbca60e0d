import { askPrinterService, type CloudDeviceInfo } from '../cloud/CloudDeviceStore';

/** What the printer service knows of a code, if it knows it. A question that fails rejects. */
export async function getCloudDeviceInfoStrict(code: string): Promise<CloudDeviceInfo | undefined> {
  const { data } = await askPrinterService<CloudDeviceInfo | null>('vx-printer-getDeviceStatus', {
    code,
  });
  return data ?? undefined;
}
