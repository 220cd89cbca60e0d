import type { ScreenProps } from '../../navigation/ScreenProps';

/** Editors that a shop may use in the place of the usual ones. */
const secondLayouts: Record<string, string> = { SaleBillEditor: 'SaleBillEditorV2' };

/** The editor to return to: the one from which the user came, in whichever layout. */
export function editorInUse(
  route: string,
  navigation: Pick<ScreenProps['navigation'], 'getState'>,
) {
  const second = secondLayouts[route];
  return navigation.getState().routes.some(({ name }) => name === second) ? second : route;
}
