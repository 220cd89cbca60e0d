/*
 * Starts the business side when it is mounted and puts its stack of screens into a drawer, with
 * the shop's menu behind. While this screen is mounted, `commonStore.screenInit` is true. The menu
 * follows the drawer's status: opening it sends an event and claims the back button, closing it
 * gives the button back and puts the content out of reach.
 */
import {
  createDrawerNavigator,
  type DrawerContentComponentProps,
  useDrawerStatus,
} from '@react-navigation/drawer';
import { getFocusedRouteNameFromRoute } from '@react-navigation/native';
import { action } from 'mobx';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { backPress } from '../platform/backPress';
import { outOfReach } from '../platform/outOfReach';
import { ErrorBoundary } from './ErrorBoundary';
import { ErrorPage } from './ErrorPage';
import { MainStack } from './MainStack';
import { routesOf } from './routeRegistry';

/**
 * Created once, outside the component: a new navigator on each render would mount all screens
 * afresh.
 */
const Drawer = createDrawerNavigator();

/** The business side: all its screens, and the shop's menu behind them. */
export function DrawerScreen() {
  useEffect(() => {
    // Comes before the flag, so whoever reacts to `screenInit` finds the business already started.
    stores.startBusiness();
    setScreenInit(true);
    return () => setScreenInit(false);
  }, []);

  return (
    <Drawer.Navigator
      drawerContent={(props) => <Menu {...props} />}
      screenOptions={({ route }) => ({
        headerShown: false,
        drawerType: 'back',
        overlayAccessibilityLabel: t('close'),
        swipeEnabled: getFocusedRouteNameFromRoute(route) === 'IndexTabScreen',
      })}
    >
      <Drawer.Screen name="index" component={MainStack} />
    </Drawer.Navigator>
  );
}

/**
 * An `action`, because the effect and its cleanup change the store from outside MobX.
 */
const setScreenInit = action((isInit: boolean) => {
  stores.commonStore.screenInit = isInit;
});

function Menu(props: DrawerContentComponentProps) {
  // Takes the screen of the first route registered under `drawer`; at least one has to exist, or
  // this throws.
  const [[, { screen: Content }]] = routesOf('drawer');
  const isOpen = useDrawerStatus() === 'open';
  useEffect(() => {
    if (isOpen) EventBus.emit(EventTypes.UI_OPENED_DRAWER);
  }, [isOpen]);
  const { navigation } = props;
  useEffect(() => {
    // Subscribed only while the menu is open, so otherwise the press reaches the pages.
    if (!isOpen) return;
    // Beside a rail the menu opens above any page, which would take the press for itself.
    return backPress.subscribe(() => {
      navigation.closeDrawer();
      // Marks the press as handled.
      return true;
    });
  }, [isOpen, navigation]);
  return (
    <View style={styles.fill} aria-hidden={!isOpen} {...outOfReach(!isOpen)}>
      <ErrorBoundary
        renderError={(error, drawAgain) => <ErrorPage error={error} onReload={drawAgain} />}
      >
        <Content {...props} />
      </ErrorBoundary>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
});
