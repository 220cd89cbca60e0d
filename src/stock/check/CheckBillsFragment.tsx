import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { HistoryPage } from '../../bill/history/HistoryPage';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { GoodsPageProps } from '../../goods/list/GoodsIndexScreen';
import { CheckBillCell } from './CheckBillCell';
import { CheckBillHistoryStore } from './CheckBillHistoryStore';
import type { CheckBill } from './checkPlans';
import { useCheckUpdates } from './useCheckUpdates';

/** What was counted, by whom and when, whatever plan it belongs to. */
export const CheckBillsFragment = observer(function CheckBillsFragment(props: GoodsPageProps) {
  const { navigation, title } = props;
  const [store] = useState(() => new CheckBillHistoryStore());
  useCheckUpdates(() => store.reload());
  const open = ({ id }: CheckBill) => navigation.navigate('CheckPlanBillScreen', { billId: id });
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView>
        <HistoryPage
          store={store}
          navigation={navigation}
          placeholder={t('searchByNoNameCodeRemark')}
          searchHistoryKey="checkBill"
          autoTypes={['tenantSpu', 'billNo']}
          estimatedItemSize={66}
          onFound={open}
          renderItem={({ item }) => <CheckBillCell bill={item} onPress={() => open(item)} />}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});
