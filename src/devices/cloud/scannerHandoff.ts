import type { CloudDeviceNetConfigInput } from '../netConfig/netConfigTypes';

type Success = Pick<CloudDeviceNetConfigInput, 'source' | 'deviceId' | 'skipAutoBind'>;
type Bind<Result> = (deviceId: string) => Result;

interface Handoff {
  skipAutoBind: boolean;
}

/** Scanners that a mini program is setting up. */
const pending = new Map<string, Handoff>();
/** An answer may be delivered twice: what was decided on it holds. */
const decisions = new WeakMap<object, boolean>();

/** A scanner that is on the network now belongs to the shop, unless who sent it there sees to that. */
export function handleCloudScannerNetConfigSuccess<Result>(
  { source, deviceId, skipAutoBind }: Success,
  bind: Bind<Result>,
): Result | undefined {
  if (source !== 'scanner' || !deviceId || skipAutoBind) return undefined;
  return bind(deviceId);
}

/** Gives what to call with whether the mini program took over. */
export function beginCloudScannerMiniProgramHandoff(deviceId: string, skipAutoBind: boolean) {
  const handoff = { skipAutoBind };
  pending.set(deviceId, handoff);
  return (isTaken: boolean) => {
    if (!isTaken && pending.get(deviceId) === handoff) pending.delete(deviceId);
  };
}

export function resetCloudScannerMiniProgramOrigin(deviceId: string) {
  pending.delete(deviceId);
}

/** `token` is the very answer of the mini program. */
export function handleCloudScannerMiniProgramSuccess<Result>(
  deviceId: string,
  bind: Bind<Result>,
  token?: object,
) {
  let skipAutoBind = token && decisions.get(token);
  if (skipAutoBind === undefined) {
    skipAutoBind = pending.get(deviceId)?.skipAutoBind ?? false;
    pending.delete(deviceId);
    if (token) decisions.set(token, skipAutoBind);
  }
  return handleCloudScannerNetConfigSuccess({ source: 'scanner', deviceId, skipAutoBind }, bind);
}
