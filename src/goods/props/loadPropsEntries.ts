import { searchFor } from '../../core/texts/searchable';
import { DictSvc } from '../../db/DictSvc';
import { DictType } from '../../db/DictType';
import type { GoodPropsType } from './GoodPropsType';
import { GoodsCategoryApi } from './GoodsCategoryApi';
import type { PropsEntry } from './PropsEntry';

interface Selection {
  typeId: GoodPropsType;
  /** Stopped entries too. */
  flag: boolean;
  searchToken: string;
  unitId?: number | string;
}

export async function loadPropsEntries(selection: Selection): Promise<PropsEntry[]> {
  const { typeId, flag, searchToken, unitId } = selection;
  const { data } = await GoodsCategoryApi.getPropsListByType({
    pageSize: 0,
    jsonParam: {
      typeId,
      ...(!flag && { flag: 1 }),
      ...(searchToken && { searchToken }),
      ...(unitId && { unitId }),
    },
  });
  return data.rows ?? [];
}

/** The entries on this device; without a database there are none. */
export async function loadLocalEntries(type: GoodPropsType, withStopped: boolean) {
  const dictKey = Object.entries(DictType).find(([, typeId]) => String(typeId) === type)?.[0] ?? '';
  const entries: PropsEntry[] = await DictSvc.getItems(dictKey, { all: withStopped }).catch(
    () => [],
  );
  return entries;
}

/** What a pick list shows for a filter text, matched in the name or its pinyin. */
export function filterPropsEntries(entries: readonly PropsEntry[], text: string): PropsEntry[] {
  const isFound = searchFor(text);
  return entries.flatMap((entry) => {
    if (isFound(entry.codeName)) return [entry];
    return isFound(entry.namepy) ? [{ ...entry, pyStr: entry.namepy }] : [];
  });
}
