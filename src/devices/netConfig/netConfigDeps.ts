/*
 * Gathers the services, printer calls, clock, records and Wi-Fi bridge of a set-up into a new
 * object with each call, so a test can replace single ones. Later entries win over members of the
 * same name in `NetConfigSvc`.
 */
import { timers } from '../../platform/timers';
import { type WifiBridge, wifiBridge } from '../wifi/WifiBridge';
import { NetConfigSvc } from './NetConfigSvc';
import { defaultNetConfigLogger, defaultNetConfigTracker } from './netConfigRecords';
import { probeGateway, sendSetup } from './printerLink';
import { resolveModel } from './resolveModel';

/** Everything outside of the set-up's own rules. */
export const defaultDeps = () => ({
  resolveModel,
  ...NetConfigSvc,
  probeGateway,
  sendSetup,
  sleep: timers.sleep,
  // Looks `Date.now` up with each call, so a clock that is replaced later still counts.
  now: () => Date.now(),
  log: defaultNetConfigLogger,
  track: defaultNetConfigTracker,
  wifi: wifiBridge as Pick<
    WifiBridge,
    | 'isSupported'
    | 'ensurePermissions'
    | 'checkEnvironment'
    | 'getCurrentWifi'
    | 'loadWifiList'
    | 'connectToHotspot'
    | 'releaseHotspot'
  >,
});

/**
 * Derived from the object, so a new dependency is added in one place.
 */
export type NetConfigDeps = ReturnType<typeof defaultDeps>;
