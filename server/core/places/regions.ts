import { areaList, useCascaderAreaData as areaTree } from '@vant/area-data';
import type { Handler } from '../people/session';
import { latinPlace } from './latinPlace';

interface Area {
  text: string;
  value: string;
  children?: Area[];
}

export interface Region {
  label: string;
  /** For whoever reads no Chinese. */
  latin: string;
  value: string;
  children?: Region[];
}

/** Another one when the list behind it changes, or what is said of a place. */
const VERSION = `${Object.keys(areaList.county_list).length} latin`;

const toRegion = ({ text, value, children }: Area): Region => ({
  label: text,
  latin: latinPlace(text),
  value,
  ...(children && { children: children.map(toRegion) }),
});

let byCode: Map<string, Region[]> | undefined;

/** The places in a province or city, by its code; without one the provinces. */
export function regionsIn(code: unknown): Region[] {
  if (!byCode) {
    const provinces = areaTree().map(toRegion);
    const parents = [...provinces, ...provinces.flatMap(({ children = [] }) => children)];
    byCode = new Map(parents.map(({ value, children = [] }) => [value, children]));
    byCode.set('', provinces);
  }
  return byCode.get(String(code ?? '')) ?? [];
}

/** Provinces with their cities and districts; nothing for who has them already. */
export const exportRegions: Handler = ({ regionVer }) => {
  const isKnown = String(regionVer) === VERSION;
  const rows = isKnown ? [] : regionsIn('');
  return { rows, ext: { regionVer: VERSION } };
};
