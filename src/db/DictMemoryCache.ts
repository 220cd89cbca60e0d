import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { DictType } from './DictType';
import { dbConfigure } from './dbConfigure';
import type { DictItem } from './tables/DictItem';

type CacheType = 'colors' | 'sizes';

interface Entry {
  unitId: number;
  data: DictItem[];
}

const entries = new Map<CacheType, Entry>();
/** How often each list was dropped: a list read before the last time is out of date. */
const changes = { colors: 0, sizes: 0 };

function drop(type: CacheType) {
  entries.delete(type);
  changes[type] += 1;
}

EventBus.on(EventTypes.SYNC_COLOR, () => drop('colors'));
EventBus.on(EventTypes.SYNC_SIZE, () => drop('sizes'));
// The lists follow the order of the groups.
EventBus.on(`SYNC_DICT_${DictType.colorGroup}`, () => drop('colors'));
EventBus.on(`SYNC_DICT_${DictType.sizeGroup}`, () => drop('sizes'));

function checkType(type: string): asserts type is CacheType {
  if (!(type in changes)) throw new Error('unsupport cache type!');
}

/** The colour and size lists of the unit, since each page of goods needs them whole. */
export const DictMemoryCache = {
  getData(type: string): DictItem[] | undefined {
    checkType(type);
    const entry = entries.get(type);
    if (entry && entry.unitId !== Number(dbConfigure.unitId)) entries.delete(type);
    return entries.get(type)?.data;
  },

  setData(type: string, data: DictItem[], unitId = Number(dbConfigure.unitId)) {
    checkType(type);
    entries.set(type, { unitId, data });
  },

  /** The cached list, else the one that `read` gives; kept only while it still holds. */
  async load(type: CacheType, read: () => Promise<DictItem[]>) {
    const known = DictMemoryCache.getData(type);
    if (known) return known;
    const unitId = Number(dbConfigure.unitId);
    const before = changes[type];
    const data = await read();
    if (changes[type] === before) DictMemoryCache.setData(type, data, unitId);
    return data;
  },
};
