import type { NavigationAction, NavigationState } from '@react-navigation/native';
import { t } from '../core/i18n';
import { DuoConfirmAlert } from './DuoConfirmAlert';
import { isDuoNavigatorCapableAtLaunch } from './isDuoNavigatorCapableAtLaunch';

interface ExitRoute {
  key: string;
  name: string;
  params?: object;
}

type IsCurrent = () => boolean;
type Answer = boolean | Promise<boolean>;

interface ExitInput {
  route: ExitRoute;
  navigation: { getState(): NavigationState | undefined };
  /** Decides whether the screen may be left, and asks the user where needed. */
  requestExit(request: { isCurrent: IsCurrent }): Answer;
  store?: unknown;
  getStore?(): unknown;
}

interface ExitRequest {
  route: ExitRoute;
  isCurrent: IsCurrent;
  /** Asks when no screen has registered for the route. */
  confirmDefault?(request: { isCurrent: IsCurrent }): Answer;
}

interface Registration extends ExitInput {
  identity: Snapshot;
  cancel: Set<() => void>;
  pending: boolean;
}

type Snapshot = ReturnType<typeof snapshot>;

const registry = new Map<string, Registration>();
const listeners = new Set<() => void>();

function notify() {
  for (const listener of [...listeners]) listener();
}

function snapshot({ key, name, params }: ExitRoute) {
  return { key, name, params, values: { ...params } as Record<string, unknown> };
}

function matches(saved: Snapshot, route?: ExitRoute): boolean {
  if (!route || route.key !== saved.key || route.name !== saved.name) return false;
  if (route.params !== saved.params) return false;
  const params = (route.params ?? {}) as Record<string, unknown>;
  const names = Object.keys(saved.values);
  return (
    names.length === Object.keys(params).length &&
    names.every((name) => Object.is(saved.values[name], params[name]))
  );
}

/** The screen that has registered, as long as it still stands for its route. */
function actualOwner(route: ExitRoute): Registration | undefined {
  const registration = registry.get(route.key);
  if (!registration || !matches(registration.identity, route)) return undefined;
  try {
    const { getStore, store, navigation, identity } = registration;
    if (getStore && getStore() !== store) return undefined;
    const state = navigation.getState();
    const open = state?.routes.slice(0, state.index + 1) ?? [];
    return open.some((other) => matches(identity, other)) ? registration : undefined;
  } catch {
    return undefined;
  }
}

/** A screen with unsaved work decides itself whether others may close it. Returns the withdrawal. */
export function registerDuoOwnedExit(input: ExitInput): () => void {
  const { key } = input.route;
  for (const cancel of registry.get(key)?.cancel ?? []) cancel();
  const identity = snapshot(input.route);
  const registration: Registration = { ...input, identity, cancel: new Set(), pending: false };
  registry.set(key, registration);
  notify();
  return () => {
    const isStored = registry.get(key) === registration;
    if (isStored) registry.delete(key);
    for (const cancel of registration.cancel) cancel();
    registration.cancel.clear();
    if (isStored) notify();
  };
}

/** Asks whether the route may be closed now. An answer that comes too late counts as no. */
export async function requestDuoOwnedExit(request: ExitRequest): Promise<boolean> {
  const { route, isCurrent, confirmDefault } = request;
  const owner = actualOwner(route);
  const identity = snapshot(route);
  const isValid = () => {
    try {
      if (!isCurrent() || !matches(identity, route)) return false;
      return owner ? actualOwner(route) === owner : !registry.has(route.key);
    } catch {
      return false;
    }
  };
  if (!isValid() || owner?.pending) return false;

  if (!owner) {
    try {
      return (await confirmDefault?.({ isCurrent: isValid })) === true && isValid();
    } catch {
      return false;
    }
  }

  owner.pending = true;
  let cancel = () => {};
  const cancelled = new Promise<boolean>((resolve) => {
    cancel = () => resolve(false);
  });
  owner.cancel.add(cancel);
  const answered = Promise.resolve()
    .then(() => isValid() && owner.requestExit({ isCurrent: isValid }))
    .then(
      (answer) => answer === true && isValid(),
      () => false,
    );
  const mayLeave = await Promise.race([answered, cancelled]);
  owner.pending = false;
  owner.cancel.delete(cancel);
  return mayLeave;
}

interface DialogOptions {
  onSuppressed(): void;
}

/** Turns a screen's own dialog into an answer, which counts only while the exit is current. */
export function confirmDuoOwnedExit(
  isCurrent: IsCurrent,
  show: (onConfirm: () => void, onCancel: () => void, options: DialogOptions) => void,
): Promise<boolean> {
  return new Promise((resolve) => {
    const stay = () => resolve(false);
    try {
      if (!isCurrent()) return stay();
      show(() => resolve(test(isCurrent)), stay, { onSuppressed: stay });
    } catch {
      stay();
    }
  });
}

function test(isCurrent: IsCurrent) {
  try {
    return isCurrent();
  } catch {
    return false;
  }
}

export function confirmDuoPrimaryLeftExit({ route, isCurrent }: ExitRequest): Promise<boolean> {
  return requestDuoOwnedExit({
    route,
    isCurrent,
    confirmDefault: (request) =>
      confirmDuoOwnedExit(request.isCurrent, (onConfirm, onCancel, options) =>
        DuoConfirmAlert.alert(
          t('alertNoticeTitle'),
          t('backEvenNotSave'),
          onConfirm,
          onCancel,
          options,
        ),
      ),
  });
}

export const hasDuoOwnedExit = (route: ExitRoute) => Boolean(actualOwner(route));
export const hasDuoOwnedExitRegistration = (route: ExitRoute) => registry.has(route.key);

export function captureDuoOwnedExitRegistration(route: ExitRoute): IsCurrent | null {
  const owner = actualOwner(route);
  return owner ? () => actualOwner(route) === owner : null;
}

/** Whether a screen that was left by its own back press is still the one that the user saw. */
export function captureDuoOwnedExitCurrent({ route }: Pick<ExitInput, 'route' | 'navigation'>) {
  if (!isDuoNavigatorCapableAtLaunch) return () => true;
  return captureDuoOwnedExitRegistration(route) ?? (() => false);
}

export function subscribeDuoOwnedExits(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

/** Whether the user has already agreed to close the route by this action. Only panes ask ahead. */
export function isDuoConfirmedOwnedExitAction(_action: NavigationAction, _route: ExitRoute) {
  return false;
}
