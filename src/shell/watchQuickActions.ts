import { autorun, reaction, when } from 'mobx';
import type { ConnectIds } from '../chain/links/InviteConnectStore';
import { readOwnedWidgetConnect } from '../chain/links/readOwnedWidgetConnect';
import { Toast } from '../components/popup/Toast';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { WidgetActionSvc } from '../core/WidgetActionSvc';
import { getMainStackState } from '../navigation/getMainStackState';
import { navigationRef } from '../navigation/navigationRef';
import { homeWidgets } from '../platform/homeWidgets';
import { quickActions } from '../platform/quickActions';
import { linksWidget, offeredActions } from './offeredActions';

const WIDGETS_DELAY_MS = 1000;

const isInShop = () => stores.commonStore.screenInit;

const navigation = {
  navigate: navigationRef.navigate,
  dispatch: navigationRef.dispatch,
  getState: getMainStackState,
};

/** Does what was chosen at the application's icon, once the user is in a shop. */
export function watchQuickActions() {
  const stopOffering = when(isInShop, () => quickActions.offer(offeredActions()));
  let stopWaiting = () => {};
  const stopListening = quickActions.subscribe((type) => {
    stopWaiting();
    stopWaiting = when(isInShop, async () => {
      const { dealQuickAction } = await import('./dealQuickAction');
      dealQuickAction({ type }, navigation);
    });
  });
  return () => {
    stopOffering();
    stopListening();
    stopWaiting();
  };
}

/** Widgets speak the application's language, which changes once or twice while it starts. */
export const watchWidgets = () =>
  autorun(() => homeWidgets.show(linksWidget()), { delay: WIDGETS_DELAY_MS });

async function openConnectLink(ids?: ConnectIds) {
  if (!ids) return Toast.show(t('codeNotKnown'));
  const { connectUpstream } = await import('../chain/links/connectUpstream');
  await connectUpstream(ids);
}

/** Follows the links that open the application. What was asked for in a session ends with it. */
export function watchLinks() {
  const stopListening = WidgetActionSvc.start();
  const stopWatching = reaction(isInShop, async (isOpen) => {
    if (!isOpen) {
      WidgetActionSvc.handler = undefined;
      WidgetActionSvc.cacheAction = undefined;
      return;
    }
    const { dealQuickAction } = await import('./dealQuickAction');
    if (!isInShop()) return;
    WidgetActionSvc.handler = (action) => {
      const link = readOwnedWidgetConnect(action);
      if (link) openConnectLink(link.params);
      if (action.type === 'action') dealQuickAction({ type: action.target }, navigation);
      return Boolean(link) || action.type === 'action';
    };
  });
  return () => {
    stopListening();
    stopWatching();
  };
}
