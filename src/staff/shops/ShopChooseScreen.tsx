import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useTheme } from '../../components/theme/ThemeKit';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ShopChooseCell } from './ShopChooseCell';
import type { AuthorisedShop, ShopManageStore } from './ShopManageStore';

interface Params {
  shopManageStore?: ShopManageStore;
  selectHandler?: (shop: AuthorisedShop) => void;
}

/** One of the unit's shops for whoever asked. */
export const ShopChooseScreen = observer(function ShopChooseScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { shopManageStore = stores.shopManageStore, selectHandler } = route.params ?? {};
  const { colors } = useTheme();

  useEffect(() => {
    if (!shopManageStore.list.length) shopManageStore.getShopList();
  }, [shopManageStore]);

  return (
    <View style={[styles.page, { backgroundColor: colors.qk_primaryBackgroundColor }]}>
      <NavigationHeaderWithRoute navigationTitleItem={t('chooseShop')} />
      <DuoContentSafeAreaView style={styles.page}>
        <ScrollView>
          {shopManageStore.shopsInCurrUnit.map((shop) => (
            <View key={shop.id}>
              <ShopChooseCell
                title={shop.name}
                subTitle={shop.vxCaption?.addrId}
                imageSource={shop.vxCaption?.logoFileId}
                onPress={() => {
                  selectHandler?.(shop);
                  navigation.goBack();
                }}
              />
              <SeparatorLine />
            </View>
          ))}
        </ScrollView>
      </DuoContentSafeAreaView>
    </View>
  );
});

const styles = StyleSheet.create({ page: { flex: 1 } });
