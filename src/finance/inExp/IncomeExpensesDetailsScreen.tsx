import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { PagedList } from '../../components/list/PagedList';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type CategoryBills, IncomeExpensesDetailsStore } from './IncomeExpensesDetailsStore';
import { InExpBillRow } from './InExpBillRow';

/** The bills behind the sum of a category. */
export const IncomeExpensesDetailsScreen = observer(function IncomeExpensesDetailsScreen({
  navigation,
  route,
}: ScreenProps<CategoryBills>) {
  const [store] = useState(() => new IncomeExpensesDetailsStore(route.params));

  useEffect(() => {
    const renew = () => store.reload().catch(() => undefined);
    return EventBus.on(EventTypes.SYNC_IN_EXP, renew);
  }, [store]);

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('detail')} />
      <DuoContentSafeAreaView>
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
    </Page>
  );
});
