/*
 * Brings the phone's Bluetooth Low Energy adapter up and tells its owner about each state it
 * reports. A start asks for the permissions, starts the library once and requests the current
 * state, which comes back through a listener. Callers that need the adapter wait by polling that
 * state, and are told what is missing if it doesn't become usable in time.
 */
import type { BleState } from 'react-native-ble-manager';
import { userAlert } from '../../components/popup/userAlert';
import { t } from '../../core/texts/i18n';
import { bluetoothPhone } from '../../platform/bluetoothPhone';
import { timers } from '../../platform/timers';
import { PrintLog } from '../PrintLog';
import { bluetoothNeeds } from './bluetoothNeeds';
import type { ConnectionOptions } from './Connection';
import { cancelablePromise } from './cancelablePromise';
import { PeripheralsError } from './PeripheralsError';

const READY_LIMIT_MS = 10_000;
const POLL_MS = 1000;

/** An Android phone's adapter for Bluetooth Low Energy, and what its user must allow. */
export class BleModuleAdapter {
  isInitialized = false;
  /**
   * Undefined until the library's first report, which is treated differently from a radio known to
   * be off.
   */
  private bleState?: `${BleState}`;
  private starting?: Promise<void>;

  constructor(private readonly onStateChange: (isOn: boolean) => void) {}

  get module() {
    if (!bluetoothPhone.bleModule) throw new PeripheralsError(t('bluetoothStartFailed'));
    return bluetoothPhone.bleModule;
  }

  get isBleEnabled() {
    return this.isInitialized && this.bleState === 'on';
  }

  /** Ends quietly when the user refuses or the library fails: the next call tries again. */
  start() {
    // Calls that come while a start is under way share it, so the user isn't asked the same thing
    // twice at once.
    this.starting ??= this.bringUp()
      .catch((error) => PrintLog.error('BleManagerConnection:', error))
      .finally(() => {
        this.starting = undefined;
      });
    return this.starting;
  }

  private async bringUp() {
    if (!(await this.isAllowed())) return;
    if (!this.isInitialized) {
      // Registered before the start, so that a state reported during it isn't missed.
      const news = this.module.onDidUpdateState(({ state }) => this.takeState(state));
      try {
        await this.module.start({ showAlert: true });
      } catch (error) {
        // Otherwise each failed start would leave a listener behind, and a later state would be
        // handled several times.
        news.remove();
        throw error;
      }
      this.isInitialized = true;
    }
    await this.module.checkState();
  }

  private async isAllowed() {
    const title = t('reminder');
    const confirmBtnTxt = t('authorization');
    if (!(await bluetoothPhone.mayLocate())) {
      await userAlert({ title, message: t('bleAuthorizeTip'), confirmBtnTxt });
      if (!(await bluetoothPhone.requestLocation())) return false;
    }
    // No question is asked about the service here; the start just ends, and a later one checks
    // again.
    if (!(await bluetoothPhone.isLocationServiceOn())) return false;
    const isMissing =
      bluetoothPhone.asksForNearbyDevices && !(await bluetoothPhone.mayUseNearbyDevices());
    if (!isMissing) return true;
    await userAlert({ title, message: t('findDeviceAuthorizeTip'), confirmBtnTxt });
    const answer = await bluetoothPhone.requestNearbyDevices();
    // The settings are only opened, not waited for: this start still ends as refused, and the next
    // one sees what was changed there.
    if (answer === 'blocked') await bluetoothPhone.openApplicationSettings();
    return answer === 'granted';
  }

  private takeState(state: `${BleState}`) {
    // Stored before the owner is told, because the owner begins a discovery at once and that reads
    // this state.
    this.bleState = state;
    this.onStateChange(state === 'on');
    // Who says no to the question has been understood.
    if (state === 'off') this.module.enableBluetooth().catch(() => undefined);
  }

  /**
   * Waits until Bluetooth can be used, or rejects with what it lacks. `offLimitMs` says for how long
   * a radio that is off is waited for.
   */
  async awaitReady(options: ConnectionOptions, offLimitMs = READY_LIMIT_MS) {
    if (this.isBleEnabled) return;
    // Shared with the polling loop, which a cancelled wait would not stop by itself; the loop sees
    // the flag at its next round.
    const wait = { isOver: false };
    try {
      const isReady = await cancelablePromise(
        [this.becomeReady(options, offLimitMs, wait)],
        options.cancelToken,
      );
      if (isReady) return;
    } finally {
      wait.isOver = true;
    }
    const needs = { ...(await bluetoothNeeds()), bleEnable: this.isBleEnabled };
    throw Object.assign(new PeripheralsError(t('bluetoothStartFailed')), needs);
  }

  private async becomeReady(
    options: ConnectionOptions,
    offLimitMs: number,
    wait: { isOver: boolean },
  ) {
    if (!(await bluetoothPhone.isLocationServiceOn())) return false;
    while (!this.isBleEnabled) {
      const waited = Date.now() - options.startInterval;
      // Chosen anew each round. With a limit of 2 s for a radio that is off, an unknown state is
      // waited for up to 10 s, but an "off" reported after 3 s ends the wait at the next round.
      const limit = this.bleState === 'off' ? offLimitMs : READY_LIMIT_MS;
      if (wait.isOver || waited >= limit) return false;
      if (!options.hasCallStart) {
        // Marked on the caller's own object, so a repetition with the same options doesn't start
        // the adapter, and ask the user, again.
        options.hasCallStart = true;
        // Not awaited, since a question to the user may stay open for long; the time limit has to
        // go on counting.
        this.start();
      }
      await timers.sleep(POLL_MS);
    }
    return true;
  }
}
