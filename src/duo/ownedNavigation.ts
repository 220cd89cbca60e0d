import { PopupHost } from '../components/popup/PopupHost';
import { captureSession } from '../core/loading/captureSession';
import { navigationRef } from '../navigation/navigationRef';
import type { ScreenProps } from '../navigation/ScreenProps';

type Navigation = ScreenProps['navigation'];

interface Options {
  /** Nor while a pop-up is open, or when one was since: the user has begun something else. */
  unlessCovered?: boolean;
}

const frontKey = () => navigationRef.getActiveRoute(navigationRef.current?.getRootState())?.key;

/**
 * For what waits on its way to a page, for an answer of the server, a photo or a choice: it opens the
 * page only if the user is still where he began, in the same login and shop.
 */
export function ownedNavigation(navigation: Navigation, { unlessCovered }: Options = {}) {
  const isSameSession = captureSession();
  const front = frontKey();
  const popups = PopupHost.count();
  const isClear = () => {
    const { open, shown } = PopupHost.count();
    return !unlessCovered || (!open && shown === popups.shown);
  };
  const isCurrent = () => isSameSession() && frontKey() === front && isClear();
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
