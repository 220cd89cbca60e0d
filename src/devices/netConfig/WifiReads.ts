/*
 * Reads the phone's current Wi-Fi and the networks around it, and writes results or error reasons
 * into the shared set-up session. Both reads ask for permission first, and each runs through its
 * own request holder, whose isNewest is checked again after waiting so that an outdated answer
 * changes nothing. On a return to the page, the environment is checked first, and only a ready one
 * leads to new reads through the session.
 */
import { runInAction } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { describeWifiError, type WifiErrorReason } from '../wifi/describeWifiError';
import { phoneAnswer } from '../wifi/phoneAnswer';
import { collect24GSSIDs, normalizeSsid, type WifiNetwork } from '../wifi/wifiNames';
import type { CloudDeviceNetConfigSession } from './CloudDeviceNetConfigSession';
import type { NetConfigDeps } from './netConfigDeps';

/**
 * Applies to each wait separately: the environment check and the reads after it may take 15
 * seconds each, so about 30 in all.
 */
const RETURN_LIMIT_MS = 15_000;

export type CurrentWifiError =
  'unsupported' | 'permission' | 'device-hotspot' | 'unavailable' | 'failed';

/** What the phone says of its Wi-Fi, for the fields of a set-up. */
export class WifiReads {
  readonly current = new NewestRequest();
  readonly list = new NewestRequest();
  /** Networks that were ever seen on 2.4 GHz. */
  dualBand24G: string[] = [];
  /**
   * Set only while readEnvironment is under way. Comparing it with a run's own controller tells
   * that run whether it has been replaced.
   */
  private environment?: AbortController;

  constructor(
    private readonly session: CloudDeviceNetConfigSession,
    private readonly wifi: NetConfigDeps['wifi'],
  ) {}

  /** The network that the phone is on. Unless the user asks for it, it only fills an empty field. */
  async readCurrent(isAsked: boolean) {
    const { session } = this;
    if (!this.wifi.isSupported()) {
      session.currentWifiError = isAsked ? 'unsupported' : undefined;
      return undefined;
    }
    session.currentWifiError = undefined;
    return this.current.run(async (isNewest) => {
      const found = await this.findCurrent(isNewest).catch((): CurrentWifiError => 'failed');
      if (!found || !isNewest()) return undefined;
      if (typeof found === 'string') {
        runInAction(() => {
          // A read nobody asked for fails silently.
          if (isAsked) session.currentWifiError = found;
        });
        return undefined;
      }
      session.log(`当前 WiFi:${found.SSID} 频段:${found.frequency ?? '-'}`);
      runInAction(() => {
        // Tested after the wait, so a name typed in the meantime is kept. A name of blanks counts
        // as empty. The caller gets the network even when the field stays as it is.
        if (!isAsked && session.wifiName.trim()) return;
        // A scanner's code that is being made just now is for the former network.
        if (session.phase === 'generatingQr') session.wifiInputVersion += 1;
        session.wifiName = found.SSID;
        session.wifiFrequency = found.frequency;
      });
      return found;
    });
  }

  /**
   * Failures come back as strings and a network as an object, which is how readCurrent tells them
   * apart; undefined means a newer read has taken over.
   */
  private async findCurrent(
    isNewest: () => boolean,
  ): Promise<WifiNetwork | CurrentWifiError | undefined> {
    if (!(await this.isAllowed(isNewest))) return 'permission';
    if (!isNewest()) return undefined;
    const network = await this.wifi.getCurrentWifi();
    if (!network || !normalizeSsid(network.SSID)) return 'unavailable';
    return this.session.isDeviceHotspot(network.SSID) ? 'device-hotspot' : network;
  }

  private async isAllowed(isNewest: () => boolean) {
    const permission = await this.wifi.ensurePermissions();
    runInAction(() => {
      // An outdated read leaves the session alone but still gets its result, so callers have to
      // check isNewest themselves.
      if (isNewest()) this.session.wifiPermission = permission;
    });
    return permission === 'granted';
  }

  /** The networks around, without the device's own. */
  async readList() {
    const { session } = this;
    session.wifiListError = undefined;
    session.wifiList = [];
    await this.list.run(async (isNewest) => {
      const found = await this.findList(isNewest).catch((error) => {
        const { code, reason } = describeWifiError(error);
        if (isNewest()) session.log(`WiFi 列表获取失败: ${code ?? reason}`);
        return reason;
      });
      if (!isNewest()) return;
      runInAction(() => {
        if (typeof found === 'string') session.wifiListError = found;
        else this.takeList(found);
      });
    });
  }

  private async findList(isNewest: () => boolean): Promise<WifiNetwork[] | WifiErrorReason> {
    if (!this.wifi.isSupported()) return 'unsupported';
    if (!(await this.isAllowed(isNewest))) return 'location-permission';
    // The empty list is just a filler for an outdated read; readList checks isNewest again before
    // it takes anything over.
    return isNewest() ? this.wifi.loadWifiList() : [];
  }

  private takeList(found: WifiNetwork[]) {
    const networks = found.filter(({ SSID }) => !this.session.isDeviceHotspot(SSID));
    // Names add up over several scans: ['A'] followed by a scan with A and B gives ['A', 'B'], and
    // A stays even if a later scan misses it. The device's own hotspot is filtered out beforehand.
    this.dualBand24G = [...new Set([...this.dualBand24G, ...collect24GSSIDs(networks)])];
    this.session.wifiList = networks;
  }

  /** The user was perhaps in the phone's settings: what failed for want of them is read again. */
  async readEnvironment(purpose: 'read' | 'connect') {
    this.cancelEnvironment();
    const { session } = this;
    const controller = new AbortController();
    const { signal } = controller;
    this.environment = controller;
    const inTime = <Answer>(answer: Promise<Answer>) =>
      phoneAnswer(() => answer, { limitMs: RETURN_LIMIT_MS, signal });
    try {
      const environment = await inTime(this.wifi.checkEnvironment(purpose, signal));
      runInAction(() => {
        session.refreshedWifiEnvironment = environment;
      });
      if (!environment.ready || session.phase !== 'inputWifi') return;
      // The list is loaded again only if its last read left an error, while the current network is
      // refreshed either way.
      const wantsList = Boolean(session.wifiListError);
      await inTime(
        Promise.all([session.refreshCurrentWifi(), wantsList && session.loadWifiList()]),
      );
    } catch {
      // The phone doesn't answer, or nobody waits any more.
      if (this.environment === controller) this.cancelEnvironment();
    } finally {
      // A later run may have put its own controller here, and that one must stay.
      if (this.environment === controller) this.environment = undefined;
    }
  }

  cancelEnvironment() {
    // Without a running environment check, reads started elsewhere are left to finish.
    if (!this.environment) return;
    this.environment.abort();
    this.environment = undefined;
    this.drop();
  }

  drop() {
    this.current.drop();
    this.list.drop();
  }
}
