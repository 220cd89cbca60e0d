import { autorun, observe } from 'mobx';
import { captureSession } from '../../core/loading/captureSession';
import { stores } from '../../core/stores';
import { captureDuoSessionOwner, isDuoSessionOwnerValid } from '../../duo/DuoSessionOwner';
import type { GoodPropsStore } from './GoodPropsStore';
import { type GoodPropsType, isGoodPropsType } from './GoodPropsType';

/** The permission to put one loaded list into the store, as long as it is still the wanted one. */
export interface PropertyRead {
  type: GoodPropsType;
  typeId: GoodPropsType;
  map: GoodPropsStore['mapData'];
  flag: boolean;
  searchToken: string;
  isCurrent(): boolean;
  release(): void;
}

const readsByStore = new WeakMap<GoodPropsStore, Map<GoodPropsType, PropertyRead>>();

function readsOf(store: GoodPropsStore) {
  const reads = readsByStore.get(store) ?? new Map<GoodPropsType, PropertyRead>();
  readsByStore.set(store, reads);
  return reads;
}

/**
 * Begins a read of the store's current type, which ends the one before it. It also ends by itself
 * when the unit, shop or user changes or the store's data are dropped. Gives nothing where the
 * store works for another unit than the session.
 */
export function createDuoPropertyRead(store: GoodPropsStore): PropertyRead | undefined {
  const { type, unitId, mapData, flag, searchToken } = store;
  const { commonStore } = stores;
  if (store !== stores.goodPropsStore || !isGoodPropsType(type)) return;
  if (unitId && commonStore.unitId && String(unitId) !== String(commonStore.unitId)) return;

  const owner = captureDuoSessionOwner(stores);
  if (!isDuoSessionOwnerValid(owner, stores)) return;

  const reads = readsOf(store);
  const isSameSession = captureSession();
  const watchers: (() => void)[] = [];
  let isReleased = false;

  const read: PropertyRead = {
    type,
    typeId: type,
    map: mapData,
    flag,
    searchToken,
    isCurrent() {
      if (isReleased) return false;
      const isCurrent =
        reads.get(type) === read &&
        store === stores.goodPropsStore &&
        store.mapData === mapData &&
        store.unitId === unitId &&
        isSameSession() &&
        isDuoSessionOwnerValid(owner, stores);
      if (!isCurrent) read.release();
      return isCurrent;
    },
    release() {
      if (isReleased) return;
      isReleased = true;
      if (reads.get(type) === read) reads.delete(type);
      for (const stop of watchers) stop();
    },
  };

  reads.get(type)?.release();
  reads.set(type, read);
  watchers.push(
    autorun(() => read.isCurrent()),
    observe(mapData, (change) => {
      if (change.type === 'delete') read.release();
    }),
  );
  return read;
}
