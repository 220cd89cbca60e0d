/**
 * Tells scanners from printers by a type that may come as text: 2 and '2' both match, a missing
 * one becomes NaN and doesn't.
 */
export const DeviceType = { PRINT: 1, SCAN: 2 } as const;

export function isCloudScannerDevice({ deviceType }: { deviceType?: number | string }) {
  return Number(deviceType) === DeviceType.SCAN;
}
