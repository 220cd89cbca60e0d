import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ListFilters } from '../../components/filter/ListFilters';
import { Touchable } from '../../components/form/Touchable';
import { PagedList } from '../../components/list/PagedList';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadInBackground } from '../../core/loading/loadAgain';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CustomDataCard } from '../reports/CustomDataCard';
import { GoodsReportRow } from './GoodsReportRow';
import { GoodUnsalableAnalyseStore } from './GoodUnsalableAnalyseStore';
import { SortBar } from './SortBar';

const { goods } = Features;
const WHOLE_DAYS = /^[1-9]\d{0,3}$/;

/** Goods that lie about, and after how many days they count as such. */
export const GoodUnsalableAnalyseScreen = observer(function GoodUnsalableAnalyseScreen({
  navigation,
  route,
}: ScreenProps<{ shopId?: string } | undefined>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new GoodUnsalableAnalyseStore(route.params));
  const days = t('daysCount', { count: store.unsalableWarningDays });

  useEffect(() => {
    loadInBackground(() => store.loadShops());
  }, [store]);

  async function change(value: string) {
    await withLoading(() => store.onUnsalableWarningDaysChange(Number(value)));
    Toast.success(t('setSuccess'));
  }

  const askDays = () =>
    PromptInputDialog.show({
      title: t('setUnsalableDays'),
      defaultText: String(store.unsalableWarningDays),
      keyboardType: 'number-pad',
      findFault: (text) => (WHOLE_DAYS.test(text) ? undefined : t('wholeDaysOnly')),
      noDismissWhenCheckFail: true,
      onConfirm: change,
    });

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('unsalableTable')} />
      <DuoContentSafeAreaView style={styles.page}>
        <View style={styles.days}>
          <Text style={styles.note}>{t('unsalableAfter')}</Text>
          {PermissionSvc.hasPermission(goods.statisticalStock) ? (
            <Touchable role="button" hitSlop={10} onPress={askDays}>
              <Text style={styles.link}>{days}</Text>
            </Touchable>
          ) : (
            <Text style={styles.note}>{days}</Text>
          )}
        </View>
        <ListFilters
          store={store}
          navigation={navigation}
          historyKey="GoodUnsalableAnalyse"
          hint={t('searchByDressCodeName')}
        />
        <SortBar
          items={store.sortDataSource}
          orderBy={store.orderBy}
          isDesc={store.orderByDesc}
          onSort={(key) => {
            store.updateSort(key);
            store.reload().catch(showError);
          }}
        />
        <View style={styles.page}>
          <PagedList
            store={store}
            estimatedItemSize={98}
            renderItem={({ item: row }) => (
              <GoodsReportRow
                item={row}
                onPress={() => {
                  if (!PermissionSvc.hasPermissionAndShowMessage(goods.query)) return;
                  navigation.navigate('GoodsDetailsScreen', {
                    type: 'check',
                    goodsId: row.tenantSpuId,
                  });
                }}
                figures={[
                  { title: t('unsalableDays'), value: row.unsalableDay },
                  { title: t('lastSaleDate'), value: DateUtl.dateText(row.lastSalesDate) || '-' },
                  { title: t('daysOnShelves'), value: row.marketDay },
                  { title: t('stockNum'), value: row.stockNum },
                ]}
              />
            )}
          />
        </View>
        <CustomDataCard dataSource={store.sumBarItems} isUnknown={store.isUnknown} />
      </DuoContentSafeAreaView>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    days: {
      flexDirection: 'row',
      gap: 6,
      paddingHorizontal: 16,
      paddingTop: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    note: text.note,
    link: { ...text.note, color: colors.qk_primaryColor, textDecorationLine: 'underline' },
  });
}
