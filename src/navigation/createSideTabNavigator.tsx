/*
 * Builds a tab navigator out of plain views, with the library's `TabRouter` keeping the tab state.
 * The navigator hands state, navigation and descriptors to a view that draws the bar first and
 * then the pages shown so far. The bar gets the same three props, so it can switch pages through
 * `navigation`; the new state comes back with the next render.
 */
import {
  createNavigatorFactory,
  type DefaultNavigatorOptions,
  type Descriptor,
  type NavigationHelpers,
  type NavigationProp,
  type ParamListBase,
  type RouteProp,
  type TabActionHelpers,
  type TabNavigationState,
  TabRouter,
  type TabRouterOptions,
  useNavigationBuilder,
} from '@react-navigation/native';
import { type ComponentType, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { pageLayout } from './pageLayout';

type State = TabNavigationState<ParamListBase>;

interface SideTabOptions {
  title?: string;
}

export interface SideTabBarProps {
  state: State;
  navigation: NavigationHelpers<ParamListBase> & TabActionHelpers<ParamListBase>;
  descriptors: Record<
    string,
    Descriptor<SideTabOptions, NavigationProp<ParamListBase>, RouteProp<ParamListBase>>
  >;
}

interface ViewOptions {
  /** Stands above the pages. */
  tabBar?: ComponentType<SideTabBarProps>;
}

type Props = ViewOptions &
  TabRouterOptions &
  DefaultNavigatorOptions<
    ParamListBase,
    string | undefined,
    State,
    SideTabOptions,
    Record<string, never>,
    NavigationProp<ParamListBase>
  >;

function SideTabNavigator({ tabBar, ...options }: Props) {
  // `screenLayout` stands after the spread, so `pageLayout` wins over a layout that the caller
  // gives.
  const { state, navigation, descriptors, NavigationContent } = useNavigationBuilder<
    State,
    TabRouterOptions,
    TabActionHelpers<ParamListBase>,
    SideTabOptions,
    Record<string, never>
  >(TabRouter, { ...options, screenLayout: pageLayout });
  return (
    <NavigationContent>
      <SideTabView
        tabBar={tabBar}
        state={state}
        navigation={navigation}
        descriptors={descriptors as SideTabBarProps['descriptors']}
      />
    </NavigationContent>
  );
}

/** A page is built when it is first shown and keeps its state while another one is in front. */
function SideTabView({ tabBar: TabBar, ...props }: ViewOptions & SideTabBarProps) {
  const { state, descriptors } = props;
  const focusedKey = state.routes[state.index].key;
  const [shownKeys, setShownKeys] = useState([focusedKey]);
  // Setting state while rendering makes React render again before it draws the children, and the
  // `includes` check ends this after one round. With `[a]` shown and the focus moving to b, the
  // list becomes `[a, b]`: a stays mounted and is only hidden. Keys are never taken out; one whose
  // route is gone is passed over, since the pages are drawn from `state.routes`.
  if (!shownKeys.includes(focusedKey)) setShownKeys([...shownKeys, focusedKey]);

  return (
    <View style={styles.fill}>
      {TabBar && <TabBar {...props} />}
      {state.routes
        .filter(({ key }) => shownKeys.includes(key))
        .map(({ key }) => (
          <View key={key} style={key === focusedKey ? styles.fill : styles.hidden}>
            {descriptors[key].render()}
          </View>
        ))}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  hidden: { display: 'none' },
});

/** Pages side by side, of which one is shown. */
export const createSideTabNavigator = () => createNavigatorFactory(SideTabNavigator)();
