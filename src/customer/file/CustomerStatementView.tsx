/*
 * Shows a customer's statement as a tab of his page: the days it covers, the sums, and the entries
 * grouped by day. A BalanceNoteStore holds the range and the entries; a new day or moved money
 * makes it reload, and the list draws from it. The row on top leads to the full statement page for
 * the same customer.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useNewDay } from '../../components/filter/useNewDay';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { DayHeader } from '../../components/list/DayHeader';
import { PagedList } from '../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { onMoneyMoved } from '../../core/events/onMoneyMoved';
import { t } from '../../core/texts/i18n';
import { writtenDay } from '../../core/texts/writtenDay';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BalanceNoteStore } from '../account/BalanceNoteStore';
import { StatementItemCell } from '../account/StatementItemCell';
import { TargetType } from '../TargetType';

interface Props {
  custId: number;
  name: string;
  navigation: ScreenProps['navigation'];
}

/** The last month between the shop and a customer; other days, shops and papers have a page. */
export const CustomerStatementView = observer(function CustomerStatementView(props: Props) {
  const { custId, name, navigation } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const party = { id: custId, name };
  // The store is made for the first customer given and doesn't follow a later custId, so another
  // customer needs a new mount.
  const [store] = useState(() => new BalanceNoteStore(TargetType.customer, party));

  useNewDay({ start: store.startDate, end: store.endDate }, (start, end) => {
    // The dates go into the store first, so that the reload after it works with the new range. Its
    // failure is swallowed here, as nothing awaits it and it would end as an unhandled rejection.
    store.updateSearchDate(start, end);
    store.reload().catch(() => undefined);
  });
  // onMoneyMoved returns the function that stops it, and the effect passes that on as its cleanup.
  useEffect(() => onMoneyMoved(() => store.reload().catch(() => undefined)), [store]);

  // The sums are keyed by their titles, so two of them must not share one.
  return (
    <View style={styles.page}>
      <ListViewTextArrowCell
        title={`${writtenDay(store.startDate)} ${t('to')} ${writtenDay(store.endDate)}`}
        value={t('more')}
        tapHandler={() =>
          navigation.navigate('BalanceNoteScreen', {
            targetType: TargetType.customer,
            dwxxData: party,
          })
        }
      />
      <View style={styles.sums}>
        {store.sumItems.map(({ title, value }) => (
          <View key={title} style={styles.sum}>
            <Text style={styles.note}>{title}</Text>
            <Text style={styles.value}>{value}</Text>
          </View>
        ))}
      </View>
      <PagedList
        store={store}
        sections={store.sections}
        renderSectionHeader={({ section }) => <DayHeader day={section.key} />}
        renderItem={({ item }) => <StatementItemCell item={item} party={TargetType.customer} />}
      />
    </View>
  );
});

/**
 * A third of the width for a sum puts three in a row, and flexWrap sends further ones to the next.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1 },
    sums: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      paddingBottom: 6,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    sum: { width: '33.3%', alignItems: 'center', padding: 4, gap: 2 },
    note: { ...text.note, textAlign: 'center' },
    value: { ...text.value, textAlign: 'center' },
  });
}
