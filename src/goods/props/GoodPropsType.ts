import { DictType } from '../../db/DictType';

/** The dictionaries that the property screens keep, by the type id as the server reads it. */
export const GoodPropsType = {
  unit: String(DictType.unit),
  brand: String(DictType.brand),
  material: String(DictType.lining),
  style: String(DictType.style),
} as const;

export type GoodPropsType = (typeof GoodPropsType)[keyof typeof GoodPropsType];

export const isGoodPropsType = (type: unknown): type is GoodPropsType =>
  (Object.values(GoodPropsType) as unknown[]).includes(type);

export const GoodPropsMode = {
  /** The list picks an entry for its caller. */
  select: 'select',
  edit: 'edit',
} as const;

export type GoodPropsMode = (typeof GoodPropsMode)[keyof typeof GoodPropsMode];
