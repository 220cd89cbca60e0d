export const isCloudScannerPrivacyEnabled = (value: unknown) => value === '1';

export const canUseCloudScannerMobileActions = (isPrivate: boolean) => !isPrivate;

export const maskCloudScannerShopName = (name: string, isPrivate: boolean) =>
  isPrivate ? '****' : name;

/** Who works with a scanner, without telling his whole number. */
export function maskCloudScannerMobile(mobile: string, isPrivate: boolean) {
  if (!isPrivate || !mobile) return mobile;
  if (!/^\d{11}$/.test(mobile)) return '*'.repeat(mobile.length);
  return `${mobile.slice(0, 3)}*****${mobile.slice(-3)}`;
}
