import { StackActions } from '@react-navigation/native';
import { navigationRef } from './navigationRef';

/** Closes all screens above the home page, also when called deep inside another stack. */
export function returnHome() {
  const drawer = navigationRef.current?.getRootState()?.routes.at(-1)?.state;
  const mainStack = drawer?.routes[0]?.state;
  if (mainStack?.key) navigationRef.dispatch({ ...StackActions.popToTop(), target: mainStack.key });
  else navigationRef.popToTop();
}
