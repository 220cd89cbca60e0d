interface UserStoreLike {
  user?: { sessionId?: unknown } | null;
  sessionId?: unknown;
}

/** The long-lived stores, as far as a session is known by them. */
export interface DuoSessionRoot {
  userStore?: UserStoreLike;
  commonStore?: { unitId?: unknown };
}

interface Identity {
  userStore: UserStoreLike;
  user: UserStoreLike['user'];
  userSessionId: unknown;
  storeSessionId: unknown;
  unitId: unknown;
}

/** One for each login identity, shared by all its owners. */
interface DuoSessionRecord extends Identity {
  epoch: number;
  invalid: boolean;
}

/**
 * What a flow captures before its first wait and tests before each effect: the login and the unit
 * for which it works. The shop isn't part of it.
 */
export interface DuoSessionOwner extends Identity {
  readonly record: DuoSessionRecord;
  readonly epoch: number;
}

interface Registry {
  byUser: WeakMap<object, DuoSessionRecord[]>;
}

// Kept by the process, so that code which is loaded a second time goes on with the same records.
const shared = globalThis as unknown as Record<symbol, Registry | undefined>;
const REGISTRY = Symbol.for('quillo.duo.session-owner-epoch.v1');

function registry() {
  shared[REGISTRY] ??= { byUser: new WeakMap() };
  return shared[REGISTRY];
}

/** What an overtaken start-up step gives or throws in place of a result. */
export const DUO_STALE_SESSION_RESULT = Symbol.for('quillo.duo.stale-session-result.v1');

export function isDuoStaleSessionResult(value: unknown) {
  return value === DUO_STALE_SESSION_RESULT;
}

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

function readIdentity(root?: DuoSessionRoot | null): Identity | null {
  const userStore = root?.userStore;
  if (!isObject(userStore)) return null;
  const user = userStore.user ?? null;
  if (user && !isObject(user)) return null;
  return {
    userStore,
    user,
    userSessionId: user?.sessionId,
    storeSessionId: userStore.sessionId,
    unitId: root?.commonStore?.unitId,
  };
}

const isSame = (a: Identity, b: Identity) =>
  a.userStore === b.userStore &&
  a.user === b.user &&
  a.userSessionId === b.userSessionId &&
  a.storeSessionId === b.storeSessionId &&
  a.unitId === b.unitId;

export function captureDuoSessionOwner(root?: DuoSessionRoot | null): DuoSessionOwner | null {
  const identity = readIdentity(root);
  if (!identity) return null;
  const { byUser } = registry();
  const key = identity.user ?? identity.userStore;
  const records = byUser.get(key) ?? [];
  byUser.set(key, records);
  let record = records.find((known) => isSame(known, identity));
  if (!record) {
    record = { ...identity, epoch: 0, invalid: false };
    records.push(record);
  }
  return { ...identity, record, epoch: record.epoch };
}

export function isDuoSessionOwnerCurrent(
  owner: DuoSessionOwner | null,
  root?: DuoSessionRoot | null,
) {
  const identity = readIdentity(root);
  return Boolean(owner && identity && isSame(owner, identity));
}

export function isDuoSessionOwnerValid(
  owner: DuoSessionOwner | null,
  root?: DuoSessionRoot | null,
): owner is DuoSessionOwner {
  if (!owner || !isDuoSessionOwnerCurrent(owner, root)) return false;
  return !owner.record.invalid && owner.epoch === owner.record.epoch;
}

/** Ends the login for all its owners; only the first who tries gets true and acts on it. */
export function invalidateDuoSessionOwner(
  owner: DuoSessionOwner | null,
  root?: DuoSessionRoot | null,
) {
  if (!isDuoSessionOwnerValid(owner, root)) return false;
  owner.record.invalid = true;
  owner.record.epoch += 1;
  return true;
}

/** Null for a request of another session. */
export function captureDuoRequestSessionOwner(
  root?: DuoSessionRoot | null,
  request?: { sessionId?: unknown },
) {
  const owner = captureDuoSessionOwner(root);
  const sessionId = request?.sessionId;
  const ownId = owner?.storeSessionId || owner?.userSessionId;
  return !sessionId || sessionId === ownId ? owner : null;
}
