/*
 * Builds gallery entries that need a working shop with navigation. `shopEntry` fills the shared
 * route registry and returns a component that renders the navigator. The launch screen then opens
 * the shop, showing progress or an error as text, and navigates on once everything has loaded.
 */
import { useEffect, useState } from 'react';
import { Text } from 'react-native';
import { SaleEditorStore } from '../bill/sale/SaleEditorStore';
import componentRoutes from '../components/routes';
import { useTheme } from '../components/theme/ThemeKit';
import {
  loadFuncParams,
  loadShopParams,
  loadTenantParams,
} from '../core/parameters/parameterLoaders';
import { syncImageServerUrl } from '../core/parameters/systemLoaders';
import { stores } from '../core/stores';
import { PartyListsStore } from '../customer/PartyListsStore';
import { AccountsStore } from '../finance/AccountsStore';
import { CategoryStore } from '../goods/classes/CategoryStore';
import { PriceTypeStore } from '../goods/prices/PriceTypeStore';
import { GoodPropsStore } from '../goods/props/GoodPropsStore';
import { HomeFiguresStore } from '../home/HomeFiguresStore';
import { defineRoutes } from '../navigation/defineRoutes';
import { Navigator } from '../navigation/Navigator';
import { type RouteTable, routeRegistry } from '../navigation/routeRegistry';
import type { Screen, ScreenProps } from '../navigation/ScreenProps';
import { StaffAuthStore } from '../staff/StaffAuthStore';
import { StaffStore } from '../staff/StaffStore';
import { ShopManageStore } from '../staff/shops/ShopManageStore';
import { openDemoShop } from './openDemoShop';

/**
 * The order matters: `openDemoShop` creates `commonStore` and must come before the loads that use
 * it. The parameters are loaded before the lists, and the sale editor's store is created last,
 * when all of that is in place. A load that fails rejects the whole function.
 */
async function openShop(onProgress: (state: string) => void) {
  stores.priceTypeStore = new PriceTypeStore();
  stores.goodPropsStore = new GoodPropsStore();
  stores.categoryStore = new CategoryStore();
  stores.accountsStore = new AccountsStore();
  stores.shopManageStore = new ShopManageStore();
  stores.staffAuthStore = new StaffAuthStore();
  stores.staffStore = new StaffStore();
  stores.partyLists = new PartyListsStore();
  stores.homeFigures = new HomeFiguresStore();
  await openDemoShop(onProgress);
  await Promise.all([loadFuncParams(), loadShopParams(), loadTenantParams()]);
  await Promise.all([
    stores.accountsStore.loadAccountsList(),
    stores.commonStore.onlinePay.load(),
    stores.priceTypeStore.getPriceItems(),
    stores.commonStore.findActOpenRecords(),
    syncImageServerUrl(),
  ]);
  stores.saleEditorStore = new SaleEditorStore();
}

/**
 * Passes `setState` as the progress callback, so every step's text replaces the previous one. If
 * opening fails, the error's message stays on screen and no navigation takes place.
 */
function Launch({ navigation }: ScreenProps) {
  const { colors } = useTheme();
  const [state, setState] = useState('');
  useEffect(() => {
    openShop(setState).then(
      () => navigation.navigate('DrawerScreen'),
      (error: Error) => setState(error.message),
    );
  }, [navigation]);
  return <Text style={{ color: colors.qk_primaryInfoColor }}>{state}</Text>;
}

/** An entry in which the routes lead on from its own screen, in the shop of the login in "&user=". */
export function shopEntry(home: Screen, ...routes: RouteTable[]) {
  // Replaces the start of business with a function that does nothing but resolve, because
  // `openShop` does the preparation here.
  stores.startBusiness = async () => undefined;
  // Changes the shared registry in place as soon as an entry calls `shopEntry`, before the
  // navigator renders. Later tables win, so the three routes defined last replace any of the same
  // name: the launch screen becomes `Launch`, the rail renders nothing, and `home` takes the place
  // of the index tab.
  Object.assign(
    routeRegistry,
    componentRoutes,
    ...routes,
    defineRoutes({
      LaunchScreen: { place: 'start', load: async () => ({ default: Launch }) },
      Rail: { place: 'rail', load: async () => ({ default: () => null }) },
      IndexTabScreen: { role: 'home_root', load: async () => ({ default: home }) },
    }),
  );
  return () => <Navigator />;
}
