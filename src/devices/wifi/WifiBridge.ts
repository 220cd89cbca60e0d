import type { PermissionAnswer } from '../../platform/PermissionAnswer';
import { timers } from '../../platform/timers';
import { type WifiPermission, type WifiRadio, wifiPhone } from '../../platform/wifiPhone';
import { inTurn } from './inTurn';
import type { WifiCredentials } from './parseWifiQrCode';
import { cancellation, phoneAnswer } from './phoneAnswer';
import { isUnknownSsid, normalizeSsid, type WifiNetwork } from './wifiNames';

/** "blocked": the system won't ask the user again, or knows no such permission. */
export type WifiPermissionStatus = 'granted' | 'denied' | 'blocked';

export interface WifiEnvironment {
  permission: WifiPermissionStatus;
  ready: boolean;
  reason?:
    | 'unsupported'
    | 'location-permission'
    | 'nearby-permission'
    | 'wifi-disabled'
    | 'location-services-off'
    | 'unknown';
}

interface HotspotRequest extends WifiCredentials {
  signal: AbortSignal;
}

const CHECK_LIMIT_MS = 3000;
const SCAN_LIMIT_MS = 10_000;
/** The system asks the user first. */
const JOIN_SECONDS = 30;
const JOIN_LIMIT_MS = 60_000;
const SEARCHES = 2;
const SEARCH_PAUSE_MS = 3000;

const ANDROID_10 = 29;
const ANDROID_12 = 31;
const ANDROID_13 = 33;

const TOO_OFTEN = 'couldNotScan';
/** The library's own words where a fresh scan was refused. */
const SCANS_LIMITED = /only allowed to scan 4 times/i;
/** Reasons that the user can do something about. */
const TELLING = [
  'locationPermissionMissing',
  'locationPermissionDenied',
  'locationPermissionRestricted',
  'locationServicesOff',
  'couldNotEnableWifi',
];

const failure = (code: string) => Object.assign(new Error(code), { code });

const quietly = (call: Promise<unknown>) => call.catch(() => undefined);

const isGranted = (answer: PermissionAnswer) => answer === 'granted' || answer === 'limited';

function statusOf(answer: PermissionAnswer): WifiPermissionStatus {
  if (isGranted(answer)) return 'granted';
  return answer === 'denied' ? 'denied' : 'blocked';
}

const isWifiList = (found: unknown): found is WifiNetwork[] =>
  Array.isArray(found) && found.every((entry) => typeof entry?.SSID === 'string');

const isThrottled = (found: unknown) =>
  typeof found === 'string' && (found === TOO_OFTEN || SCANS_LIMITED.test(found));

async function networksAround(
  radio: WifiRadio,
  step: <Answer>(call: Promise<Answer>) => Promise<Answer>,
) {
  const isOn: unknown = await step(radio.isEnabled());
  if (isOn !== true) throw failure(isOn === false ? 'couldNotEnableWifi' : 'wifiScanFailed');
  const fresh: unknown = await step(
    radio.reScanAndLoadWifiList().catch((error) => {
      if (error?.code !== TOO_OFTEN) throw error;
      return TOO_OFTEN;
    }),
  );
  const isOld = isThrottled(fresh);
  const found: unknown = isOld
    ? await step(
        radio.loadWifiList().catch((error) => {
          throw TELLING.includes(error?.code) ? error : failure(TOO_OFTEN);
        }),
      )
    : fresh;
  if (!isWifiList(found)) throw failure(isOld ? TOO_OFTEN : 'wifiScanFailed');
  const networks = found
    .map(({ SSID, frequency }) => ({ SSID: normalizeSsid(SSID), frequency }))
    .filter(({ SSID }) => !isUnknownSsid(SSID));
  if (isOld && !networks.length) throw failure(TOO_OFTEN);
  return { networks, isOld };
}

/** The application's one access to the phone's Wi-Fi. */
export class WifiBridge {
  /** The system shows one question at a time. */
  readonly queuePermissions = inTurn();
  /** A network is left after the phone has joined it, even if nobody waits for that any more. */
  private readonly queueJoining = inTurn();

  isSupported() {
    return Boolean(wifiPhone.radio);
  }

  /** Whether the phone can read or join networks now. Asks the user for nothing. */
  async checkEnvironment(
    purpose: 'read' | 'connect' = 'read',
    signal?: AbortSignal,
  ): Promise<WifiEnvironment> {
    if (signal?.aborted) throw cancellation();
    const { radio, apiLevel } = wifiPhone;
    let permission: WifiPermissionStatus = 'blocked';
    const lacks = (reason: WifiEnvironment['reason']) => ({ permission, ready: false, reason });
    if (!radio || !apiLevel) return lacks('unsupported');

    const checks = phoneAnswer(
      async (step) => {
        const location = statusOf(await step(wifiPhone.check('fineLocation')));
        if (location !== 'granted') {
          permission = location;
          return lacks('location-permission');
        }
        if (purpose === 'connect' && apiLevel >= ANDROID_13) {
          const nearby = statusOf(await step(wifiPhone.check('nearbyWifiDevices')));
          if (nearby !== 'granted') {
            permission = nearby;
            return lacks('nearby-permission');
          }
        }
        permission = 'granted';
        const isOn: unknown = await step(radio.isEnabled());
        if (isOn !== true) return lacks(isOn === false ? 'wifi-disabled' : 'unknown');
        const isLocating: unknown = await step(wifiPhone.isLocationServiceOn());
        if (isLocating === true) return { permission, ready: true };
        return lacks(isLocating === false ? 'location-services-off' : 'unknown');
      },
      { limitMs: CHECK_LIMIT_MS, signal },
    );
    return checks.catch((error) => {
      if (signal?.aborted) throw error;
      return lacks('unknown');
    });
  }

  /** Gets the permission to read the names of networks, as far as the user gives it. */
  ensurePermissions(): Promise<WifiPermissionStatus> {
    return this.queuePermissions(async () => {
      const status = statusOf(await this.obtain('fineLocation'));
      // Reading works without it; joining asks again.
      if (status === 'granted' && (wifiPhone.apiLevel ?? 0) >= ANDROID_13) {
        await this.obtain('nearbyWifiDevices');
      }
      return status;
    }).catch(() => 'blocked');
  }

  private async obtain(permission: WifiPermission) {
    const known = await wifiPhone.check(permission);
    return isGranted(known) ? known : wifiPhone.request(permission);
  }

  async getCurrentWifi(): Promise<WifiNetwork | undefined> {
    const { radio, apiLevel } = wifiPhone;
    const SSID = normalizeSsid(await radio?.getCurrentWifiSSID().catch(() => ''));
    if (!radio || isUnknownSsid(SSID)) return undefined;
    const frequency = apiLevel ? await radio.getFrequency().catch(() => 0) : 0;
    return { SSID, frequency: frequency > 0 ? frequency : undefined };
  }

  async loadWifiList(): Promise<WifiNetwork[]> {
    return (await this.search()).networks;
  }

  private async search(signal?: AbortSignal) {
    const { radio, apiLevel } = wifiPhone;
    if (!radio || !apiLevel) return { networks: [], isOld: true };
    const late = failure('wifiScanTimeout');
    return phoneAnswer((step) => networksAround(radio, step), {
      limitMs: SCAN_LIMIT_MS,
      signal,
      late,
    });
  }

  // --- The network that a device opens to be set up

  /** Gets what joining a network needs; where the user refuses, rejects with what is missing. */
  ensureHotspotPermissions(token: { readonly cancelled: boolean }): Promise<void> {
    const answer = async (call: () => Promise<PermissionAnswer>, code: string) => {
      if (token.cancelled) throw cancellation();
      const given = await call().catch(() => {
        throw failure(code);
      });
      if (token.cancelled) throw cancellation();
      return given === 'granted';
    };
    return this.queuePermissions(async () => {
      const { apiLevel = 0 } = wifiPhone;
      const location = 'locationPermissionMissing';
      if (!(await answer(() => wifiPhone.check('fineLocation'), location))) {
        // The user has chosen to tell only roughly where he is: another question changes nothing.
        const isRough =
          apiLevel >= ANDROID_12 &&
          (await answer(() => wifiPhone.check('coarseLocation'), location));
        if (isRough || !(await answer(() => wifiPhone.request('fineLocation'), location))) {
          throw failure(location);
        }
      }
      if (apiLevel < ANDROID_13) return;
      const nearby = 'nearbyWifiPermissionMissing';
      if (await answer(() => wifiPhone.check('nearbyWifiDevices'), nearby)) return;
      if (!(await answer(() => wifiPhone.request('nearbyWifiDevices'), nearby))) {
        throw failure(nearby);
      }
    });
  }

  /** Joins the network that a device has opened. Whoever calls this leaves it again. */
  async connectToHotspot({ ssid, password, signal }: HotspotRequest) {
    const { radio, apiLevel } = wifiPhone;
    if (!radio) throw failure('unavailableForOSVersion');
    if (apiLevel) {
      const token = {
        get cancelled() {
          return signal.aborted;
        },
      };
      await this.ensureHotspotPermissions(token);
      await this.findHotspot(ssid, signal);
    }
    const joined = this.queueJoining(async () => {
      if (signal.aborted) throw cancellation();
      const timeout = JOIN_SECONDS;
      await phoneAnswer(() => radio.connectToProtectedWifiSSID({ ssid, password, timeout }), {
        limitMs: JOIN_LIMIT_MS,
        late: failure('timeoutOccurred'),
      });
    });
    await phoneAnswer(() => joined, { limitMs: 2 * JOIN_LIMIT_MS, signal });
  }

  /** A device takes some seconds to open its network. */
  private async findHotspot(ssid: string, signal: AbortSignal) {
    for (let searches = 1; ; searches += 1) {
      const { networks, isOld } = await this.search(signal).catch((error) => {
        if (error.code !== TOO_OFTEN) throw error;
        return { networks: [], isOld: true };
      });
      // An old list says nothing of a network that has just been opened: joining will tell.
      if (isOld || networks.some(({ SSID }) => SSID === ssid)) return;
      if (searches === SEARCHES) throw failure('hotspotNotFound');
      await phoneAnswer(() => timers.sleep(SEARCH_PAUSE_MS), {
        limitMs: 2 * SEARCH_PAUSE_MS,
        signal,
      });
    }
  }

  /**
   * Asks what is on the phone's Wi-Fi, whoever has joined it. Android goes round a network that doesn't
   * lead to the internet, unless it is told otherwise.
   */
  async overWifi<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
    const { radio, apiLevel } = wifiPhone;
    // Without any, the system would wait for one and keep the application to it later.
    const isOnWifi = apiLevel && (await radio?.connectionStatus().catch(() => false));
    if (!radio || !isOnWifi) return ask();
    const keepToWifi = () => radio.forceWifiUsageWithOptions(true, { noInternet: true });
    await quietly(phoneAnswer(keepToWifi, { limitMs: CHECK_LIMIT_MS }));
    try {
      return await ask();
    } finally {
      await quietly(radio.forceWifiUsageWithOptions(false, { noInternet: false }));
    }
  }

  /** Brings the phone back to where it was, also when it is only just joining. */
  releaseHotspot(ssid: string, _signal?: AbortSignal) {
    return this.queueJoining(() => this.disconnectNativeHotspot(ssid));
  }

  async disconnectNativeHotspot(ssid: string) {
    const { radio, apiLevel } = wifiPhone;
    if (!radio) return;
    if (!apiLevel) {
      await quietly(radio.disconnectFromSSID(ssid));
      return;
    }
    await quietly(radio.forceWifiUsageWithOptions(false, { noInternet: false }));
    const current = normalizeSsid(await radio.getCurrentWifiSSID().catch(() => ''));
    // Newer phones leave only what the application has joined, and can be on two networks at once.
    // Older ones would leave the shop's if they are back on it already.
    const isNew = apiLevel >= ANDROID_10;
    if (isNew || isUnknownSsid(current) || current === ssid) await quietly(radio.disconnect());
    // What is remembered of it would bring older phones back to it, and lead later questions there.
    await quietly(radio.isRemoveWifiNetwork(ssid));
  }
}

export const wifiBridge = new WifiBridge();
