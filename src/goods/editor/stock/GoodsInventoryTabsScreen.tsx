import { useState } from 'react';
import { TabsView } from '../../../components/filter/TabsView';
import { FormFooter } from '../../../components/form/FormFooter';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import {
  GoodsInventoryManagerStore,
  type GoodsInventoryParams,
} from './GoodsInventoryManagerStore';
import { GoodsInventoryStockScreen } from './GoodsInventoryStockScreen';
import { SkuNumberList } from './SkuNumberList';

/** The stock of goods of the chain: here, and in each shop for those who may see it. */
export function GoodsInventoryTabsScreen({ navigation, route }: ScreenProps<GoodsInventoryParams>) {
  const { tenantSpuId = '' } = route.params;
  const [{ numbers, mayCorrect }] = useState(() => new GoodsInventoryManagerStore(route.params));
  const [tab, setTab] = useState(0);
  const { hasPermission, Features } = PermissionSvc;
  const tabs = [t('inventory'), t('otherShopStock')].map((title) => ({
    key: title,
    item: { title },
  }));
  const correct = () =>
    navigation.replace('GoodsInventoryManagerScreen', { ...route.params, type: 'edit' });
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('inventory')}
        navigationRightItem={t('adjustRecord')}
        onRightClickHandler={() =>
          navigation.navigate('GoodsStockModifyScreen', { existTenantSpuId: tenantSpuId })
        }
      />
      <DuoContentSafeAreaView>
        {hasPermission(Features.other.showMultiShopStock) && (
          <TabsView items={tabs} activeItemIndex={tab} onTabItemClick={setTab} />
        )}
        {tab === 0 ? (
          <>
            <SkuNumberList numbers={numbers} editable={false} />
            {mayCorrect && <FormFooter title={t('correctStock')} onPress={correct} />}
          </>
        ) : (
          <GoodsInventoryStockScreen tenantSpuId={tenantSpuId} />
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
}
