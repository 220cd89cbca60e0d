import { AppState } from 'react-native';
import { Toast } from '../../components/popup/Toast';
import { TenantParamKeys } from '../../core/parameters/TenantParamKeys';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { netStatus } from '../../platform/netStatus';
import { waitAmongTabs } from '../../platform/tabTurn';
import { timers } from '../../platform/timers';
import { PrintLog } from '../../print/PrintLog';
import { CloudDeviceStore, type MqttInfo } from './CloudDeviceStore';
import { MqttService } from './MqttService';
import type { Occupation } from './scannerRules';

const TAG = 'CloudScanGunManager';
const TOPIC = 'DOZIDO';
const POLL_MS = 3000;
const CONNECTING_MS = 15_000;
const STABLE_MS = 60_000;
const FIRST_DELAY_MS = 1000;
const LONGEST_DELAY_MS = 30_000;

/** Keeps the connection to the scanner that the user works with, while somebody waits for codes. */
export class CloudDeviceManager {
  readonly store = new CloudDeviceStore();
  reConnectCount = 0;
  reconnectBackoffMs = FIRST_DELAY_MS;
  /** Gets what the scanner has read. */
  onCode: (code: string) => void = () => undefined;

  private mqttInfo?: MqttInfo;
  private connectedAt?: number;
  private isListening = false;
  /** Codes came from it until something happened to the connection. */
  private hadScanner = false;
  /** Whatever still waits for an answer when it rises has no say any more. */
  private run = 0;
  /** The same for looks at the list, which end when others begin; a connect goes on meanwhile. */
  private look = 0;
  private stopWatchdog?: () => void;
  private stopReconnect?: () => void;
  private stopPoll?: () => void;
  private stopFollowingNetwork?: () => void;
  /** Each tab of a browser is connected, and hears the same codes. */
  private turn?: ReturnType<typeof waitAmongTabs>;

  constructor(private readonly mqtt = new MqttService()) {
    mqtt.setupCb({
      onMqttConnected: () => {
        this.setConnecting(false);
        this.hadScanner = true;
        this.connectedAt = Date.now();
        this.reConnectCount = 0;
        this.clearPendingReconnect();
      },
      onMqttOffLine: () => this.wentOffline(),
      onError: (error) => {
        PrintLog.error(TAG, error);
        // The server may know this way in no longer: the next attempt asks for another one.
        this.mqttInfo = undefined;
        this.wentOffline();
      },
      onReceivedMessage: ({ message, paras }) => {
        const delay = Date.now() - (paras?.serverTimestamp ?? Date.now());
        PrintLog.log(TAG, `delay ${delay / 1000} s`);
        if (message && this.turn?.isOurs()) this.onCode(message);
      },
    });
    AppState.addEventListener('change', (state) => state === 'active' && this.comeBack());
  }

  /** The application is in front again, or the network there: nobody waits out the last delay. */
  private comeBack() {
    if (!this.isListening || !this.isEnabled) return;
    this.resetReconnectBackoff();
    this.clearPendingReconnect();
    this.reconnectMqtt();
    this.polling();
  }

  private get isEnabled() {
    const { tenantParams, thirdPartyServerUrl } = stores.commonStore;
    const isOff = tenantParams[TenantParamKeys.enable_cloud_scan_gun] === '0';
    return !isOff && Boolean(thirdPartyServerUrl.printerUrl);
  }

  /** Somebody waits for codes from now on, or nobody any more. */
  listen(isListening: boolean) {
    this.isListening = isListening;
    this.stopFollowingNetwork?.();
    this.stopFollowingNetwork = isListening ? netStatus.onReturn(() => this.comeBack()) : undefined;
    if (!isListening) {
      this.turn?.end();
      this.turn = undefined;
      this.stopPolling();
      this.end();
    } else {
      this.turn ??= waitAmongTabs();
      if (this.isEnabled) this.polling(true);
    }
  }

  // --- Connecting

  private get connecting() {
    return Boolean(this.stopWatchdog);
  }

  private setConnecting(isConnecting: boolean) {
    this.stopWatchdog?.();
    this.stopWatchdog = isConnecting
      ? timers.start(CONNECTING_MS, () => {
          PrintLog.log(TAG, 'connect hung');
          this.setConnecting(false);
          this.polling(true);
        })
      : undefined;
  }

  /** Connects to the user's scanner; without `isAnew` only if nothing is connected yet. */
  async sysConnect(isAnew = true) {
    if (this.connecting || !this.isListening || (!isAnew && this.mqtt.isConnected())) return;
    const { run } = this;
    const device = this.store.connectableDevice;
    if (!device) return;
    this.setConnecting(true);
    try {
      const { data } = await this.store.getDeviceMqttInfo(device.code);
      if (run !== this.run) return;
      if (!data) return this.setConnecting(false);
      this.mqttInfo = data;
      await this.mqtt.start(data, TOPIC);
    } catch (error) {
      PrintLog.error(TAG, error as Error);
      if (run !== this.run) return;
      this.setConnecting(false);
      // The network may be gone for a moment, or the scanner have another holder: the list tells.
      this.polling();
    }
  }

  private wentOffline() {
    this.setConnecting(false);
    const online = this.connectedAt ? Date.now() - this.connectedAt : 0;
    PrintLog.log(TAG, online ? `本次在线${Math.round(online / 1000)}` : '本次未曾连上');
    this.connectedAt = undefined;
    if (online >= STABLE_MS) this.resetReconnectBackoff();
    if (this.isListening) this.reconnectMqtt();
  }

  /** Tries again after a wait that doubles each time. */
  reconnectMqtt() {
    if (this.connecting || this.mqtt.isConnected() || this.stopReconnect) return;
    this.stopReconnect = timers.start(this.reconnectBackoffMs, () => {
      this.stopReconnect = undefined;
      this.reconnectBackoffMs = Math.min(2 * this.reconnectBackoffMs, LONGEST_DELAY_MS);
      this.tryAgain().catch((error) => PrintLog.error(TAG, error));
    });
  }

  private async tryAgain() {
    if (!this.isEnabled || !this.isListening || this.connecting || this.mqtt.isConnected()) return;
    const { ownOccupiedDevices, occupiedOnlineDevices } = this.store;
    if (ownOccupiedDevices.length && !occupiedOnlineDevices.length) {
      if (!this.isPolling) this.polling();
      return;
    }
    this.reConnectCount += 1;
    if (!this.mqttInfo) return this.sysConnect();
    this.setConnecting(true);
    await this.mqtt.start(this.mqttInfo, TOPIC);
  }

  resetReconnectBackoff() {
    this.reconnectBackoffMs = FIRST_DELAY_MS;
  }

  clearPendingReconnect() {
    this.stopReconnect?.();
    this.stopReconnect = undefined;
  }

  // --- Looking whether the scanner is on

  get isPolling() {
    return Boolean(this.stopPoll);
  }

  polling(immediate = false) {
    this.stopLooking();
    if (!this.isListening) return;
    const { run, look } = this;
    const isCurrent = () => run === this.run && look === this.look;
    const check = async () => {
      // A list that can't be had says nothing: the next look follows.
      await this.store.getDeviceList().then(
        () => isCurrent() && this.actOnList(),
        (error) => PrintLog.error(TAG, error),
      );
      if (isCurrent() && this.isPolling) next();
    };
    const next = () => {
      this.stopPoll = timers.start(POLL_MS, check);
    };
    next();
    if (immediate && !this.connecting && !this.mqtt.isConnected()) {
      this.stopPoll?.();
      check();
    }
  }

  private actOnList() {
    const { ownOccupiedDevices, occupiedOnlineDevices } = this.store;
    if (occupiedOnlineDevices.length) {
      this.stopLooking();
      this.sysConnect(false);
    } else if (!ownOccupiedDevices.length) {
      const isElsewhere = this.store.dataSource.some((device) => this.store.isElsewhere(device));
      if (this.hadScanner && isElsewhere) Toast.show(t('scannerIsElsewhere'));
      this.stopPolling();
      this.end();
    } else if (this.mqtt.isConnected()) this.mqtt.end();
  }

  private stopLooking() {
    this.look += 1;
    this.stopPoll?.();
    this.stopPoll = undefined;
  }

  stopPolling() {
    this.run += 1;
    this.stopLooking();
  }

  /** Closes the connection, and forgets a scanner that may be somebody else's by the next time. */
  end() {
    this.run += 1;
    this.hadScanner = false;
    this.setConnecting(false);
    this.clearPendingReconnect();
    this.mqttInfo = undefined;
    this.mqtt.end();
  }

  /** The next user, or the next shop, sees nothing of these scanners. */
  endSession() {
    this.stopPolling();
    this.end();
    this.resetReconnectBackoff();
    this.store.dealResponse({}, true);
  }

  updateUserOccupiedDevice(occupation: Occupation | undefined, deviceId: number) {
    return this.store.updateDevice(deviceId, occupation);
  }
}
