import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { BillModel } from '../../bill/editor/BillModel';
import billRoutes from '../../bill/routes';
import { SaleEditorStore } from '../../bill/sale/SaleEditorStore';
import componentRoutes from '../../components/routes';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadFuncParams, loadShopParams, loadTenantParams } from '../../core/parameterLoaders';
import { stores } from '../../core/stores';
import { CustomerEditorStore } from '../../customer/CustomerEditorStore';
import { AccountsStore } from '../../finance/AccountsStore';
import { PriceTypeStore } from '../../goods/prices/PriceTypeStore';
import { GoodPropsStore } from '../../goods/props/GoodPropsStore';
import { Navigator } from '../../navigation/Navigator';
import { defineRoutes, routeRegistry } from '../../navigation/routeRegistry';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { RequestSvc } from '../../net/RequestSvc';
import { StaffStore } from '../../staff/StaffStore';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { address, openDemoShop } from '../openDemoShop';

stores.startBusiness = async () => undefined;

Object.assign(
  routeRegistry,
  componentRoutes,
  billRoutes,
  defineRoutes({
    LaunchScreen: { place: 'start', load: async () => ({ default: Launch }) },
    IndexTabScreen: { load: async () => ({ default: SavedSale }) },
  }),
);

/** A saved sale, whose id comes as "&billId=", is changed. */
export default function EditSaleEntry() {
  return <Navigator />;
}

async function openShop(onProgress: (state: string) => void) {
  stores.priceTypeStore = new PriceTypeStore();
  stores.goodPropsStore = new GoodPropsStore();
  stores.accountsStore = new AccountsStore();
  stores.shopManageStore = new ShopManageStore();
  stores.staffStore = new StaffStore();
  stores.customerEditorStore = new CustomerEditorStore();
  await openDemoShop(onProgress);
  await Promise.all([loadFuncParams(), loadShopParams(), loadTenantParams()]);
  await Promise.all([
    stores.accountsStore.loadAccountsList(),
    stores.commonStore.checkOnlinePayOpenStatus(),
    stores.priceTypeStore.getPriceItems(),
    stores.commonStore.findActOpenRecords(),
  ]);
  stores.saleEditorStore = new SaleEditorStore();
}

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

function SavedSale({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);

  async function edit() {
    const { data } = await RequestSvc.startRequest({
      apiKey: 'vx-rofa-getBillFull',
      wrapper: true,
      jsonParam: { id: address.get('billId'), isPend: 0 },
    });
    const bill = new BillModel(data.main);
    bill.applyDetail(data);
    navigation.navigate('SaleBillEditor', { type: 'edit', data: bill });
  }

  return (
    <View style={styles.page}>
      <Pressable role="button" onPress={edit}>
        <Text style={styles.button}>修改销售单</Text>
      </Pressable>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, padding: 20, backgroundColor: colors.qk_primaryBackgroundColor },
    button: { ...text.name, color: colors.qk_primaryColor },
  });
}
