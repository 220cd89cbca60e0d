import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { TabsView } from '../../components/filter/TabsView';
import { Touchable } from '../../components/form/Touchable';
import { showError } from '../../components/popup/showError';
import { TipModal } from '../../components/popup/TipModal';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { seenCustomer } from '../../core/rights/seenCustomer';
import { t } from '../../core/texts/i18n';
import { jumpToConsumer } from '../../customer/jumpHelper';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { RankedPerson } from '../reportRows';
import { CustomDataCard } from '../reports/CustomDataCard';
import { ReportRanking } from '../reports/ReportRanking';
import { ReportTopView } from '../reports/ReportTopView';
import { CustomerAnalyseStore } from './CustomerAnalyseStore';
import { cellText } from './customerRankings';

/** Who the best customers are: by purchases, recharges or points. */
export const CustomerAnalyseScreen = observer(function CustomerAnalyseScreen({
  route,
}: ScreenProps<{ store?: CustomerAnalyseStore } | undefined>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => route.params?.store ?? new CustomerAnalyseStore());
  const reload = () => store.reload().catch(showError);

  useEffect(() => {
    store.reload().catch(showError);
  }, [store]);

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('customerAnalysis')}
        showHintIcon
        hintIconClick={() => TipModal.show({ title: t('explain'), contentText: store.tipText })}
      />
      <DuoContentSafeAreaView>
        <ReportTopView store={store} onChange={reload} />
        <TabsView
          items={store.tabItems}
          activeItemIndex={store.activeItemIndex}
          onTabItemClick={(_index, { key }) => {
            store.setHeadSortType(key);
            reload();
          }}
        />
        <CustomDataCard dataSource={store.custAnalyseDataAll} />
        {/* Another ranking begins without the text that was searched in the last one. */}
        <View key={store.headSortType} style={styles.search}>
          <SearchView
            hint={t('searchByCustomerName')}
            defaultValue={store.searchToken}
            onTextChange={(text) => {
              store.setSearchToken(text.trim());
              reload();
            }}
          />
        </View>
        <ReportRanking
          store={store}
          onRefresh={reload}
          orderBy={store.orderBy}
          onOrder={(key) => {
            store.setOrderBy(key);
            reload();
          }}
          subject={{
            key: 'compId',
            title: t('customerName'),
            cell: (row) => {
              const { compId, vxCaption } = row;
              const name = seenCustomer(vxCaption?.compId);
              if (!compId || !store.canOpen(row)) return name;
              return (
                <Touchable role="link" hitSlop={12} onPress={() => jumpToConsumer(compId)}>
                  <Text style={styles.name} numberOfLines={2}>
                    {name}
                  </Text>
                </Touchable>
              );
            },
          }}
          columns={store.columns.map((column) => ({
            key: column.key,
            title: t(column.title),
            isSortable: true,
            cell: (row: RankedPerson) => (
              <Text style={[styles.figure, column.key === store.orderBy.key && styles.sorted]}>
                {cellText(column, row)}
              </Text>
            ),
          }))}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    search: { backgroundColor: colors.qk_secondaryBackgroundColor },
    name: { ...text.body, fontWeight: '600', color: colors.qk_primaryInfoColor },
    figure: {
      ...text.body,
      color: colors.qk_primaryInfoColor,
      textAlign: 'center',
    },
    sorted: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
