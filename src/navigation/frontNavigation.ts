import { CommonActions, type NavigationAction } from '@react-navigation/native';
import { getMainStackState } from './getMainStackState';
import { navigationRef } from './navigationRef';
import type { ScreenProps } from './ScreenProps';

function dispatch(action: NavigationAction) {
  const source = getMainStackState()?.routes.at(-1)?.key;
  navigationRef.dispatch({ source, isFromOutside: true, ...action } as NavigationAction);
}

/** For what stands beside the pages: it opens screens as the page in front would. */
export const frontNavigation = {
  dispatch,
  navigate: (name: string, params?: object) => dispatch(CommonActions.navigate(name, params)),
  goBack: () => dispatch(CommonActions.goBack()),
  getState: getMainStackState,
  isFocused: () => true,
} as unknown as ScreenProps['navigation'];
