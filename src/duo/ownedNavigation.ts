import { captureSession } from '../core/loading/captureSession';
import { navigationRef } from '../navigation/navigationRef';
import type { ScreenProps } from '../navigation/ScreenProps';

type Navigation = ScreenProps['navigation'];

const frontKey = () => navigationRef.getActiveRoute(navigationRef.current?.getRootState())?.key;

/**
 * For what waits on its way to a page, for an answer of the server, a photo or a choice: it opens the
 * page only if the user is still where he began, in the same login and shop.
 */
export function ownedNavigation(navigation: Navigation) {
  const isSameSession = captureSession();
  const front = frontKey();
  const isCurrent = () => isSameSession() && frontKey() === front;
  type Open = (name: string, params?: object) => void;
  const whileCurrent =
    (open: Open): Open =>
    (...args) => {
      if (isCurrent()) open(...args);
    };
  return {
    ...navigation,
    isCurrent,
    navigate: whileCurrent(navigation.navigate),
    push: whileCurrent(navigation.push),
    replace: whileCurrent(navigation.replace),
  } as Navigation & { isCurrent: typeof isCurrent };
}
