import { Features } from '../../core/Features';
import { GoodPropsType } from './GoodPropsType';

interface PropertyKind {
  title: string;
  addTitle: string;
  editTitle: string;
  /** Names the switch that shows stopped entries. */
  showStopped: string;
  editor: string;
  /** Who may change the entries; without one everybody. */
  right?: string;
  refusal?: string;
}

/** What differs between the lists of units, brands, materials and styles; texts by their keys. */
export const propertyKinds: Record<GoodPropsType, PropertyKind> = {
  [GoodPropsType.unit]: {
    ...{ title: 'unit', addTitle: 'addUnit', editTitle: 'unitSetting' },
    ...{ showStopped: 'showStopUnit', editor: 'UnitEditScreen' },
  },
  [GoodPropsType.brand]: {
    ...{ title: 'brand', addTitle: 'brandAdd', editTitle: 'brandEdit' },
    ...{ showStopped: 'showStopBrand', editor: 'EditBrandScreen' },
    ...{ right: Features.brand.edit, refusal: 'noEditBrandPre' },
  },
  [GoodPropsType.material]: {
    ...{ title: 'material', addTitle: 'materialAdd', editTitle: 'materialEdit' },
    ...{ showStopped: 'showStopMaterial', editor: 'EditMaterialScreen' },
    ...{ right: Features.material.edit, refusal: 'noEditMaterialPre' },
  },
  [GoodPropsType.style]: {
    ...{ title: 'goodsStyle', addTitle: 'styleAdd', editTitle: 'styleEdit' },
    ...{ showStopped: 'showStopStyle', editor: 'EditStyleScreen' },
    ...{ right: Features.style.edit, refusal: 'noEditStylePre' },
  },
};
