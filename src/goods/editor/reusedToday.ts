import { DictSvc } from '../../db/DictSvc';
import { GoodsClassQuery } from '../../db/GoodsClassQuery';
import { ProviderQuery } from '../../db/ProviderQuery';
import type { PropertyValue } from './goodsProperties';

/** Of these the user chooses which ones a new style takes from the last one. */
export const REUSABLE = ['classId', 'orgSuppId', 'brandId', 'season', 'unit'] as const;

/** So can its colours and sizes. */
export const REUSABLE_SPECS = ['colorIds', 'sizeIds'] as const;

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

/** Of the colours or sizes that the last new style had, those that weren't stopped since. */
export async function specsInUse(key: (typeof REUSABLE_SPECS)[number], codes: readonly number[]) {
  if (!codes.length) return [];
  const entries = await DictSvc.getItems(key === 'colorIds' ? 'color' : 'size', {
    IDs: codes.join(),
  });
  const inUse = new Set(entries.map(({ codeValue }) => Number(codeValue)));
  return codes.filter((code) => inUse.has(code));
}

/** What a copy would take over although it was stopped. What this device doesn't know yet is taken to be in use. */
export async function stoppedAmong(properties: ReadonlyMap<string, PropertyValue>) {
  const stopped = await Promise.all(
    REUSABLE.map(async (key) => {
      const code = properties.get(key)?.codeValue;
      const entry = code ? await entryOf(key, String(code)) : undefined;
      return entry && entry.flag !== 1 ? [key] : [];
    }),
  );
  return stopped.flat();
}
