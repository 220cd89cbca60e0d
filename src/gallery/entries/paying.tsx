/*
 * Prepares a sale in a demo shop and leads to its payment screen. Launch runs open, which creates
 * the stores, opens the shop, loads parameters and builds a first bill, and it navigates on only
 * when all of that has succeeded. Bill then reads the finished editor store, can rebuild the bill
 * through makeBill, and passes the store to the payment route. The order inside open and makeBill
 * matters, since later steps work on what earlier ones put into the shared stores.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { BillType } from '../../bill/BillType';
import billRoutes from '../../bill/routes';
import { SaleEditorStore } from '../../bill/sale/SaleEditorStore';
import componentRoutes from '../../components/routes';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { loadFuncParams, loadShopParams, loadTenantParams } from '../../core/parameterLoaders';
import { stores } from '../../core/stores';
import { customerProviderLookup } from '../../customer/customerProviderLookup';
import { GoodsSvc } from '../../db/GoodsSvc';
import { AccountsStore } from '../../finance/AccountsStore';
import { PriceTypeStore } from '../../goods/prices/PriceTypeStore';
import { GoodPropsStore } from '../../goods/props/GoodPropsStore';
import { Navigator } from '../../navigation/Navigator';
import { defineRoutes, routeRegistry } from '../../navigation/routeRegistry';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { address, openDemoShop } from '../openDemoShop';

// Startup resolves at once without doing anything, and open prepares the stores instead.
stores.startBusiness = async () => undefined;

// The loaders mention Launch and Bill inside async functions, so the names are looked up when a
// route is loaded. Bill is a const declared further down; reading it directly here would throw.
Object.assign(
  routeRegistry,
  componentRoutes,
  billRoutes,
  defineRoutes({
    LaunchScreen: { place: 'start', load: async () => ({ default: Launch }) },
    IndexTabScreen: { load: async () => ({ default: Bill }) },
  }),
);

/** A sale of a few goods before its payment; who buys comes as "&custId=". */
export default function PayingEntry() {
  return <Navigator />;
}

/**
 * Each await is a barrier: the shop is opened before its parameters are requested, and both groups
 * of requests finish before the editor store is created. Requests within a group run side by side.
 * The first rejection rejects open as a whole, and no bill is made.
 */
async function open(onProgress: (state: string) => void) {
  stores.priceTypeStore = new PriceTypeStore();
  stores.goodPropsStore = new GoodPropsStore();
  stores.accountsStore = new AccountsStore();
  await openDemoShop(onProgress);
  await Promise.all([loadFuncParams(), loadShopParams(), loadTenantParams()]);
  await Promise.all([
    stores.accountsStore.loadAccountsList(),
    stores.commonStore.findActOpenRecords(),
    stores.commonStore.loadScoreGenerateRules(),
  ]);
  stores.saleEditorStore = new SaleEditorStore();
  await makeBill();
}

/**
 * Fills the editor for the first bill and again for each press of the button on Bill, so it starts
 * by loading the editor afresh.
 */
async function makeBill() {
  const store = stores.saleEditorStore;
  await store.loadEditor(undefined);
  // An absent or non-numeric custId becomes 0 or NaN. Both are falsy, so the customer step is
  // skipped and the sale goes on without a buyer.
  const custId = Number(address.get('custId'));
  if (custId) await store.setCustomer(await customerProviderLookup.fetchCustomerItem(custId));
  await store.loadFavorPlatforms();
  const goods = await GoodsSvc.fetchGoodsItems(undefined, undefined, 2, 0);
  // Awaiting inside the loop adds the goods one after another, which keeps their order and lets
  // each addition finish before the next begins.
  for (const item of goods) await store.addDetailItem(item);
  await store.checkActStatus();
  // Code after an await no longer runs in a MobX action, so the assignment needs one of its own.
  // The coupons are taken when the address has a coupons entry, whatever its value, and slice
  // copies the list so the customer's own array is not shared. Without the entry, a customer or a
  // list the result is an empty array.
  runInAction(() => {
    store.usedCoups = (address.has('coupons') && store.customer?.usableCoups?.slice()) || [];
  });
  // Comes last so that the calculation is asked for with the customer, the goods and the coupons
  // in place.
  await store.loadSerCalcuSum();
}

function Launch({ navigation }: ScreenProps) {
  const { colors } = useTheme();
  const [state, setState] = useState('');
  useEffect(() => {
    // Progress and failure share one text: open reports its steps through setState, and a
    // rejection replaces the last step with the error message and leaves the user on this screen.
    open(setState).then(
      () => navigation.navigate('DrawerScreen'),
      (error: Error) => setState(error.message),
    );
  }, [navigation]);
  return <Text style={{ color: colors.qk_primaryInfoColor }}>{state}</Text>;
}

const Bill = observer(function Bill({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Read from the shared stores during render. It exists by then because Launch navigates here
  // after open has resolved.
  const store = stores.saleEditorStore;
  return (
    <View style={styles.page}>
      <Text style={styles.line} testID="lines">{`${store.detailItems.length}行`}</Text>
      <Pressable role="button" onPress={makeBill}>
        <Text style={styles.button}>再开一单</Text>
      </Pressable>
      <Pressable
        role="button"
        onPress={() =>
          navigation.navigate('BillPayingScreen', {
            store,
            type: BillType.SALE,
            subtype: store.subtype(),
          })
        }
      >
        <Text style={styles.button}>结算</Text>
      </Pressable>
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, padding: 20, gap: 24, backgroundColor: colors.qk_primaryBackgroundColor },
    button: { fontSize: 16, color: colors.qk_primaryColor },
    line: { fontSize: 14, color: colors.qk_primaryInfoColor },
  });
}
