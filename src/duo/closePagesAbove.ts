import { CommonActions } from '@react-navigation/native';
import type { ScreenProps } from '../navigation/ScreenProps';
import { hasUnsavedWork } from './DuoContextDraft';

/**
 * Returns to a page, whatever has been opened from it or beside it. What is half typed there stays: it
 * would refuse to close, and keep the others open with it. So does the page with the key `kept`.
 */
export function closePagesAbove(
  navigation: Pick<ScreenProps['navigation'], 'dispatch'>,
  routeKey: string,
  kept?: string,
) {
  navigation.dispatch((state) => {
    const own = state.routes.findIndex(({ key }) => key === routeKey);
    const routes = state.routes.filter(
      ({ key }, index) => index <= own || key === kept || hasUnsavedWork(key),
    );
    const reset = CommonActions.reset({ ...state, routes, index: routes.length - 1 });
    return { ...reset, target: state.key };
  });
}
