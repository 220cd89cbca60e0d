import { StackActions } from '@react-navigation/native';
import { getMainStackState } from './getMainStackState';
import { navigationRef } from './navigationRef';

/** Closes all screens above the home page, also when called deep inside another stack. */
export function returnHome() {
  const target = getMainStackState()?.key;
  if (target) navigationRef.dispatch({ ...StackActions.popToTop(), target });
  else navigationRef.popToTop();
}
