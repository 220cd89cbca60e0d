/** Who works with a cloud scanner, as its record says. */
export interface Occupation {
  userId?: string;
  mobile?: string;
  shopId?: string;
  shopName?: string;
  /** The device on which it was taken, where that is known: only this one hears it. */
  deviceId?: string;
}

/** The shop and the person at this device; whether shops keep their scanners apart. */
export interface ScannerScope {
  shopId: string;
  userId: string;
  isolationEnabled: boolean;
  deviceId?: string;
}

type Params = Occupation | undefined;

export const isValidShopId = (value: unknown): value is string =>
  typeof value === 'string' && value !== '' && value !== '0';

export const isCloudDeviceOccupied = (params: Params) => Boolean(params?.userId);

export const isCloudDeviceOccupiedByUser = (params: Params, userId: string) =>
  isCloudDeviceOccupied(params) && params?.userId === userId;

/** The same person works with it on another of his devices. */
export const isCloudDeviceElsewhere = (
  params: Params,
  { userId, deviceId }: Pick<ScannerScope, 'userId' | 'deviceId'>,
) =>
  isCloudDeviceOccupiedByUser(params, userId) &&
  Boolean(params?.deviceId && deviceId && params.deviceId !== deviceId);

export const isCloudDeviceOwnedByShop = (params: Params, shopId: unknown) =>
  isValidShopId(params?.shopId) && isValidShopId(shopId) && params.shopId === shopId;

const isApart = ({ isolationEnabled, shopId }: ScannerScope) =>
  isolationEnabled && isValidShopId(shopId);

/** The scanner serves this shop, or where shops share them, this person. */
export function isCloudDeviceInScope(params: Params, scope: ScannerScope) {
  if (!isCloudDeviceOccupied(params)) return false;
  if (isApart(scope)) return isCloudDeviceOwnedByShop(params, scope.shopId);
  return params?.userId === scope.userId;
}

export const isCloudDeviceVisible = (params: Params, scope: ScannerScope) =>
  !isApart(scope) || !isValidShopId(params?.shopId) || params.shopId === scope.shopId;

/** Somebody took it before shops were kept apart: it is free for the first shop that wants it. */
export const isCloudDeviceUnclaimed = (params: Params, scope: ScannerScope) =>
  isCloudDeviceOccupied(params) && isApart(scope) && !isValidShopId(params?.shopId);

export const pickConnectableDevice = <Row extends { params?: Occupation }>(
  rows: readonly Row[],
  userId: string,
) => rows.filter(({ params }) => isCloudDeviceOccupiedByUser(params, userId)).at(-1);
