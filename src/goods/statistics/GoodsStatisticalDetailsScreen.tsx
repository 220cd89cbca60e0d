import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { FilterBar } from '../../components/filter/FilterBar';
import { TabsView } from '../../components/filter/TabsView';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { openerOf } from '../../statistics/stock/movements';
import { GoodsStatisticalBarItem } from './GoodsStatisticalBarItem';
import {
  GoodsStatisticalDetailsStore,
  type StatisticalExtInfo,
} from './GoodsStatisticalDetailsStore';
import type { StatisticalSubType, StatisticalType } from './statisticalTypes';

interface Params {
  type: StatisticalType;
  subType?: StatisticalSubType;
  extInfo: StatisticalExtInfo;
}

/** The bills and movements that a figure of one goods is made of; each opens. */
export const GoodsStatisticalDetailsScreen = observer(function GoodsStatisticalDetailsScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { type, subType, extInfo } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const layout = useLayout();
  const [store] = useState(() => new GoodsStatisticalDetailsStore(type, subType, extInfo));
  const { navDataSource, list, headerBarModel } = store;
  const reload = () => store.reload().catch(showError);
  const wanted = headerBarModel.items.reduce((sum, { width }) => sum + width, 0);
  const width = Math.max(layout.width, wanted * ScreenScale.widthScale());

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={list ? t(list.title) : ''} />
      <DuoContentSafeAreaView>
        {navDataSource.length > 1 ? (
          <TabsView
            items={navDataSource.map((own) => ({ key: own.subType, item: { title: own.title } }))}
            activeItemIndex={navDataSource.findIndex((own) => own.subType === list?.subType)}
            onTabItemClick={(_index, { key }) => {
              if (key === list?.subType) return;
              store.setSubType(key);
              reload();
            }}
          />
        ) : null}
        {extInfo.customerName ? (
          <Text style={styles.customer}>{`${t('ofCustomer')}${extInfo.customerName}`}</Text>
        ) : null}
        <FilterBar
          items={store.filterDataSource}
          navigation={navigation}
          onUpdateFilterParam={() => {
            store.rowsByKey.clear();
            reload();
          }}
        />
        <ScrollView horizontal contentContainerStyle={styles.table}>
          <View style={{ width }}>
            <GoodsStatisticalBarItem isHead model={headerBarModel} />
            <PagedList
              store={store}
              renderItem={({ item }) => (
                <GoodsStatisticalBarItem
                  model={item}
                  onPress={openerOf(
                    { tenantSpuId: extInfo.tenantSpuId, ...item.orgData },
                    navigation,
                  )}
                />
              )}
            />
          </View>
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    customer: {
      ...texts(theme).body,
      paddingHorizontal: 20,
      paddingTop: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    table: { flexGrow: 1 },
  });
}
