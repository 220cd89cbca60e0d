import {
  captureDuoSessionOwner,
  DUO_STALE_SESSION_RESULT,
  type DuoSessionOwner,
  type DuoSessionRoot,
  isDuoSessionOwnerValid,
} from './DuoSessionOwner';

/** One restoring of the stored session at launch; null where nothing can overtake it. */
export interface DuoHydrationToken {
  owner: DuoSessionOwner | null;
}

interface AuthStorage {
  load<T>(entry: { key: string }): Promise<T>;
}

let newest: DuoHydrationToken | null = null;

export function beginDuoAuthHydration(root: DuoSessionRoot): DuoHydrationToken {
  newest = { owner: captureDuoSessionOwner(root) };
  return newest;
}

export function isDuoAuthHydrationCurrent(token: DuoHydrationToken | null, root: DuoSessionRoot) {
  return !token || (token === newest && isDuoSessionOwnerValid(token.owner, root));
}

/** Throws the stale marker when someone has logged in or out since. */
export function assertDuoAuthHydrationCurrent(
  token: DuoHydrationToken | null,
  root: DuoSessionRoot,
) {
  if (!isDuoAuthHydrationCurrent(token, root)) throw DUO_STALE_SESSION_RESULT;
}

export function cancelDuoAuthHydration(token: DuoHydrationToken | null) {
  if (token && token === newest) newest = null;
}

/** The unit or user was changed by the restoring itself, which goes on. */
export function advanceDuoHydrationCommonOwner(
  token: DuoHydrationToken | null,
  root: DuoSessionRoot,
  unitId: unknown,
) {
  if (token && root.commonStore?.unitId === unitId) token.owner = captureDuoSessionOwner(root);
}

export function readDuoOwnedAuthCache<T>(storage: AuthStorage, { key }: { key: string }) {
  return storage.load<T>({ key });
}
