import type { State } from 'react-native-ble-plx';
import { type TextKey, t } from '../../core/texts/i18n';
import { type BleRadio, bluetoothPhone } from '../../platform/bluetoothPhone';
import { timers } from '../../platform/timers';
import type { ConnectionOptions } from './Connection';
import { cancelablePromise } from './cancelablePromise';

const POLL_MS = 1000;
/** A radio that was off when somebody wanted it may only be starting. */
const STARTING_MS = 2000;
/** As long as the system asks the user for leave, it says nothing of the radio. */
const ASKING_MS = 10_000;

type AdapterState = `${State}`;

const PROBLEMS: Partial<Record<AdapterState, TextKey>> = {
  PoweredOff: 'bluetoothIsOff',
  Unauthorized: 'bluetoothNotAllowed',
};

/** An iPhone's adapter for Bluetooth Low Energy: whether it can be used, and why not. */
export class BleAdapter {
  private manager?: BleRadio;
  private state: AdapterState = 'Unknown';

  constructor(private readonly onStateChange: (isOn: boolean) => void) {}

  get radio() {
    if (!this.manager) throw this.genInitialError();
    return this.manager;
  }

  get isBleEnabled() {
    return this.state === 'PoweredOn';
  }

  start() {
    const { createBleRadio } = bluetoothPhone;
    if (this.manager || !createBleRadio) return;
    this.manager = createBleRadio();
    this.manager.onStateChange((state) => {
      this.state = state;
      this.onStateChange(this.isBleEnabled);
    }, true);
  }

  /** Waits until Bluetooth can be used, or rejects with what keeps it. */
  async awaitReady({ startInterval, cancelToken }: Partial<ConnectionOptions>) {
    this.start();
    if (this.isBleEnabled) return;
    await cancelablePromise([this.becomeReady(startInterval ?? Date.now())], cancelToken);
  }

  private async becomeReady(since: number) {
    while (!this.isBleEnabled) {
      const limit = this.state === 'Unknown' && this.manager ? ASKING_MS : STARTING_MS;
      if (Date.now() - since >= limit) throw this.genInitialError();
      await timers.sleep(POLL_MS);
    }
  }

  private genInitialError() {
    return new Error(t(PROBLEMS[this.state] ?? 'bluetoothInitFailed'));
  }
}
