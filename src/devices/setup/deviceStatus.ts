/*
 * Turns what the session knows of the connection into a text and an online flag. The first source
 * that applies wins: a running check, a refreshed result, the phase, then the status found at
 * entry. Whatever fits none of them ends as UNKNOWN.
 */
import type { TextKey } from '../../core/texts/i18n';
import type { CloudDeviceNetConfigSession } from '../netConfig/CloudDeviceNetConfigSession';
import type { NetConfigPhase } from '../netConfig/netConfigTypes';

type State = Pick<
  CloudDeviceNetConfigSession,
  'phase' | 'onlineStatusChecking' | 'refreshedOnlineStatus' | 'entryOnlineStatus'
>;

interface Status {
  text: TextKey;
  isOnline?: boolean;
}

const UNKNOWN: Status = { text: 'cloudNetConfigDeviceStatusUnknown' };
const CHECKING: Status = { text: 'cloudNetConfigDeviceStatusChecking' };
const ONLINE: Status = { text: 'cloudNetConfigDeviceStatusCurrentOnline', isOnline: true };

/**
 * Keyed by plain strings, so a lookup may miss; the `??` in deviceStatus turns that into UNKNOWN.
 */
const CURRENT: Record<string, Status> = {
  ONLINE,
  OFFLINE: { text: 'cloudNetConfigDeviceStatusCurrentOffline' },
};
const AT_ENTRY: Record<string, Status> = {
  ONLINE: { text: 'cloudNetConfigDeviceStatusEntryOnline', isOnline: true },
  OFFLINE: { text: 'cloudNetConfigDeviceStatusEntryOffline' },
};

const STARTING: NetConfigPhase[] = ['resolvingModel', 'registering', 'checkingOnline'];

/** What is known of the device's connection; nothing once somebody else works here. */
export function deviceStatus(session: State, isContextChanged: boolean): Status {
  const { phase, refreshedOnlineStatus, entryOnlineStatus } = session;
  if (isContextChanged) return UNKNOWN;
  if (session.onlineStatusChecking) return CHECKING;
  // A refreshed result outranks the phase: 'OFFLINE' gives the offline text even in the phase
  // 'online', and a result without a known status gives UNKNOWN there.
  if (refreshedOnlineStatus) return CURRENT[refreshedOnlineStatus.status ?? ''] ?? UNKNOWN;
  if (phase === 'online') return ONLINE;
  if (STARTING.includes(phase)) return CHECKING;
  return AT_ENTRY[entryOnlineStatus ?? ''] ?? UNKNOWN;
}
