import { GoodsClassQuery } from '../../db/GoodsClassQuery';
import type { ClassOption } from './ClassTreeNode';

/** The classes on this device in the form in which the server gives them. */
export async function readLocalClassTree(onlyInUse: boolean): Promise<ClassOption[]> {
  const classes = await GoodsClassQuery.getAllClassItems();
  const shown = classes.filter(({ flag }) => flag === 1 || !onlyInUse);
  const below = (parentId: number, deep: number): ClassOption[] =>
    shown
      .filter((item) => item.parentId === parentId)
      .map(({ id, name, flag, rem }) => ({
        id,
        value: name,
        deep,
        flag,
        rem,
        items: below(id, deep + 1),
      }));
  return below(0, 1);
}
