/*
 * Runs the sale screens against the demonstration shop, with a start screen and a main screen of
 * the gallery's own in the shared route registry. Launch calls openBill, shows its progress and
 * goes to DrawerScreen when it is done. Bill lists the lines of the current sale and opens the
 * screens that add or edit goods. It reads stores.saleEditorStore without a check, so openBill has
 * to finish before Bill renders.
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
import { stores } from '../../core/stores';
import { PriceTypeStore } from '../../goods/prices/PriceTypeStore';
import { GoodPropsStore } from '../../goods/props/GoodPropsStore';
import { Navigator } from '../../navigation/Navigator';
import { defineRoutes, routeRegistry } from '../../navigation/routeRegistry';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { RequestSvc } from '../../net/RequestSvc';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { address, openDemoShop } from '../openDemoShop';

// Calls to startBusiness now resolve at once and do nothing; the stores for this entry are
// prepared by openBill.
stores.startBusiness = async () => undefined;

// Runs while the module loads, before Navigator renders. Later sources win, so the two routes
// defined here replace any of the same name in the other maps. Each load resolves to an object
// with a default, as a dynamic import does. The arrows also put off reading Bill, a const that has
// no value yet at this point.
Object.assign(
  routeRegistry,
  componentRoutes,
  billRoutes,
  defineRoutes({
    LaunchScreen: { place: 'start', load: async () => ({ default: Launch }) },
    IndexTabScreen: { load: async () => ({ default: Bill }) },
  }),
);

/**
 * A sale that is being made, with the screens that put goods on it. Parameters of the shop come as
 * "&common=" and the customer as "&customer=", both in JSON.
 */
export default function BillEntry() {
  return <Navigator />;
}

/**
 * Rejects when a request fails or an address parameter is not valid JSON; Launch then shows the
 * message in place of the progress.
 */
async function openBill(onProgress: (state: string) => void) {
  stores.priceTypeStore = new PriceTypeStore();
  stores.goodPropsStore = new GoodPropsStore();
  stores.shopManageStore = new ShopManageStore();
  await openDemoShop(onProgress);
  const pictures = await RequestSvc.syncImageServerUrl();
  await Promise.all([stores.priceTypeStore.getPriceItems(), stores.shopManageStore.loadAllShops()]);
  await stores.shopManageStore.loadAllShops();
  // The order counts. The address's values are laid over commonStore before the editor store is
  // made, and the customer is set after reset, so reset cannot clear it. Without the parameters,
  // '{}' changes nothing and 'null' leaves the sale without a customer.
  runInAction(() => {
    stores.commonStore.docURL = pictures.data.val;
    Object.assign(stores.commonStore, JSON.parse(address.get('common') ?? '{}'));
    stores.saleEditorStore = new SaleEditorStore();
    stores.saleEditorStore.reset();
    stores.saleEditorStore.customer = JSON.parse(address.get('customer') ?? 'null');
  });
}

function Launch({ navigation }: ScreenProps) {
  const { colors } = useTheme();
  const [state, setState] = useState('');
  useEffect(() => {
    // The failure handler is the second argument of the same then, so it deals only with errors of
    // openBill and not with one thrown by navigate.
    openBill(setState).then(
      () => navigation.navigate('DrawerScreen'),
      (error: Error) => setState(error.message),
    );
  }, [navigation]);
  return <Text style={{ color: colors.qk_primaryInfoColor }}>{state}</Text>;
}

/**
 * As an observer it renders again when observable values it has read change, so goods added on
 * another screen turn up here.
 */
const Bill = observer(function Bill({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const store = stores.saleEditorStore;
  const lines = [...store.detailItems, ...store.giftDetails.values()];
  // The key of a line includes isGift, which keeps a gift and a sold line apart when both have the
  // same item.key.
  return (
    <View style={styles.page}>
      <Pressable
        role="button"
        onPress={() =>
          navigation.navigate('GoodsAddScreenV2', {
            billType: BillType.SALE,
            saleTrackingSource: 'browse',
          })
        }
      >
        <Text style={styles.button}>选货</Text>
      </Pressable>
      {lines.map((item) => (
        <Text
          key={`${item.key}${item.isGift}`}
          style={styles.line}
          testID="line"
          onPress={() =>
            navigation.navigate('BillDetailEditor', { store, item, priceType: 'sale' })
          }
        >
          {[
            item.goodsItem.code,
            item.goodsItem.colorName,
            item.goodsItem.sizeName,
            item.num,
            item.roundMoney,
          ].join(' ')}
        </Text>
      ))}
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, padding: 20, gap: 12, backgroundColor: colors.qk_primaryBackgroundColor },
    button: { fontSize: 16, color: colors.qk_primaryColor },
    line: { fontSize: 14, color: colors.qk_primaryInfoColor },
  });
}
