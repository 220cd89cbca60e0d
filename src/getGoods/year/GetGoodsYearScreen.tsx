import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { ScrollView } from 'react-native';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PullToRefresh } from '../../platform/PullToRefresh';
import { useSupplierPlatform } from '../SupplierPlatformContext';
import { BuyingYearStore } from './BuyingYearStore';
import { StatMonthView } from './StatMonthView';

/** What the shop got in a year; a month leads to its days. */
export const GetGoodsYearScreen = observer(function GetGoodsYearScreen({
  navigation,
}: ScreenProps) {
  const platform = useSupplierPlatform();
  const [store] = useState(() => new BuyingYearStore(platform));
  const { read, isRefreshing, emptiness } = useReading(() => store.load());

  const openMonth = useCallback(
    (month: string) => {
      store.chooseMonth(month);
      navigation.navigate('GetGoodsScreenV3', {
        start: DateUtl.getMonthFirstDay(month),
        end: DateUtl.getMonthFinalDay(month),
        // They don't count in the month's figures.
        withoutPhotos: true,
      });
    },
    [store, navigation],
  );
  const showYear = useCallback(
    (year: number) => {
      store.load(year).catch(showError);
    },
    [store],
  );

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('deliveryStatistics')} />
      <DuoContentSafeAreaView>
        <ScrollView refreshControl={<PullToRefresh refreshing={isRefreshing} onRefresh={read} />}>
          {store.isRead ? (
            <StatMonthView store={store} onMonthChange={openMonth} onYearChange={showYear} />
          ) : (
            emptiness
          )}
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});
