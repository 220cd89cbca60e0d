import type { WifiErrorInfo } from '../wifi/describeWifiError';

/** The device that is to go onto the shop's Wi-Fi. */
export interface CloudDeviceNetConfigInput {
  source: 'printer' | 'scanner';
  deviceId: string;
  serialNo: string;
  model: string;
  /** Whoever opened the set-up binds the device himself. */
  skipAutoBind?: boolean;
}

/** Missing where the service doesn't ask for them. */
export interface ModelCredentials {
  secretId?: string;
  secretKey?: string;
}

/** What is known of a model that can be set up from here. */
export interface NetConfigModelEntry extends ModelCredentials {
  model: string;
  kind: 'printer' | 'scanner';
  /** The network that a printer opens while it waits for its settings. */
  hotspot: string;
  /** Of the hotspot; empty when only the printer's own paper tells it. */
  password: string;
  /** It can't join networks of 5 GHz. */
  only24G: boolean;
}

export type NetConfigPhase =
  | 'resolvingModel'
  | 'unsupported'
  | 'registering'
  | 'registerFailed'
  | 'checkingOnline'
  | 'onlineStatusUnknown'
  | 'initializingHotspot'
  | 'inputWifi'
  | 'awaitingHotspot'
  | 'probing'
  | 'probeFailed'
  | 'connectingHotspot'
  | 'sending'
  | 'releasingHotspot'
  | 'generatingQr'
  | 'verifying'
  | 'verifyTimeout'
  | 'online'
  | 'failed';

export type NetConfigMode = 'auto' | 'manual';

export interface NetConfigFailure {
  stage: 'register' | 'probe' | 'qr' | 'hotspot' | 'send';
  reason:
    | 'register-error'
    | 'probe-unreachable'
    | 'qr-error'
    | 'hotspot-connect-failed'
    | 'printer-rejected'
    | 'invalid-response';
  detail?: string;
  wifiError?: WifiErrorInfo;
}

export type OnlineStatus = 'ONLINE' | 'OFFLINE';

export interface RegisterInfo {
  deviceId: string;
}

export interface GatewayProbeResult {
  reachable: boolean;
  attempts: number;
  durationMs: number;
  lastError?: string;
}

export type SetupSendResult = { attempts: number } & (
  | { kind: 'accepted' }
  | { kind: 'rejected'; code: number | string; result?: string }
  | { kind: 'invalid-response'; status: number }
  | { kind: 'timeout' }
  /** The phone wasn't on the printer's network any more: nothing was sent. */
  | { kind: 'unreachable'; message: string }
  | { kind: 'network-error'; message: string }
);

/** What a printer is told over its own network. */
export interface SetupPayload {
  ssid: string;
  password: string;
  /** A printer refuses what is meant for the one beside it. */
  serialNo: string;
  deviceId: string;
}
