/*
 * Shows the goods ranking with sales columns or, when the store isn't on sales, with columns for
 * resting goods. Sorting passes through the store and then onRefresh, which has to load the new
 * order. Resting goods get an empty order key, so no column is marked as sorted.
 */
import { observer } from 'mobx-react-lite';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ReportRanking } from '../reports/ReportRanking';
import { GoodStatisticsSaleOrderMode } from '../statisticsConstants';
import type { GoodAnalyseStatisticsStore } from './GoodAnalyseStatisticsStore';
import { goodsSubject, restingColumns, soldColumns } from './goodsColumns';

const { byMoney, byNum } = GoodStatisticsSaleOrderMode;

interface Props {
  store: GoodAnalyseStatisticsStore;
  navigation: ScreenProps['navigation'];
  onRefresh: () => void;
}

/** Goods with what they sold, or since when they don't. */
export const GoodsRanking = observer(function GoodsRanking(props: Props) {
  const { store, navigation, onRefresh } = props;
  return (
    <ReportRanking
      store={store}
      onRefresh={onRefresh}
      rowHeight={64}
      orderBy={{ key: store.isSales ? store.orderBy : '', type: 'desc' }}
      onOrder={(key) => {
        // Any key but 'totalNum' means money, so a further sortable column would need its own case
        // here.
        store.setSaleOrderMode(key === 'totalNum' ? byNum : byMoney);
        onRefresh();
      }}
      subject={goodsSubject(navigation, store.searchToken)}
      columns={store.isSales ? soldColumns() : restingColumns()}
    />
  );
});
