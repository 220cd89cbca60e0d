import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PagedList } from '../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type CategoryBills, IncomeExpensesDetailsStore } from './IncomeExpensesDetailsStore';
import { InExpBillRow } from './InExpBillRow';

/** The bills behind the sum of a category. */
export const IncomeExpensesDetailsScreen = observer(function IncomeExpensesDetailsScreen({
  navigation,
  route,
}: ScreenProps<CategoryBills>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new IncomeExpensesDetailsStore(route.params));

  useEffect(() => {
    const renew = () => store.reload().catch(() => undefined);
    return EventBus.on(EventTypes.SYNC_IN_EXP, renew);
  }, [store]);

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('detail')} />
      <DuoContentSafeAreaView style={styles.page}>
        <PagedList
          store={store}
          renderItem={({ item }) => (
            <InExpBillRow
              bill={item}
              showDate
              onPress={() =>
                navigation.navigate('IncomeExpensesEditorScreen', {
                  id: item.billId,
                  inExpType: item.inExpType,
                })
              }
            />
          )}
        />
      </DuoContentSafeAreaView>
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
