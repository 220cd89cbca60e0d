import type { StepSection } from '../components/filter/FilterBarModel';
import { t } from '../core/texts/i18n';
import type { GoodsClassItem } from '../db/GoodsClassItem';

/** Stands for the goods that have no class. */
export const WITHOUT_CLASS = '-99';

/** The goods classes in three levels for a filter bar, "all classes" first. */
export function goodsClassSections(
  classes: readonly GoodsClassItem[],
  withUnset = false,
): StepSection[] {
  const ids = new Set(classes.map(({ id }) => id));
  const below = (id: number) =>
    classes
      .filter(({ parentId }) => parentId === id)
      .map(({ id: key, name: title }) => ({ parentKey: id, key, title }));
  const sections = classes
    .filter(({ parentId }) => !ids.has(parentId))
    .map(({ id: key, name: title }) => ({
      parent: { key, title },
      data: below(key).map((child) => ({ ...child, subData: below(child.key) })),
    }));
  const all = { parent: { key: -1, title: t('allClass') }, data: [] };
  const unset = { parent: { key: WITHOUT_CLASS, title: t('withoutClass') }, data: [] };
  return [all, ...sections, ...(withUnset ? [unset] : [])];
}
