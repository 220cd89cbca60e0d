import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { BillHistoryFooterBar } from '../../bill/history/BillHistoryFooterBar';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { purchaseMoneyText } from '../../purchase/purchasePrices';
import { PlatformListStore } from '../PlatformListStore';
import { useSupplierPlatform } from '../SupplierPlatformContext';
import type { SupplierShop } from '../supplierPlatform';
import { useListHeight } from './useListHeight';
import { WholesalerList } from './WholesalerList';

/** What the shop got from each wholesaler, and from all together. */
export const SupplierAccountScreen = observer(function SupplierAccountScreen({
  navigation,
  route,
}: ScreenProps) {
  const platform = useSupplierPlatform();
  const [store] = useState(() => new PlatformListStore<SupplierShop>(platform, 'vx-mp-shopList'));
  const listStyle = useListHeight(route.name);
  const { billCount = 0, totalNum = 0, totalSum } = store.sumInfo;

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('supplierAccounts')} />
      <DuoContentSafeAreaView duoEdges={[]}>
        <WholesalerList
          navigation={navigation}
          store={store}
          historyKey="SupplierAccountScreen"
          {...(listStyle && { listStyle })}
        />
        <BillHistoryFooterBar
          isUnknown={store.isUnknown}
          options={[
            { key: 'billCount', title: t('incomingNumber'), value: billCount },
            { key: 'totalNum', title: t('num'), value: totalNum },
            { key: 'totalSum', title: t('money'), value: purchaseMoneyText(totalSum) },
          ]}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});
