/*
 * Shows the routes of a `TabRouter` in a `TabView`, with the application's own bar for the titles.
 * A press in the bar and a change of index in the `TabView` both end in the same request, which
 * jumps at once or leaves the decision to `beforeTabChange`. The index on show is read from the
 * router's state, so a change that nobody commits leaves the present tab in place.
 */
import {
  createNavigatorFactory,
  type DefaultNavigatorOptions,
  type NavigationHelpers,
  type NavigationProp,
  type ParamListBase,
  type TabActionHelpers,
  TabActions,
  type TabNavigationState,
  TabRouter,
  type TabRouterOptions,
  useNavigationBuilder,
} from '@react-navigation/native';
import { TabView } from 'react-native-tab-view';
import { clipped } from '../platform/clipped';
import { turnsSideways } from '../platform/turnsSideways';
import { pageLayout } from './pageLayout';
import { type NavAction, VxNavTabBar, type VxTabBarOptions } from './VxNavTabBar';

type State = TabNavigationState<ParamListBase>;
type NoEvents = Record<string, never>;

interface VxTabOptions {
  title?: string;
  leftNavActions?: NavAction[];
  rightNavActions?: NavAction[];
}

export interface TabChange {
  index: number;
  state: State;
  navigation: NavigationHelpers<ParamListBase>;
  /** Changes the tab now, unless something else has changed it since. */
  commit(): void;
}

interface ViewOptions {
  tabBarOptions?: VxTabBarOptions;
  /** Builds a page when it is first shown. */
  lazy?: boolean;
  swipeEnabled?: boolean;
  animationEnabled?: boolean;
  /** Asked before every change; it may commit at once, later or never. */
  beforeTabChange?: (change: TabChange) => void;
}

type Props = ViewOptions &
  TabRouterOptions &
  DefaultNavigatorOptions<
    ParamListBase,
    string | undefined,
    State,
    VxTabOptions,
    NoEvents,
    NavigationProp<ParamListBase>
  >;

function VxTabNavigator(props: Props) {
  const { tabBarOptions, lazy, swipeEnabled = true, animationEnabled, beforeTabChange } = props;
  // The way back leaves the screen, whichever of its pages is shown.
  const { initialRouteName, children, screenOptions, backBehavior = 'none' } = props;
  // The router's options are passed by name, which keeps the view's own props out of them. Another
  // navigator option takes effect only once it is added here and above.
  const { state, navigation, descriptors, NavigationContent } = useNavigationBuilder<
    State,
    TabRouterOptions,
    TabActionHelpers<ParamListBase>,
    VxTabOptions,
    NoEvents
  >(TabRouter, {
    initialRouteName,
    children,
    screenOptions,
    backBehavior,
    screenLayout: pageLayout,
  });

  // An index without a route and the index already in front are ignored, so `beforeTabChange`
  // hears of real changes only.
  function requestTab(index: number) {
    const route = state.routes[index];
    if (!route || index === state.index) return;
    // The target binds the jump to this navigator's state. Without it another navigator could take
    // the action, for instance when `commit` runs late.
    const jump = () => navigation.dispatch({ ...TabActions.jumpTo(route.name), target: state.key });
    if (!beforeTabChange) return jump();
    // States are compared by identity, since the router makes a new object for each change. Say
    // tab 2 is asked for at tab 0, and the user goes to tab 1 before the answer comes: the state
    // is another one by then, and the late commit does nothing. A second call after a commit that
    // went through is dropped in the same way.
    const commit = () => {
      if (navigation.getState() === state) jump();
    };
    beforeTabChange({ index, state, navigation, commit });
  }

  // These come from the options of the page in front, so the actions in the bar change along with
  // the tab.
  const { leftNavActions, rightNavActions } = descriptors[state.routes[state.index].key].options;
  return (
    <NavigationContent>
      <TabView
        style={[clipped, turnsSideways]}
        navigationState={state}
        onIndexChange={requestTab}
        renderScene={({ route }) => descriptors[route.key].render()}
        renderTabBar={() => (
          <VxNavTabBar
            {...tabBarOptions}
            tabs={state.routes.map(({ key, name }) => ({
              key,
              title: descriptors[key].options.title ?? name,
            }))}
            activeIndex={state.index}
            onSelect={requestTab}
            leftNavActions={leftNavActions}
            rightNavActions={rightNavActions}
          />
        )}
        lazy={lazy}
        // A finger can't be held back until a change is allowed.
        swipeEnabled={swipeEnabled && !beforeTabChange}
        animationEnabled={animationEnabled && !beforeTabChange}
      />
    </NavigationContent>
  );
}

/** Pages side by side, whose titles stand in the screen's header. */
export const createVxTabNavigator = () => createNavigatorFactory(VxTabNavigator)();
