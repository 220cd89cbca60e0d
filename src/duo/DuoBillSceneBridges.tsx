import { type ReactNode, useEffect, useRef } from 'react';
import { routeRegistry } from '../navigation/routeRegistry';
import type { ScreenProps } from '../navigation/ScreenProps';
import { isDuoNavigatorCapableAtLaunch } from './isDuoNavigatorCapableAtLaunch';
import { useDuoDisplay } from './useDuoDisplay';

type Navigation = ScreenProps['navigation'];
type Route = ScreenProps['route'];

interface EditorBridgeProps {
  navigation: Navigation;
  route: Route;
  /** The bill is loaded, and what is picked can go onto it. */
  ready: boolean;
  onOpenGoods: () => void;
}

/**
 * Opens the goods beside a bill that has half of a wide window for itself. `SaleBillEditor` shows how a
 * kind of bill joins in:
 *
 * 1. The routes get their roles: `bill_editor`, `bill_picker`, `settlement`, `success`.
 * 2. The editor stands on a `BillEditorPage` with `ready={editor.duoBillSceneReady}`. Every
 *    `BillEditorSession` has that from a `createDuoBillSceneLoadTracker`, also for the next bill.
 * 3. "Done" in a picker goes back only if `tryCompleteDuoSceneSelection` is false. What is ticked lies in
 *    the bill's own store, so it ends with its bill. Other pages on which something is entered for it call
 *    `useEntryPage`. Whoever pays the bill or puts it aside takes all of it first (`takePickedGoods`).
 * 4. The page that saves, editor or payment, does it through `saveOnce`, and moves on only while its
 *    `mayMoveOn()` holds.
 * 5. A result page other than `BillSuccessScreen` stands inside `DuoBillSceneSuccessActions`, and leads on
 *    by `startNextBill` and `returnFromBill`.
 */
export function DuoBillSceneEditorBridge(props: EditorBridgeProps) {
  const { navigation, route, ready, onOpenGoods } = props;
  const { isInner } = useDuoDisplay();
  const open = useRef(onOpenGoods);
  open.current = onOpenGoods;

  useEffect(() => {
    if (!isInner || !ready) return;
    function openBeside() {
      const { routes } = navigation.getState();
      const above = routes.slice(routes.findIndex(({ key }) => key === route.key) + 1);
      // A line that is open again after a start covers the bill alone.
      if (!above.some(({ name }) => routeRegistry[name]?.role)) open.current();
    }
    openBeside();
    return navigation.addListener('focus', openBeside);
  }, [navigation, route.key, isInner, ready]);
  return null;
}

/** Whether the picker stands beside its bill. There it stays: it has nowhere to go back to. */
export const tryCompleteDuoSceneSelection = (navigation: Navigation) =>
  isDuoNavigatorCapableAtLaunch && !navigation.canGoBack();

/** The same answer for a page that shows it: in a window that becomes narrower the picker covers its bill. */
export function useStandsBesideBill(navigation: Navigation) {
  return useDuoDisplay().isInner && !navigation.canGoBack();
}

export interface SuccessActions {
  /**
   * Lets an action run only for the bill in front, and not a second time while it is still running.
   * Others needn't wait for it: a slow printer holds up no queue.
   */
  guard(name: string, action: () => unknown): () => Promise<void>;
}

interface SuccessActionsProps {
  navigation: Navigation;
  children: (actions: SuccessActions) => ReactNode;
}

/** Stands around what the page after a save offers. */
export function DuoBillSceneSuccessActions({ navigation, children }: SuccessActionsProps) {
  const running = useRef(new Set<string>());
  return children({
    guard: (name, action) => async () => {
      if (running.current.has(name) || !navigation.isFocused()) return;
      running.current.add(name);
      try {
        await action();
      } finally {
        running.current.delete(name);
      }
    },
  });
}
