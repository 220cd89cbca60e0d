import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { DayHeader } from '../../components/list/DayHeader';
import { List } from '../../components/list/List';
import { useReading } from '../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { figureText } from '../../core/texts/figureText';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { reportMoney } from '../reportMoney';
import type { DayEndFigure, ShopDayEnd } from '../reportRows';
import type { BusinessDayEndStore } from './BusinessDayEndStore';

interface Params {
  store: BusinessDayEndStore;
  /** The day that was chosen; those before it follow. */
  day: string;
}

const FIGURES: { field: DayEndFigure; title: TextKey; isMoney?: boolean }[] = [
  { field: 'salesMoney', title: 'salesSum', isMoney: true },
  { field: 'salesNum', title: 'salesPieces' },
  { field: 'billNum', title: 'salesBills' },
  { field: 'receiveMoney', title: 'netMoneyReceived', isMoney: true },
];

/** What each shop did on a day, and on those before it in the month. */
export const BusinessDayEndDetailScreen = observer(function BusinessDayEndDetailScreen({
  route,
}: ScreenProps<Params>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { store, day: last } = route.params;
  const month = last.slice(0, 7);
  const days = store.days.filter(({ day }) => day <= last && day.startsWith(month));
  const nothing = t(last < DateUtl.currentDate() ? 'noBusinessThatDay' : 'dayNotOver');
  const { list, isReading, unread } = useReading(() => store.loadMonth(month), { nothing });
  // Else the figures of the day before would be taken for those of the chosen one.
  const isMissing = !isReading && !unread && days.length > 0 && days[0].day !== last;

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('dayEnds')} />
      <DuoContentSafeAreaView>
        <List
          mode="SectionList"
          sections={days.map(({ day, rows }) => ({ key: day, data: rows }))}
          {...list}
          ListHeaderComponent={
            isMissing ? (
              <>
                <DayHeader day={last} />
                <Text style={styles.missing}>{nothing}</Text>
              </>
            ) : null
          }
          keyExtractor={(row: ShopDayEnd) => `${row.proDate} ${row.shopId}`}
          renderSectionHeader={({ section }) => <DayHeader day={section.key} />}
          renderItem={({ item }) => <ShopDay row={item} />}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function ShopDay({ row }: { row: ShopDayEnd }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.shop} numberOfLines={1}>
        {row.vxCaption?.shopId}
      </Text>
      <View style={styles.figures}>
        {/* What somebody may not see isn't in the answer. */}
        {FIGURES.filter(({ field }) => row[field] !== undefined).map((figure) => (
          <View key={figure.field} style={styles.figure}>
            <Text style={styles.note}>{t(figure.title)}</Text>
            <Text style={styles.value}>
              {figure.isMoney ? reportMoney(row[figure.field]) : figureText(row[figure.field])}
            </Text>
          </View>
        ))}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      gap: 10,
      paddingHorizontal: 16,
      paddingVertical: 12,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    missing: { ...text.note, padding: 16 },
    shop: { ...text.value, fontWeight: '500' },
    figures: { flexDirection: 'row', gap: 8 },
    figure: { flex: 1, gap: 4 },
    note: text.caption,
    value: { ...text.body, color: colors.qk_primaryInfoColor },
  });
}
