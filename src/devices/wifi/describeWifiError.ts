export type WifiErrorReason =
  | 'user-denied'
  | 'auth-failed'
  | 'not-found-or-timeout'
  | 'hotspot-not-found'
  | 'scan-unavailable'
  | 'location-permission'
  | 'nearby-permission'
  | 'location-services-off'
  | 'wifi-disabled'
  | 'unsupported'
  | 'scan-throttled'
  | 'unknown';

export interface WifiErrorInfo {
  reason: WifiErrorReason;
  code?: string;
  /** The user gets on by joining the network himself. */
  recommendManual: boolean;
}

const CODES: Record<WifiErrorReason, string[]> = {
  'user-denied': ['userDenied'],
  'auth-failed': ['invalidPassphrase', 'authenticationErrorOccurred'],
  'not-found-or-timeout': [
    'timeoutOccurred',
    'didNotFindNetwork',
    'android10ImmediatelyDroppedConnection',
  ],
  'hotspot-not-found': ['hotspotNotFound'],
  'scan-unavailable': [
    'hotspotScanTimeout',
    'hotspotScanFailed',
    'wifiScanTimeout',
    'wifiScanFailed',
  ],
  'location-permission': [
    'locationPermissionDenied',
    'locationPermissionRestricted',
    'locationPermissionMissing',
  ],
  'nearby-permission': ['nearbyWifiPermissionMissing'],
  'location-services-off': ['locationServicesOff'],
  'wifi-disabled': ['couldNotEnableWifi'],
  unsupported: ['unavailableForOSVersion', 'invalidSSID', 'invalidSSIDPrefix'],
  'scan-throttled': ['couldNotScan'],
  unknown: ['couldNotDetectSSID', 'unableToConnect', 'invalid'],
};

const MANUAL: WifiErrorReason[] = [
  'user-denied',
  'auth-failed',
  'not-found-or-timeout',
  'unsupported',
  'unknown',
];

const reasons = new Map(
  Object.entries(CODES).flatMap(([reason, codes]) =>
    codes.map((code): [string, WifiErrorReason] => [code, reason as WifiErrorReason]),
  ),
);

/** Why the phone could not join or list networks, in terms that help the user on. */
export function describeWifiError(error: unknown): WifiErrorInfo {
  const { code: given, message } = (error ?? {}) as { code?: unknown; message?: unknown };
  const code = typeof given === 'string' ? given : undefined;
  const lacksRight = typeof message === 'string' && /authori|entitlement/i.test(message);
  const reason = lacksRight ? 'unsupported' : (reasons.get(code ?? '') ?? 'unknown');
  return { reason, code, recommendManual: MANUAL.includes(reason) };
}
