import { AppLogger } from '../core/usage/AppLogger';
import { contains } from './contains';
import { DictMemoryCache } from './DictMemoryCache';
import { type DictKey, DictType } from './DictType';
import { dbConfigure } from './dbConfigure';
import { isIn } from './isIn';
import { selectFrom } from './selectFrom';
import { DictItem } from './tables/DictItem';

interface DictOptions {
  /** Disabled entries too. */
  all?: boolean;
  /** Those too that only a supplier's bill has so far. */
  unused?: boolean;
  /** Code values joined by ",". */
  IDs?: string;
  searchKey?: string;
  limit?: number;
  offset?: number;
  orderBy?: string;
  isDesc?: boolean;
}

/** The goods fields and filter keys whose values are codes of a dictionary. */
const dictKeys: Record<string, DictKey> = {
  brand: 'brand',
  brandId: 'brand',
  season: 'season',
  unit: 'unit',
  unitId: 'unit',
  gradeId: 'grade',
  safetyCatId: 'safetyCat',
  inspecterId: 'inspecter',
  originId: 'origin',
  execStdId: 'execStd',
  liningId: 'lining',
  styleId: 'style',
  inmaterial: 'inmaterial',
  ingredients: 'ingredients',
  servClass: 'servClass',
};

const reader = (dictKey: DictKey) => (searchKey?: string) =>
  DictSvc.getItems(dictKey, { searchKey });

/** Disabled entries too: goods keep a colour that is no longer offered. */
const readerByCodes = (dictKey: DictKey) => (codeValues: string) =>
  DictSvc.getItems(dictKey, { IDs: codeValues, all: true, unused: true });

function markOf({ props }: DictItem) {
  try {
    return props && JSON.parse(props)?.type;
  } catch {
    // One entry that somebody spoilt doesn't hide the marked one.
  }
}

/** Colours and sizes stand in the order of their groups, and within a group in their own. */
async function readInGroups(dictKey: 'color' | 'size') {
  const [entries, groups] = await Promise.all([
    DictSvc.getItems(dictKey, { all: true, unused: true }),
    DictSvc.getItems(`${dictKey}Group`, { all: true }),
  ]);
  const places = new Map(groups.map(({ codeValue }, place) => [codeValue, place]));
  const placeOf = ({ parentCode }: DictItem) => places.get(parentCode) ?? groups.length;
  return entries.sort((a, b) => placeOf(a) - placeOf(b));
}

const markedEntry = (entries: DictItem[], type: string): Partial<DictItem> | undefined =>
  entries.find((entry) => markOf(entry) === type);

export const DictSvc = {
  async getItems(dictKey: string, options: DictOptions = {}): Promise<DictItem[]> {
    const typeId = DictType[dictKey as DictKey];
    if (!typeId) return [];
    const { all, unused, IDs, searchKey, limit, offset, isDesc } = options;
    const orderBy =
      options.orderBy && options.orderBy in DictItem.columns ? options.orderBy : 'showOrder';
    return selectFrom(DictItem, 'dict', {
      conditions: [
        {
          where: 'dict.unitId = :unitId AND dict.typeId = :typeId',
          parameters: { unitId: dbConfigure.unitId, typeId },
        },
        !unused && { where: all ? 'dict.flag >= 0' : 'dict.flag = 1' },
        IDs !== undefined &&
          isIn(
            'dict.codeValue',
            IDs.split(',').map((id) => Number.parseInt(id, 10)),
          ),
        !!searchKey && contains(['dict.codeName', 'dict.namepy', 'dict.rem'], searchKey),
      ],
      order: { [`dict.${orderBy}`]: isDesc ? 'DESC' : 'ASC', 'dict.id': 'DESC' },
      limit,
      offset,
    });
  },

  getItemsWithSearchToken(dictKey: string, searchToken: string, limit: number, offset: number) {
    return DictSvc.getItems(dictKey, { searchKey: searchToken, limit, offset });
  },

  /** The dictionary behind a filter key or goods field, if there is one. */
  getDictTypeByKey: (filterKey: string): DictKey | undefined => dictKeys[filterKey],

  getBrandItems: reader('brand'),
  getSeasonItems: reader('season'),
  getUnitItems: reader('unit'),
  getGradeItems: reader('grade'),
  getSafetyCatItems: reader('safetyCat'),
  getInspectorItems: reader('inspecter'),
  getOriginItems: reader('origin'),
  getExecStdItems: reader('execStd'),
  getIngredientsItems: reader('ingredients'),
  getInmaterialItems: reader('inmaterial'),
  getLiningItems: reader('lining'),
  getServClassItems: reader('servClass'),
  getStyleItems: reader('style'),
  getColorItemsWithKey: reader('color'),
  getSizeItemsWithKey: reader('size'),
  getVipRankItems: () => DictSvc.getItems('vipRank'),
  /** Stopped groups too; callers look at `flag`. */
  getAllColorGroupItems: () => DictSvc.getItems('colorGroup', { all: true }),
  getAllSizeGroupItems: () => DictSvc.getItems('sizeGroup', { all: true }),

  getAllColorItems: readerByCodes('color'),
  getAllSizeItems: readerByCodes('size'),
  getAllUnitItems: readerByCodes('unit'),

  getAllColorItemsWithCache: () => DictMemoryCache.load('colors', () => readInGroups('color')),
  getAllSizeItemsWithCache: () => DictMemoryCache.load('sizes', () => readInGroups('size')),

  /** The colour that stands for all colours; an empty object where there is none. */
  async getNoColorItem() {
    const item = markedEntry(await DictSvc.getAllColorItemsWithCache(), 'js');
    if (!item) AppLogger.logDefault('没有查询到均色item');
    return item ?? {};
  },

  /** The size that stands for all sizes; an empty object where there is none. */
  async getNoSizeItem() {
    const item = markedEntry(await DictSvc.getAllSizeItemsWithCache(), 'jm');
    if (!item) AppLogger.logDefault('没有查询到均码item');
    return item ?? {};
  },
};
