import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { EmptyView } from '../../components/list/EmptyView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsPropsItem } from '../props/GoodsPropsItem';
import { MallPriceManagerStore } from './MallPriceManagerStore';
import type { MallPriceModel } from './MallPriceModel';

const mayChange = () => PermissionSvc.hasPermissionAndShowMessage(Features.funcSetting.setting);

/** The prices of the online mall. */
export const MallPriceManagerScreen = observer(function MallPriceManagerScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new MallPriceManagerStore());
  const [isReady, setReady] = useState(false);

  const load = useCallback(() => {
    store
      .loadMallPrice()
      .catch(showError)
      .finally(() => setReady(true));
  }, [store]);
  useEffect(load, [load]);

  const edit = (price: MallPriceModel) => {
    if (!mayChange()) return;
    const onSaved = () => store.loadMallPriceDetail(price.id).catch(showError);
    navigation.navigate('MallPriceEditScreen', { price, onSaved });
  };

  const toggle = (price: MallPriceModel) => {
    if (mayChange()) withLoading(() => store.toggle(price)).catch(showError);
  };

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('mallPrice')} />
      <DuoContentSafeAreaView style={styles.page}>
        {isReady && !store.dataSource.length ? (
          <EmptyView containReload onReloadHandler={load} />
        ) : null}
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
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
