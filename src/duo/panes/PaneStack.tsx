/*
 * Draws one stack history as up to two pages side by side, with sheets and full-window pages laid
 * over them. The navigation builder supplies state and descriptors, resolvePanes works out the
 * places, shownOf keeps what is in sight, and usePaneMotion adds pages still coming or going. The
 * resulting map of pages is laid out in the frames of useFrames. A ref gives the router callbacks
 * the live split flag and the key touched last, while PaneFocus is updated in an effect after each
 * change.
 */
import {
  createNavigatorFactory,
  NavigationContext,
  type ParamListBase,
  type StackActionHelpers,
  StackActions,
  type TypedNavigator,
  useNavigationBuilder,
} from '@react-navigation/native';
import type {
  StackNavigationEventMap,
  StackNavigationOptions,
  StackNavigatorProps,
  StackTypeBag,
} from '@react-navigation/stack';
import { type ReactNode, useContext, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  DuoMeasuredLayoutContext,
  type MeasuredLayout,
  useLayout,
} from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import type { AppStackOptions } from '../../navigation/createAppStack';
import { pageLayout } from '../../navigation/pageLayout';
import { pageTurns } from '../../navigation/pageTurns';
import { routeRegistry } from '../../navigation/routeRegistry';
import { clipped } from '../../platform/clipped';
import { device } from '../../platform/device';
import { outOfReach } from '../../platform/outOfReach';
import { type DuoDisplay, duoDisplayOf, RAIL_WIDTH, useDuoDisplay } from '../useDuoDisplay';
import { PaneFocusContext } from './inPane';
import { MovingPage, type PageSwipe } from './MovingPage';
import { PaneFocus } from './PaneFocus';
import { PaneRouter, type PaneRouterOptions, type PaneState } from './PaneRouter';
import { pagesOver, shownOf } from './pagesOver';
import { hostsOf, type RoleOf, resolvePanes, routesInUse } from './resolvePanes';
import { usePaneMotion } from './usePaneMotion';

type Props = StackNavigatorProps &
  AppStackOptions & {
    /** Stands beside the pages of the main stack. */
    renderRail?(pageKey: string): ReactNode;
  };

/** One history, of which two pages are in sight. All others stay as they are and come back so. */
export function PaneStack(props: Props) {
  const { initialRouteName, children, screenOptions, businessRouteNames, renderRail } = props;
  const display = useStackDisplay(Boolean(renderRail));
  // Held in state so that its identity stays the same and the focus effect doesn't run on each
  // render. The business names are those of the first render, and they win over the registry.
  const [roleOf] = useState<RoleOf>(
    () => (name: string) =>
      businessRouteNames?.has(name) ? 'business_list' : routeRegistry[name]?.role,
  );
  const current = useRef({ isSplit: display.isInner, touched: undefined as string | undefined });
  // Set before the builder runs, so a router call made in this very render already sees the new
  // width.
  current.current.isSplit = display.isInner;

  const { state, descriptors, navigation, render } = useNavigationBuilder<
    PaneState,
    PaneRouterOptions,
    StackActionHelpers<ParamListBase>,
    StackNavigationOptions,
    StackNavigationEventMap
  >(PaneRouter as never, {
    initialRouteName,
    children,
    screenOptions,
    screenLayout: pageLayout,
    roleOf,
    // The builder creates its router once, with the options of the first render, so it gets
    // functions that read the ref instead of values that would stay as they were.
    isSplit: () => current.current.isSplit,
    getTouched: () => current.current.touched,
    // The router can call this from getStateForRouteFocus, while it is still computing a state.
    // The microtask puts the pop after that.
    onReturn: (source) =>
      queueMicrotask(() => {
        const target = navigation.getState().key;
        navigation.dispatch({ ...StackActions.pop(), source, target });
      }),
  });

  const getPanes = () => resolvePanes(navigation.getState(), current.current.isSplit, roleOf);
  // One PaneFocus lasts as long as the stack. Its second function is true for a goods picker
  // beside its bill: in `B | G` left[0] is B, the page itself, because sheets come after it in the
  // list.
  const [focus] = useState(() => {
    const roleOfKey = (key?: string) =>
      roleOf(navigation.getState().routes.find((route) => route.key === key)?.name ?? '');
    return new PaneFocus(
      () => routesInUse(getPanes()),
      (key) => roleOfKey(key) === 'bill_picker' && roleOfKey(getPanes().left[0]) === 'bill_editor',
    );
  });
  useFocusEvents(focus, state, display.isInner, roleOf);

  const styles = withPropsStyles(useTheme(), getStyles);
  const { frames, padding, insets } = useFrames(display);
  const panes = resolvePanes(state, display.isInner, roleOf);
  const inUse = routesInUse(panes);
  const isCovered = panes.window.length > 0;
  const isTransparent = (key: string) =>
    descriptors[key].options.presentation === 'transparentModal';
  const shown = shownOf(state, display.isInner, roleOf, isTransparent);
  const { arriving, beneath, keys, uncover, cover } = usePaneMotion(shown);

  // A closed route has no descriptor to render, so its last element and frame are taken from here
  // while it moves out.
  const drawn = useRef<ReadonlyMap<string, DrawnPage>>(new Map());
  const pages = new Map<string, DrawnPage>();
  for (const key of keys) {
    const page = descriptors[key];
    const closed = drawn.current.get(key);
    // A page that has just been covered has no place of its own and keeps the one in `beneath`.
    // One found in neither map is still mounted, in a default frame, and hidden by the covered
    // style.
    const place = shown.places.get(key) ?? beneath.get(key);
    if (page) {
      pages.set(key, {
        frame: frames[place ?? (display.isInner ? 'left' : 'over')],
        isTransparent: isTransparent(key),
        endsAtOnce: endingRoles.includes(roleOf(page.route.name)),
        cardStyle: page.options.cardStyle as ViewStyle,
        content: page.render(),
      });
    } else if (closed && !closed.endsAtOnce) pages.set(key, closed);
  }
  // Stored after the commit, because usePaneMotion may set state while rendering, and React then
  // discards that render's output.
  useEffect(() => {
    drawn.current = pages;
  });

  const { left: windowLeft = 0 } = useLayout();
  /** The newest page can be pushed off the one that it lies over. */
  function swipeOf(key: string): PageSwipe | undefined {
    const { gestureEnabled = device.os === 'ios' } = descriptors[key]?.options ?? {};
    if (!gestureEnabled || key !== state.routes[state.index].key || isTransparent(key)) return;
    const routes = state.routes.slice(0, -1);
    // Tries out the stack without its last route. In a split `H L D` no swipe is offered, because
    // L would move from the left to the right. With a sheet t opened from L on top, L stays on the
    // left and t can be pushed off it.
    const lower = { ...state, routes, index: routes.length - 1 };
    const uncovered = routes.length && shownOf(lower, display.isInner, roleOf, isTransparent);
    if (!uncovered || !pagesOver(uncovered, shown).includes(key)) return;
    return {
      left: windowLeft + (pages.get(key)?.frame.left ?? 0),
      // Puts the lower pages into `beneath`, which gives them their frames and lifts `display:
      // none` while the finger uncovers them.
      onStart: () => uncover(uncovered.places),
      onCancel: cover,
      // A screen can prevent its own removal, so the answer is read from the state after the
      // dispatch: true only once the key is gone.
      close() {
        navigation.dispatch({ ...StackActions.pop(), source: key, target: state.key });
        return navigation.getState().routes.every((route) => route.key !== key);
      },
    };
  }

  return render(
    <PaneFocusContext value={focus}>
      <View style={[styles.stack, padding]}>
        <SafeAreaInsetsContext value={insets}>
          {display.railWidth > 0 && renderRail ? (
            <View
              style={styles.rail}
              aria-hidden={isCovered}
              {...outOfReach(isCovered)}
              importantForAccessibility={isCovered ? 'no-hide-descendants' : 'auto'}
            >
              {renderRail(state.routes[state.index].key)}
            </View>
          ) : null}
          {[...pages].map(([key, { frame, isTransparent, cardStyle, content }]) => {
            const place = shown.places.get(key);
            const isInUse = inUse.includes(key);
            const isClosed = !descriptors[key];
            return (
              <View
                key={key}
                testID={place}
                style={[
                  styles.page,
                  { left: frame.left, width: frame.width },
                  frame === frames.right && styles.right,
                  place === 'left' && panes.isLocked && styles.locked,
                  !place && !isClosed && !beneath.has(key) && styles.covered,
                ]}
                pointerEvents={isInUse ? 'auto' : 'none'}
                aria-hidden={!isInUse}
                {...outOfReach(!isInUse)}
                importantForAccessibility={isInUse ? 'auto' : 'no-hide-descendants'}
                onStartShouldSetResponderCapture={() => {
                  // Noted in the capture phase, before a child gets the touch. Returning false
                  // below leaves the touch to that child.
                  current.current.touched = key;
                  // Who chooses something for a page is at work on that page.
                  pageTurns.touch(hostsOf(state, roleOf).get(key) ?? key);
                  pageTurns.touch(key);
                  return false;
                }}
              >
                <MovingPage
                  motion={isClosed ? 'leaving' : arriving.includes(key) ? 'arriving' : undefined}
                  isTransparent={isTransparent}
                  width={frame.width}
                  swipe={swipeOf(key)}
                  style={[!isTransparent && styles.opaque, cardStyle]}
                >
                  <DuoMeasuredLayoutContext value={frame}>{content}</DuoMeasuredLayoutContext>
                </MovingPage>
              </View>
            );
          })}
        </SafeAreaInsetsContext>
      </View>
    </PaneFocusContext>,
  );
}

/** On a closed bill, payment or camera nothing may be scanned or paid any more, not even for a moment. */
const endingRoles: ReturnType<RoleOf>[] = [
  'bill_editor',
  'bill_picker',
  'native_fullscreen',
  'settlement',
  'success',
];

interface DrawnPage {
  frame: MeasuredLayout & { left: number };
  isTransparent: boolean;
  /**
   * Settled while the route still has a name, as the key of a closed one no longer leads to a
   * role.
   */
  endsAtOnce: boolean;
  cardStyle: ViewStyle;
  content: ReactNode;
}

/** After every change the screens hear whether it is their turn. */
function useFocusEvents(focus: PaneFocus, state: PaneState, isSplit: boolean, roleOf: RoleOf) {
  const former = useRef(state);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another width changes what is in use
  useEffect(() => {
    // Sources and hosts come from the former state, as the new one has lost the closed routes. In
    // `H L t D/t`, closing D passes on L: t opened D, and t lies over L. A change of width alone
    // passes an empty list.
    const { routes, duoRouteSourceKeys = {} } = former.current;
    const hosts = hostsOf(former.current, roleOf);
    const closed = routes.filter(({ key }) => !state.routes.some((route) => route.key === key));
    former.current = state;
    focus.update(closed.map(({ key }) => hosts.get(duoRouteSourceKeys[key])));
  }, [focus, state, isSplit, roleOf]);

  // The navigation around this stack, undefined at the root, where there is nothing to listen to.
  const parent = useContext(NavigationContext);
  useEffect(() => {
    const stopFocus = parent?.addListener('focus', () => focus.emitToAll('focus'));
    const stopBlur = parent?.addListener('blur', () => focus.emitToAll('blur'));
    return () => {
      stopFocus?.();
      stopBlur?.();
    };
  }, [focus, parent]);
}

/** The rail stands beside the main stack only. Any other has the room of the page that it is in. */
function useStackDisplay(hasRail: boolean): DuoDisplay {
  const display = useDuoDisplay();
  const { width } = useLayout();
  // The rail's width is added before the display is judged, so a stack without a rail is measured
  // as if one stood beside it. With railWidth at 0 its pages still share the full width.
  return hasRail ? display : { ...duoDisplayOf(width + RAIL_WIDTH), railWidth: 0 };
}

const noInsets = { top: 0, left: 0, right: 0 };

/** The rooms of the pages. Beside a rail the stack itself keeps clear of the window's edges. */
function useFrames({ isDuo, railWidth }: DuoDisplay) {
  const window = useLayout();
  const device = useSafeAreaInsets();
  const { bottom } = device;
  // On a duo display the top and side insets come off the rooms and are zero for the pages, while
  // the bottom one is passed on. Elsewhere the pages get the device's insets unchanged.
  const { top, left, right } = isDuo ? device : noInsets;
  // Keeps each frame the same object until a size or inset changes: frames serve as context values
  // and are compared by identity for the right-hand border.
  return useMemo(() => {
    const height = window.height - top;
    const all = window.width - left - right;
    const width = all - railWidth;
    // An odd point goes to the right. With 925 in all and a rail of 80, 845 are shared: left runs
    // from 80 to 502, right from 502 to 925.
    const half = Math.floor(width / 2);
    return {
      insets: isDuo ? { ...noInsets, bottom } : device,
      padding: { paddingTop: top, paddingLeft: left, paddingRight: right },
      frames: {
        left: { left: railWidth, width: half, height },
        right: { left: railWidth + half, width: width - half, height },
        over: { left: railWidth, width, height },
        window: { left: 0, width: all, height },
      },
    };
  }, [window.width, window.height, isDuo, device, bottom, top, left, right, railWidth]);
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    stack: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    rail: { position: 'absolute', top: 0, bottom: 0, left: 0, width: RAIL_WIDTH },
    page: { position: 'absolute', top: 0, bottom: 0, ...clipped },
    opaque: { backgroundColor: colors.qk_primaryBackgroundColor },
    right: {
      borderLeftWidth: StyleSheet.hairlineWidth,
      borderLeftColor: colors.qk_primaryBorderColor,
    },
    locked: { opacity: 0.5 },
    covered: { display: 'none' },
  });
}

interface PaneStackTypeBag extends Omit<StackTypeBag, 'Navigator'> {
  Navigator: typeof PaneStack;
}

export function createPaneStack(): TypedNavigator<PaneStackTypeBag> {
  return createNavigatorFactory(PaneStack)() as never;
}
