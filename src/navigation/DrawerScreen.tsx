import { createDrawerNavigator } from '@react-navigation/drawer';
import { getFocusedRouteNameFromRoute } from '@react-navigation/native';
import { EventBus } from '../core/EventBus';
import { EventTypes } from '../core/EventTypes';
import { MainStack } from './MainStack';
import { routesOf } from './routeRegistry';

const Drawer = createDrawerNavigator();

/** The business side: all its screens, and the shop's menu behind them. */
export function DrawerScreen() {
  const [menu] = routesOf('drawer');
  const Menu = menu?.[1].screen;
  return (
    <Drawer.Navigator
      drawerContent={(props) => Menu && <Menu {...props} />}
      screenOptions={({ route }) => ({
        headerShown: false,
        drawerType: 'back',
        swipeEnabled: Boolean(Menu) && getFocusedRouteNameFromRoute(route) === 'IndexTabScreen',
      })}
      screenListeners={{
        transitionEnd({ data }) {
          if (!data.closing) EventBus.emit(EventTypes.UI_OPENED_DRAWER);
        },
      }}
    >
      <Drawer.Screen name="index" component={MainStack} />
    </Drawer.Navigator>
  );
}
