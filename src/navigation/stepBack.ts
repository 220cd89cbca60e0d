import { CommonActions } from '@react-navigation/native';
import { nextBackOf } from './backSteps';
import { navigationRef } from './navigationRef';

/** Leaves what was opened last, as the device's back key does. Tells whether there was anything to leave. */
export function stepBack({ current, dispatch } = navigationRef): boolean {
  // A page beside it is in focus, too: the step would be taken there, if it had one of its own.
  const target = nextBackOf(current?.getRootState());
  if (target) dispatch({ ...CommonActions.goBack(), target });
  return Boolean(target);
}
