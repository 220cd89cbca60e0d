import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { ScrollView, View } from 'react-native';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { UnreadView } from '../../components/list/UnreadView';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ShopChooseCell } from './ShopChooseCell';
import type { AuthorisedShop, ShopManageStore } from './ShopManageStore';

interface Params {
  shopManageStore?: ShopManageStore;
  /** Offers all of them at once, which hands on no shop. */
  canChooseAll?: boolean;
  selectHandler?: (shop?: AuthorisedShop) => void;
}

/** One of the unit's shops for whoever asked. */
export const ShopChooseScreen = observer(function ShopChooseScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const {
    shopManageStore = stores.shopManageStore,
    canChooseAll,
    selectHandler,
  } = route.params ?? {};

  function choose(shop?: AuthorisedShop) {
    selectHandler?.(shop);
    navigation.goBack();
  }

  useEffect(() => {
    if (!shopManageStore.list.length) shopManageStore.getShopList();
  }, [shopManageStore]);

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('chooseShop')} />
      <DuoContentSafeAreaView>
        <ScrollView>
          {canChooseAll ? (
            <ListViewTextArrowCell title={t('allShops')} arrowHidden tapHandler={() => choose()} />
          ) : null}
          {shopManageStore.isUnread ? (
            <UnreadView error={shopManageStore.failure} onRetry={shopManageStore.getShopList} />
          ) : null}
          {shopManageStore.shopsInCurrUnit.map((shop) => (
            <View key={shop.id}>
              <ShopChooseCell
                title={shop.name}
                subTitle={shop.vxCaption?.addrId}
                imageSource={shop.vxCaption?.logoFileId}
                onPress={() => choose(shop)}
              />
              <SeparatorLine />
            </View>
          ))}
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});
