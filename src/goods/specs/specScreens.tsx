import type { ScreenProps } from '../../navigation/ScreenProps';
import { ColorSizeScreen } from './ColorSizeScreen';
import { EditGroupScreen } from './EditGroupScreen';
import type { SpecKind } from './specKinds';

const listOf = (kind: SpecKind) => (props: ScreenProps) => (
  <ColorSizeScreen {...props} kind={kind} />
);

const groupEditorOf = (kind: SpecKind) => (props: ScreenProps) => (
  <EditGroupScreen {...props} kind={kind} />
);

export const ColorScreen = listOf('color');
export const SizeScreen = listOf('size');
export const EditColorGroupScreen = groupEditorOf('color');
export const EditSizeGroupScreen = groupEditorOf('size');
