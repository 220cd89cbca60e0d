import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useReading } from '../../components/list/useReading';
import { useTheme } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type AuthShop, ChainAuthShopSelectListStore } from '../ChainAuthShopSelectListStore';
import { ShopChooseCell } from '../shops/ShopChooseCell';

interface Params {
  chooseShopHandler: (shop: AuthShop) => void;
}

/** The shops of the chain whose staff may get a login here. */
export const ChainAuthShopSelectLisScreen = observer(function ChainAuthShopSelectLisScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { colors } = useTheme();
  const [store] = useState(() => new ChainAuthShopSelectListStore());

  const { emptiness } = useReading(() => store.getChainAuthShop());

  return (
    <View style={[styles.page, { backgroundColor: colors.qk_primaryBackgroundColor }]}>
      <NavigationHeaderWithRoute navigationTitleItem={t('chainShops')} />
      <DuoContentSafeAreaView style={styles.page}>
        <ScrollView>
          {store.shopListData.length ? null : emptiness}
          {store.shopListData.map((shop) => (
            <ShopChooseCell
              key={shop.id}
              title={shop.name}
              subTitle={shop.addr}
              imageSource={shop.logoFileId}
              onPress={() => {
                route.params.chooseShopHandler(shop);
                navigation.goBack();
              }}
            />
          ))}
        </ScrollView>
      </DuoContentSafeAreaView>
    </View>
  );
});

const styles = StyleSheet.create({ page: { flex: 1 } });
