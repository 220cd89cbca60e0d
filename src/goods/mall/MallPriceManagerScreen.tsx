import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsPropsItem } from '../props/GoodsPropsItem';
import { MallPriceManagerStore } from './MallPriceManagerStore';
import type { MallPriceModel } from './MallPriceModel';

const mayChange = () => PermissionSvc.hasPermissionAndShowMessage(Features.funcSetting.setting);

/** The prices of the online mall. */
export const MallPriceManagerScreen = observer(function MallPriceManagerScreen({
  navigation,
}: ScreenProps) {
  const [store] = useState(() => new MallPriceManagerStore());
  const { emptiness } = useReading(() => store.loadMallPrice());

  const edit = (price: MallPriceModel) => {
    if (!mayChange()) return;
    const onSaved = () => store.loadMallPriceDetail(price.id).catch(showError);
    navigation.navigate('MallPriceEditScreen', { price, onSaved });
  };

  const toggle = (price: MallPriceModel) => {
    if (mayChange()) withLoading(() => store.toggle(price)).catch(showError);
  };

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('mallPrice')} />
      <DuoContentSafeAreaView>
        {store.dataSource.length ? null : emptiness}
        <ScrollView>
          {store.dataSource.map((price) => (
            <View key={price.mallPriceTypeId}>
              <GoodsPropsItem
                title={price.mallPriceTypeName}
                isDisable={price.flag !== 1}
                onDisableStatusChanged={() => toggle(price)}
                onItemClick={() => edit(price)}
              />
              <SeparatorLine />
            </View>
          ))}
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});
