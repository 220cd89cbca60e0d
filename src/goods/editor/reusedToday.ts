import { DictSvc } from '../../db/DictSvc';
import { GoodsClassQuery } from '../../db/GoodsClassQuery';
import { ProviderQuery } from '../../db/ProviderQuery';
import type { REUSABLE } from './goodsDefaults';
import type { PropertyValue } from './goodsProperties';

type Reused = (typeof REUSABLE)[number];

interface Entry {
  flag: number;
  name: string;
}

async function entryOf(key: Reused, code: string): Promise<Entry | undefined> {
  if (key === 'classId') return (await GoodsClassQuery.getGoodsClassItemsByIDs([code]))[0];
  if (key === 'orgSuppId') return ProviderQuery.getProviderWithID(code);
  const [entry] = await DictSvc.getItems(DictSvc.getDictTypeByKey(key) ?? '', {
    IDs: code,
    all: true,
  });
  return entry && { flag: entry.flag, name: entry.codeName };
}

/** What the last new style had, as it is called now; nothing where that was stopped since. */
export async function reusedToday(key: Reused, value: PropertyValue) {
  const entry = value.codeValue ? await entryOf(key, String(value.codeValue)) : undefined;
  return entry?.flag === 1 ? { ...value, name: entry.name } : undefined;
}
