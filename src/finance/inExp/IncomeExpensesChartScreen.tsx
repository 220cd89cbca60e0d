import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { percentText } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { DateYMDOptionView } from './DateYMDOptionView';
import { IncomeChartStore } from './IncomeChartStore';
import { IncomePieChartView } from './IncomePieChartView';
import { InExpType, inExpTypeNumber } from './InExpType';
import type { CategorySum } from './incomeExpenseApi';
import { KindPages } from './KindPages';

interface Params {
  kind?: InExpType;
  /** Shows one day at first, or a month such as "2026-03". */
  period?: string;
}

/** What the money came in for, and what it was spent on. */
export function IncomeExpensesChartScreen({ navigation, route }: ScreenProps<Params | undefined>) {
  const { kind: first = InExpType.INCOME, period } = route.params ?? {};
  const [inExpType, setInExpType] = useState<InExpType>(first);
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('inExpChart')} />
      <DuoContentSafeAreaView>
        <KindPages
          inExpType={inExpType}
          onChange={setInExpType}
          renderPage={(kind) => <ChartPage kind={kind} period={period} navigation={navigation} />}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
}

interface PageProps extends Pick<ScreenProps, 'navigation'> {
  kind: InExpType;
  period?: string;
}

/** Each kind has its own period. */
const ChartPage = observer(function ChartPage({ kind, period, navigation }: PageProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const [store] = useState(() => new IncomeChartStore(kind, period));
  const load = () => store.reload().catch(showError);

  useEffect(() => {
    const renew = () => store.reload().catch(() => undefined);
    return EventBus.on(EventTypes.SYNC_IN_EXP, renew);
  }, [store]);

  const open = ({ catId }: CategorySum) =>
    navigation.navigate('IncomeExpensesDetailsScreen', {
      catId,
      inExpType: inExpTypeNumber(kind),
      ...store.period,
    });

  return (
    <Page>
      <DateYMDOptionView store={store} onChange={load} />
      <PagedList
        store={store}
        ListHeaderComponent={
          store.isEmptyData ? null : (
            <View style={styles.chart}>
              <IncomePieChartView store={store} />
            </View>
          )
        }
        renderItem={({ item }) => <SumRow sum={item} onPress={() => open(item)} />}
      />
      <View style={[styles.total, { paddingBottom: 12 + bottom }]}>
        <Text style={styles.name}>{t('total')}</Text>
        <Text style={styles.money}>
          {store.isUnknown ? UNKNOWN_SUM : moneyText(store.totalMoney)}
        </Text>
      </View>
    </Page>
  );
});

function SumRow({ sum, onPress }: { sum: CategorySum; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable style={styles.row} accessibilityRole="button" onPress={onPress}>
      <Text style={styles.name} numberOfLines={1}>
        {sum.catName}
        <Text style={styles.note}>{`  ${percentText(sum.ratio)}`}</Text>
      </Text>
      <Text style={styles.money}>{moneyText(sum.money)}</Text>
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const row = {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    paddingHorizontal: 16,
    backgroundColor: colors.qk_secondaryBackgroundColor,
  } as const;
  return StyleSheet.create({
    chart: { marginVertical: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    row: { ...row, height: 50 },
    total: {
      ...row,
      paddingTop: 12,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    name: { ...text.value, flexShrink: 1 },
    note: text.note,
    money: text.amount,
  });
}
