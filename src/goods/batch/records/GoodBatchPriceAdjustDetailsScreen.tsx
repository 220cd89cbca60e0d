import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ListFilters } from '../../../components/filter/ListFilters';
import { PagedList } from '../../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { AdjustSpuCell } from './AdjustSpuCell';
import { changeLines } from './changeLines';
import { GoodBatchPriceAdjustDetailsStore } from './GoodBatchPriceAdjustDetailsStore';

interface Params {
  id: number;
  /** "price", or the changed property. */
  propType?: string;
  propName?: string;
}

/** What became of each goods when many were changed at once. */
export const GoodBatchPriceAdjustDetailsScreen = observer(
  function GoodBatchPriceAdjustDetailsScreen({ navigation, route }: ScreenProps<Params>) {
    const { id, propType, propName = t('batchAdjustPrice') } = route.params;
    const styles = withPropsStyles(useTheme(), getStyles);
    const [store] = useState(() => new GoodBatchPriceAdjustDetailsStore(id, propType));
    const { adjustType, operator, adjustDate } = store;
    return (
      <Page>
        <NavigationHeaderWithRoute navigationTitleItem={propName} />
        <DuoContentSafeAreaView>
          <ListFilters
            store={store}
            navigation={navigation}
            hint={t('searchByCodeName')}
            showScan={false}
          />
          <View style={styles.head}>
            <Text style={styles.note}>{[adjustType, operator].filter(Boolean).join('  ')}</Text>
            <Text style={styles.note}>{adjustDate ? DateUtl.dateTimeText(adjustDate) : ''}</Text>
          </View>
          <PagedList
            store={store}
            renderItem={({ item }) => (
              <AdjustSpuCell goods={item}>
                {changeLines(item).map((line) => (
                  <Text key={line} style={styles.change}>
                    {line}
                  </Text>
                ))}
              </AdjustSpuCell>
            )}
          />
        </DuoContentSafeAreaView>
      </Page>
    );
  },
);

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    head: {
      flexDirection: 'row',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
      paddingVertical: 8,
    },
    note: text.note,
    change: { ...text.note, fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
