import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView } from 'react-native';
import { useReading } from '../../components/list/useReading';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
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
  const [store] = useState(() => new ChainAuthShopSelectListStore());

  const { emptiness } = useReading(() => store.getChainAuthShop());

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('chainShops')} />
      <DuoContentSafeAreaView>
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
    </Page>
  );
});
