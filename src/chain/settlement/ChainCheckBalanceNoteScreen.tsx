import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FilterBar } from '../../components/filter/FilterBar';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { DayHeader } from '../../components/list/DayHeader';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { onMoneyMoved } from '../../core/events/onMoneyMoved';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { StatementItemCell } from '../../customer/account/StatementItemCell';
import { PartyPaymentType } from '../../customer/PartyPaymentType';
import { TargetType } from '../../customer/TargetType';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useDuoDisplay } from '../../duo/useDuoDisplay';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useDaysUpToToday } from '../dateFilter';
import { ChainCheckBalanceNoteStore } from './ChainCheckBalanceNoteStore';
import {
  getDuoChainCheckBalanceFilterGeometry,
  updateDuoChainFilterRowWidth,
} from './filterGeometry';

/** The shop's statement with its head office. */
export const ChainCheckBalanceNoteScreen = observer(function ChainCheckBalanceNoteScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { isDuoDevice } = useDuoDisplay();
  const [rowWidth, setRowWidth] = useState(0);
  const [store] = useState(() => new ChainCheckBalanceNoteStore());
  const { primaryFilters, date, summary, supplier } = store;
  const geometry = getDuoChainCheckBalanceFilterGeometry(
    rowWidth,
    isDuoDevice,
    primaryFilters.length,
    ScreenScale.fontSize(100) / 100,
  );
  const reload = () => store.reload().catch(showError);
  useDaysUpToToday(date, reload);

  useEffect(() => onMoneyMoved(() => store.reload().catch(() => undefined)), [store]);

  function pay() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.provider.payingMoney)) return;
    navigation.navigate('CustomerPayScreen', {
      type: PartyPaymentType.supplierPay,
      dwxxData: supplier,
      completeHandler: reload,
    });
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('chainCheckBalanceNote')} />
      <DuoContentSafeAreaView>
        <View style={styles.filters}>
          <View
            style={[geometry.rowStyle, styles.row]}
            onLayout={({ nativeEvent }) => {
              const { width } = nativeEvent.layout;
              setRowWidth((previous) => updateDuoChainFilterRowWidth(previous, width));
            }}
          >
            <FilterBar
              items={primaryFilters}
              style={[geometry.primaryStyle, styles.bar]}
              filterItemStyle={[geometry.primaryItemStyle, styles.item]}
              navigation={navigation}
              onUpdateFilterParam={reload}
            />
            <FilterBar
              items={[date]}
              style={[geometry.dateStyle, styles.bar]}
              filterItemStyle={[geometry.dateItemStyle, styles.item]}
              navigation={navigation}
              onUpdateFilterParam={reload}
            />
          </View>
        </View>
        <View style={styles.summary}>
          <Text style={styles.summaryTitle}>{summary.title}</Text>
          <Text style={styles.summaryValue}>{summary.value}</Text>
          {supplier ? <SecondaryButton isSmall text={t('payingMoney')} onPress={pay} /> : null}
        </View>
        <PagedList
          store={store}
          sections={store.sections}
          renderSectionHeader={({ section }) => <DayHeader day={section.key} />}
          renderItem={({ item }) => <StatementItemCell item={item} party={TargetType.supplier} />}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    filters: { padding: 8, backgroundColor: colors.qk_secondaryBackgroundColor },
    // On a phone the second bar would stand beside the screen.
    row: { flexWrap: 'wrap' },
    bar: {
      height: 36,
      marginVertical: 4,
      borderRadius: 18,
      borderBottomWidth: 0,
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    item: { height: 36 },
    summary: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 20,
    },
    summaryTitle: text.body,
    summaryValue: { ...text.amount, flex: 1 },
  });
}
