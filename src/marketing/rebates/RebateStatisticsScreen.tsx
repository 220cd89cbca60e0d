import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ListFilters } from '../../components/filter/ListFilters';
import { useNewDay } from '../../components/filter/useNewDay';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { HighlightText } from '../../components/form/HighlightText';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { type Sort, SortItem } from '../../components/ranking/SortItem';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { couponsText } from '../../core/texts/couponsText';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { GivenBack } from './RebateApi';
import { RebateStatisticsStore } from './RebateStatisticsStore';
import { OrderByField } from './rebateRule';

/** Who got how much back. */
export const RebateStatisticsScreen = observer(function RebateStatisticsScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new RebateStatisticsStore());

  const { grantDateGte, grantDateLte } = store.initFilters;
  useNewDay({ start: grantDateGte, end: grantDateLte }, (_start, today) => {
    store.beginDay(today);
    store.reload().catch(() => undefined);
  });

  function sort(order: Sort) {
    store.setOrder(order);
    store.reload().catch(showError);
  }

  const column = (sortKey: string, title: string) => (
    <SortItem
      {...{ sortKey, title }}
      sort={store.order.sortField === sortKey ? store.order.sortOrder : 'none'}
      onSortChange={sort}
      style={styles.figure}
    />
  );

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('rebateStatistics')} />
      <DuoContentSafeAreaView>
        <ListFilters
          store={store}
          navigation={navigation}
          historyKey="RebateStatistics"
          hint={t('searchByName')}
          showScan={false}
        />
        <View style={styles.header}>
          <Text style={[styles.title, styles.customer]}>{t('customer')}</Text>
          {column(OrderByField.GiftsMoney, t('rebatedMoney'))}
          {column(OrderByField.CouponNum, t('returnedCoupons'))}
        </View>
        <PagedList
          store={store}
          renderItem={({ item }) => (
            <RebateStatisticsCell
              item={item}
              onCustomerPress={({ id, compId = id }) =>
                navigation.navigate('CustomerDetailsV2Screen', { custId: compId })
              }
            />
          )}
        />
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});

interface CellProps {
  item: GivenBack;
  onCustomerPress: (item: GivenBack) => void;
}

function RebateStatisticsCell({ item, onCustomerPress }: CellProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Touchable
        style={[styles.customer, styles.name]}
        accessibilityRole="button"
        onPress={() => onCustomerPress(item)}
      >
        <HighlightText
          style={styles.nameText}
          numberOfLines={1}
          text={`${item.userName} `}
          keywords={item.matchedTokens}
        />
        <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
      </Touchable>
      <Text style={[styles.figure, styles.value]}>{moneyText(item.giftsMoney)}</Text>
      <Text style={[styles.figure, styles.value]}>{couponsText(item.couponNum)}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    header: { height: 40, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
    title: text.caption,
    row: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    customer: { flex: 3 },
    name: { flexDirection: 'row', alignItems: 'center', alignSelf: 'stretch' },
    nameText: { ...text.value, flexShrink: 1 },
    figure: { flex: 2, justifyContent: 'flex-end' },
    value: { ...text.value, textAlign: 'right' },
  });
}
