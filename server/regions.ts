import { areaList, useCascaderAreaData as areaTree } from '@vant/area-data';
import type { Handler } from './session';

interface Area {
  text: string;
  value: string;
  children?: Area[];
}

interface Region {
  label: string;
  value: string;
  children?: Region[];
}

/** Goes up when the list behind it changes. */
const VERSION = String(Object.keys(areaList.county_list).length);

const toRegion = ({ text, value, children }: Area): Region => ({
  label: text,
  value,
  ...(children && { children: children.map(toRegion) }),
});

/** Provinces with their cities and districts; nothing for who has them already. */
export const exportRegions: Handler = ({ regionVer }) => {
  const isKnown = String(regionVer) === VERSION;
  const rows = isKnown ? [] : areaTree().map(toRegion);
  return { rows, ext: { regionVer: VERSION } };
};
