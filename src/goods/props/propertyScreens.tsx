import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodPropsType } from './GoodPropsType';
import { PropertyEditScreen } from './PropertyEditScreen';
import { PropertyListScreen } from './PropertyListScreen';

const listOf = (type: GoodPropsType) => (props: ScreenProps) => (
  <PropertyListScreen {...props} type={type} />
);

const editorOf = (type: GoodPropsType) => (props: ScreenProps) => (
  <PropertyEditScreen {...props} type={type} />
);

export const UnitScreen = listOf(GoodPropsType.unit);
export const BrandScreen = listOf(GoodPropsType.brand);
export const MaterialScreen = listOf(GoodPropsType.material);
export const StyleScreen = listOf(GoodPropsType.style);

export const UnitEditScreen = editorOf(GoodPropsType.unit);
export const EditBrandScreen = editorOf(GoodPropsType.brand);
export const EditMaterialScreen = editorOf(GoodPropsType.material);
export const EditStyleScreen = editorOf(GoodPropsType.style);
