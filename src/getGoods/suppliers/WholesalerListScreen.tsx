import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PlatformListStore } from '../PlatformListStore';
import { useSupplierPlatform } from '../SupplierPlatformContext';
import type { SupplierShop } from '../supplierPlatform';
import { WholesalerList } from './WholesalerList';

/** Whose goods the shop can look at: each wholesaler opens with the pictures of them. */
export function WholesalerListScreen({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const platform = useSupplierPlatform();
  const [store] = useState(() => new PlatformListStore<SupplierShop>(platform, 'vx-mp-shopList'));
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('viewGoods')} />
      <DuoContentSafeAreaView style={styles.page}>
        <WholesalerList
          navigation={navigation}
          store={store}
          historyKey="SupplierListScreenV3"
          queryType="onceDownloadImage"
        />
      </DuoContentSafeAreaView>
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
