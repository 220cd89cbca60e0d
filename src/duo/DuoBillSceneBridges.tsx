import { type ReactNode, useEffect, useRef } from 'react';
import type { ScreenProps } from '../navigation/ScreenProps';
import { isDuoNavigatorCapableAtLaunch } from './isDuoNavigatorCapableAtLaunch';
import { useDuoDisplay } from './useDuoDisplay';

type Navigation = ScreenProps['navigation'];
type Route = ScreenProps['route'];

interface SceneProps {
  navigation: Navigation;
  route: Route;
}

interface EditorBridgeProps extends SceneProps {
  store: object;
  /** The bill and all that its editor shows are loaded. */
  ready: boolean;
  /** Starts a new bill and resolves when it is ready. */
  onBeginNewBill: () => Promise<void> | undefined;
  onOpenGoods: () => void;
  readOnlyPreview?: boolean;
}

/** Editors whose goods picker has been opened for the present bill. */
const withGoods = new Set<string>();

/** Opens the goods beside a bill that is ready, once for each bill. */
export function DuoBillSceneEditorBridge(props: EditorBridgeProps) {
  const { navigation, route, ready, onOpenGoods } = props;
  const { isInner } = useDuoDisplay();
  const open = useRef(onOpenGoods);
  open.current = onOpenGoods;

  useEffect(() => {
    if (!isInner || !ready) return;
    function openOnce() {
      const isAlone = navigation.getState().routes.at(-1)?.key === route.key;
      if (!isAlone || withGoods.has(route.key)) return;
      withGoods.add(route.key);
      open.current();
    }
    openOnce();
    return navigation.addListener('focus', openOnce);
  }, [navigation, route.key, isInner, ready]);
  return null;
}

interface SelectionBridgeProps extends SceneProps {
  pickerStore: object;
  editStore: object;
  factory?: unknown;
  storeClass?: unknown;
  isWr?: boolean;
}

/** Leads what is picked to the bill for which the picker was opened. */
export function DuoBillSceneSelectionBridge(_props: SelectionBridgeProps) {
  return null;
}

interface SuccessBridgeProps extends SceneProps {
  /** Where the result page returns to. */
  target: { name: string; params?: object; key?: string };
  readOnlyPreview?: boolean;
}

export function DuoBillSceneSuccessBridge(_props: SuccessBridgeProps) {
  return null;
}

interface SuccessActions {
  enabled: boolean;
  /** Both answer whether the panes took over; if not, the page goes its own way. */
  done(): boolean;
  home(): boolean;
  /** Keeps a button from acting for a bill that is no longer in front. */
  guard<Handler>(handler: Handler): Handler;
}

interface SuccessActionsProps extends SceneProps {
  store: object;
  getStore: () => object;
  children: (actions: SuccessActions) => ReactNode;
}

const phoneActions: SuccessActions = {
  enabled: true,
  done: () => false,
  home: () => false,
  guard: (handler) => handler,
};

export function DuoBillSceneSuccessActions({ children }: SuccessActionsProps) {
  return children(phoneActions);
}

/** These answer whether the panes have taken the user on; a phone screen then goes its own way. */
export function tryCompleteDuoSceneSelection(navigation: Navigation, _route: Route) {
  // Beside its bill the picker stays: it has nowhere to go back to.
  return isDuoNavigatorCapableAtLaunch && !navigation.canGoBack();
}

export function tryFinishDuoSceneSuccess(_navigation: Navigation, _route: Route) {
  return false;
}

export function tryGoDuoSceneHome(_navigation: Navigation, _route: Route, _snapshot?: object) {
  return false;
}

interface ExitOptions {
  canOpenDefaultList?: boolean;
  subtype?: unknown;
}

export function tryFinishDuoCompletedEditor(
  _navigation: Navigation,
  _route: Route,
  _store: object,
  _options: ExitOptions,
) {
  return false;
}

export function resetDuoSceneForNewBill(_navigation: Navigation, { params }: Route) {
  return withGoods.delete(params?.duoBillEditorRouteKey);
}
