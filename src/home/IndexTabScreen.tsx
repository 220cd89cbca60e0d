import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { Features } from '../core/rights/Features';
import { isFreeAccount } from '../core/rights/isFreeAccount';
import { stores } from '../core/stores';
import { SmartScannerSvc } from '../devices/SmartScannerSvc';
import { createSideTabNavigator } from '../navigation/createSideTabNavigator';
import { routeRegistry } from '../navigation/routeRegistry';
import { HomeTabBar } from './tabBar/HomeTabBar';

const Tab = createSideTabNavigator();

const pages = ['IndexScreen', 'DiaryScreen', 'MarketingHomeScreen'];
const freePages = ['FreeHomeScreen'];

const mayOpen = (name: string) =>
  name !== 'DiaryScreen' ||
  Object.values(Features.diary).some((right) => stores.commonStore.hasPermission(right));

/** The pages between which the user switches at home; who only buys from wholesalers has one of his own. */
export const IndexTabScreen = observer(function IndexTabScreen() {
  const isFree = isFreeAccount();
  // Fields for numbers refuse codes on every page, also where nobody asks for one.
  useEffect(() => SmartScannerSvc.addPdaReceiver(), []);
  return (
    <Tab.Navigator key={String(isFree)} tabBar={isFree ? undefined : HomeTabBar}>
      {(isFree ? freePages : pages.filter(mayOpen)).map((name) => (
        <Tab.Screen key={name} name={name} component={routeRegistry[name].screen} />
      ))}
    </Tab.Navigator>
  );
});
