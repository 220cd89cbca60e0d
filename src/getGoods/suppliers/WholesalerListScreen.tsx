import { useState } from 'react';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PlatformListStore } from '../PlatformListStore';
import { useSupplierPlatform } from '../SupplierPlatformContext';
import type { SupplierShop } from '../supplierPlatform';
import { WholesalerList } from './WholesalerList';

/** Whose goods the shop can look at: each wholesaler opens with the pictures of them. */
export function WholesalerListScreen({ navigation }: ScreenProps) {
  const platform = useSupplierPlatform();
  const [store] = useState(() => new PlatformListStore<SupplierShop>(platform, 'vx-mp-shopList'));
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('viewGoods')} />
      <DuoContentSafeAreaView>
        <WholesalerList
          navigation={navigation}
          store={store}
          historyKey="SupplierListScreenV3"
          queryType="onceDownloadImage"
        />
      </DuoContentSafeAreaView>
    </Page>
  );
}
