import { Features } from '../../core/rights/Features';
import type { TextKey } from '../../core/texts/i18n';
import { GoodPropsType } from './GoodPropsType';

interface PropertyKind {
  title: TextKey;
  addTitle: TextKey;
  editTitle: TextKey;
  /** Names the switch that shows stopped entries. */
  showStopped: TextKey;
  editor: string;
  /** Who may change the entries. */
  right: string;
  refusal: TextKey;
}

/** What differs between the lists of units, brands, materials and styles; texts by their keys. */
export const propertyKinds: Record<GoodPropsType, PropertyKind> = {
  [GoodPropsType.unit]: {
    title: 'unit',
    addTitle: 'addUnit',
    editTitle: 'unitSetting',
    showStopped: 'showStopUnit',
    editor: 'UnitEditScreen',
    // They have none of their own.
    right: Features.brand.edit,
    refusal: 'noEditUnitPre',
  },
  [GoodPropsType.brand]: {
    title: 'brand',
    addTitle: 'brandAdd',
    editTitle: 'brandEdit',
    showStopped: 'showStopBrand',
    editor: 'EditBrandScreen',
    right: Features.brand.edit,
    refusal: 'noEditBrandPre',
  },
  [GoodPropsType.material]: {
    title: 'material',
    addTitle: 'materialAdd',
    editTitle: 'materialEdit',
    showStopped: 'showStopMaterial',
    editor: 'EditMaterialScreen',
    right: Features.material.edit,
    refusal: 'noEditMaterialPre',
  },
  [GoodPropsType.style]: {
    title: 'goodsStyle',
    addTitle: 'styleAdd',
    editTitle: 'styleEdit',
    showStopped: 'showStopStyle',
    editor: 'EditStyleScreen',
    right: Features.style.edit,
    refusal: 'noEditStylePre',
  },
};
