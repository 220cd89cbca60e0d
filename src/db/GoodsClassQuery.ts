import { contains } from './contains';
import { dbConfigure } from './dbConfigure';
import { isIn } from './isIn';
import { selectFrom } from './selectFrom';
import { GoodsClass } from './tables/GoodsClass';

/** A class with the class above it; `parent` is null at the top. */
export type GoodsClassRow = GoodsClass & { parent: GoodsClass | null };

export const GoodsClassQuery = {
  /** The enabled classes of the unit in their order. */
  getGoodsClassItems(key?: string, limit?: number, offset = 0): Promise<GoodsClassRow[]> {
    return selectFrom(GoodsClass, 'goodsClass', {
      joins: { parent: { table: GoodsClass, on: 'parent.id = goodsClass.parentId' } },
      conditions: [
        {
          where: 'goodsClass.unitId = :unitId AND goodsClass.flag = 1',
          parameters: { unitId: dbConfigure.unitId },
        },
        !!key && contains(['goodsClass.name', 'goodsClass.namePy', 'goodsClass.rem'], key),
      ],
      order: { 'goodsClass.showOrder': 'ASC', 'goodsClass.id': 'DESC' },
      limit,
      offset,
    }) as Promise<GoodsClassRow[]>;
  },

  /** Stopped classes too. */
  getAllClassItems(): Promise<GoodsClass[]> {
    return selectFrom(GoodsClass, 'goodsClass', {
      conditions: [
        { where: 'goodsClass.unitId = :unitId', parameters: { unitId: dbConfigure.unitId } },
      ],
      order: { 'goodsClass.showOrder': 'ASC', 'goodsClass.id': 'DESC' },
    });
  },

  availableGoodsClassItems(key?: string) {
    return GoodsClassQuery.getGoodsClassItems(key);
  },

  /** The children and grandchildren of a class. */
  async getChildGoodsClass(parentId: number | string) {
    const classes = await GoodsClassQuery.getGoodsClassItems();
    const id = Number(parentId);
    return classes.filter((item) => item.parentId === id || item.parent?.parentId === id);
  },

  async getChildClassIDs(parentId: number | string) {
    return (await GoodsClassQuery.getChildGoodsClass(parentId)).map((item) => item.id);
  },

  getGoodsClassItemsByIDs(ids: readonly (number | string)[]): Promise<GoodsClass[]> {
    return selectFrom(GoodsClass, 'goodsClass', {
      conditions: [isIn('goodsClass.id', ids.map(Number))],
    });
  },
};
