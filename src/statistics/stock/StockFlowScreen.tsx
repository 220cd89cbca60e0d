import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ListFilters } from '../../components/filter/ListFilters';
import { useNewDay } from '../../components/filter/useNewDay';
import { DayHeader } from '../../components/list/DayHeader';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { stores } from '../../core/stores';
import { shortFigure } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { DateItemView } from '../../goods/editor/stock/DateItemView';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { DateRangePicker } from '../dates/DateRangePicker';
import { openerOf } from './movements';
import { StockFlowItem, signed } from './StockFlowItem';
import { StockFlowStore } from './StockFlowStore';
import { StockFlowSumItem } from './StockFlowSumItem';

interface Params {
  /** The days that the opener is about; otherwise today. */
  date?: { start: string; end: string };
}

/** Where the pieces of some days came from and went. */
export const StockFlowScreen = observer(function StockFlowScreen({
  navigation,
  route,
}: ScreenProps<Params | undefined>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new StockFlowStore(route.params?.date));
  const { startDate, endDate, sum, sumByDay } = store;
  useNewDay({ start: startDate, end: endDate }, (start, end) => {
    store.setDays(start, end);
    store.reload().catch(showError);
  });
  const shops = stores.shopManageStore.shopsInCurrUnit;

  useEffect(() => store.offerShops(shops), [store, shops]);

  const chooseDays = () =>
    DateRangePicker.show({
      value: { start: startDate, end: endDate },
      onOk({ start, end }) {
        store.setDays(start, end);
        store.reload().catch(showError);
      },
    });

  function dayText(day: string) {
    const { inNum = 0, outNum = 0, num = 0 } = sumByDay.get(day) ?? {};
    return `${t('stockIn')} ${shortFigure(inNum)}　${t('stockOut')} ${shortFigure(outNum)}　${signed(num)}`;
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('stockChanges')} />
      <DuoContentSafeAreaView>
        <View style={styles.days}>
          <DateItemView startDate={startDate} endDate={endDate} onPress={chooseDays} />
        </View>
        <ListFilters
          store={store}
          navigation={navigation}
          historyKey="StockFlow"
          hint={t('searchByNameDresscode')}
        />
        <View style={styles.sums}>
          <StockFlowSumItem title={t('stockIn')} value={sum.inNum} tips={t('stockInTip')} />
          <StockFlowSumItem title={t('stockOut')} value={sum.outNum} tips={t('stockOutTip')} />
          <StockFlowSumItem
            title={t('stockChange')}
            value={sum.num === undefined ? '' : signed(sum.num)}
            valueColor={colors.qk_primaryColor}
          />
        </View>
        <PagedList
          store={store}
          sections={store.sections}
          estimatedItemSize={100}
          keyboardShouldPersistTaps="handled"
          renderSectionHeader={({ section }: { section: { key: string } }) => (
            <DayHeader day={section.key} sum={dayText(section.key)} />
          )}
          renderItem={({ item }) => (
            <StockFlowItem
              item={item}
              keyword={store.searchToken}
              onPress={openerOf(item, navigation)}
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

/** Under this name home and the search open it. */
export { StockFlowScreen as GoodsInvRecordScreen };

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    days: { padding: 10 },
    sums: {
      minHeight: 90,
      flexDirection: 'row',
      alignItems: 'center',
      marginBottom: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}
