import { when } from 'mobx';
import { captureSession } from '../core/loading/captureSession';
import { stores } from '../core/stores';
import { captureDuoSessionOwner, isDuoSessionOwnerValid } from '../duo/DuoSessionOwner';
import type { PartyListsStore } from './PartyListsStore';
import type { TargetType } from './TargetType';

interface RunningRefresh {
  store: PartyListsStore;
  type: TargetType;
  isCurrent(): boolean;
}

export interface CustomerRefreshRequest {
  /** Lets a second load join this one. */
  ticket: object;
  /** Whether its answer may still be shown. Once false, it stays so. */
  isCurrent(): boolean;
  release(): void;
}

const running = new WeakMap<object, RunningRefresh>();

/**
 * For a load of customers or suppliers, which counts only in the session that started it. Nothing
 * when there is no such session, or when the joined load is over.
 */
export function createCustomerRefreshRequest(
  store: PartyListsStore,
  type: TargetType,
  joinedTicket?: object,
): CustomerRefreshRequest | undefined {
  if (joinedTicket) {
    const joined = running.get(joinedTicket);
    if (joined?.store !== store || joined.type !== type || !joined.isCurrent()) return undefined;
    // Whoever owns the ticket releases it.
    return { ticket: joinedTicket, isCurrent: joined.isCurrent, release: () => undefined };
  }

  const { commonStore } = stores;
  const owner = captureDuoSessionOwner(stores);
  const isSameSession = captureSession();
  const holds = () =>
    stores.partyLists === store &&
    stores.commonStore === commonStore &&
    isDuoSessionOwnerValid(owner, stores) &&
    isSameSession();
  if (!holds()) return undefined;

  const ticket = {};
  let isReleased = false;
  const release = () => {
    isReleased = true;
    running.delete(ticket);
    stopWatching();
  };
  // Who leaves the shop and comes back has started anew, so it isn't enough to look at the end.
  const stopWatching = when(() => !holds(), release);
  const isCurrent = () => !isReleased && holds();
  running.set(ticket, { store, type, isCurrent });
  return { ticket, isCurrent, release };
}
