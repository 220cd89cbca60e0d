import { t } from '../../core/texts/i18n';
import { bluetoothPhone } from '../../platform/bluetoothPhone';
import { timers } from '../../platform/timers';
import { PrintLog } from '../PrintLog';
import { bluetoothNeeds } from './bluetoothNeeds';
import { Connection, type ConnectionOptions } from './Connection';
import { cancelablePromise } from './cancelablePromise';
import { PeripheralsError } from './PeripheralsError';

const READY_LIMIT_MS = 20_000;
const POLL_MS = 1000;
/** Nobody is asked to switch on what is only just starting. */
const ASK_AFTER_MS = 2000;

/** The phone's adapter for classic Bluetooth: whether it can be used, and how it gets there. */
export class SppAdapter {
  isStart = false;
  isBluetoothAvailable = false;
  isBluetoothEnabled = false;

  private starting?: Promise<void>;

  constructor(private readonly onStateChange: (enabled: boolean) => void) {}

  get radio() {
    if (!bluetoothPhone.radio) throw new PeripheralsError(t('bluetoothPrintingNotHere'));
    return bluetoothPhone.radio;
  }

  get isSPPEnabled() {
    return this.isStart && this.isBluetoothEnabled;
  }

  start() {
    this.starting ??= this.bringUp().finally(() => {
      this.starting = undefined;
    });
    return this.starting;
  }

  private async bringUp() {
    const { radio } = this;
    if (!(await bluetoothPhone.requestLocation())) return;
    if (
      bluetoothPhone.asksForNearbyDevices &&
      (await bluetoothPhone.requestNearbyDevices()) !== 'granted'
    ) {
      return;
    }
    this.isBluetoothAvailable = await radio.isBluetoothAvailable();
    this.isBluetoothEnabled = await radio.isBluetoothEnabled();
    if (this.isStart) return;
    radio.onBluetoothEnabled(() => this.takeState(true));
    radio.onBluetoothDisabled(() => this.takeState(false));
    this.isStart = true;
  }

  private takeState(enabled: boolean) {
    this.isBluetoothEnabled = enabled;
    this.onStateChange(enabled);
  }

  /** Waits until Bluetooth can be used, or rejects with what it lacks. */
  async checkState(caller: string, options: ConnectionOptions = Connection.defaultOptions()) {
    const { radio } = this;
    // While another application is in front, nobody hears that Bluetooth goes off.
    if (this.isStart) this.isBluetoothEnabled = await radio.isBluetoothEnabled();
    if (this.isSPPEnabled) return;

    const wait = { isOver: false };
    try {
      const isReady = await cancelablePromise(
        [this.becomeReady(options, wait), timers.sleep(READY_LIMIT_MS).then(() => false)],
        options.cancelToken,
      );
      if (isReady) return;
    } finally {
      wait.isOver = true;
    }
    PrintLog.log('SPP', `${caller}: not ready`);
    throw await this.genInitError();
  }

  private async becomeReady(options: ConnectionOptions, wait: { isOver: boolean }) {
    try {
      if (!(await bluetoothPhone.isLocationServiceOn())) return false;
      while (!this.isSPPEnabled) {
        await timers.sleep(POLL_MS);
        if (wait.isOver) return false;
        if (this.isStart && !this.isBluetoothEnabled) await this.askToSwitchOn(options);
        if (options.hasCallStart) continue;
        await this.start();
        options.hasCallStart = true;
        if (!this.isSPPEnabled) return false;
      }
      return true;
    } catch (error) {
      PrintLog.error('SPP:', error as Error);
      return false;
    }
  }

  private async askToSwitchOn({ startInterval }: ConnectionOptions) {
    if (Date.now() - startInterval <= ASK_AFTER_MS) return;
    this.isBluetoothEnabled = await this.radio.requestBluetoothEnabled();
  }

  private async genInitError() {
    const needs = await bluetoothNeeds();
    return Object.assign(new PeripheralsError(t('bluetoothStartFailed')), needs);
  }
}
