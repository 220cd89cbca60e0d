import { useEffect } from 'react';
import { SmartScannerSvc } from '../devices/SmartScannerSvc';
import { createSideTabNavigator } from '../navigation/createSideTabNavigator';
import { routeRegistry } from '../navigation/routeRegistry';
import { HomeTabBar } from './tabBar/HomeTabBar';

const Tab = createSideTabNavigator();

const pages = ['IndexScreen', 'DiaryScreen', 'MarketingHomeScreen'];

/** The pages between which the user switches at home. */
export function IndexTabScreen() {
  // Fields for numbers refuse codes on every page, also where nobody asks for one.
  useEffect(() => SmartScannerSvc.addPdaReceiver(), []);
  return (
    <Tab.Navigator tabBar={HomeTabBar}>
      {pages.map((name) => (
        <Tab.Screen key={name} name={name} component={routeRegistry[name].screen} />
      ))}
    </Tab.Navigator>
  );
}
