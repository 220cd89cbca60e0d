import type { RankingColumn } from '../../components/ranking/RankingTable';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { SpuItemCell } from '../profit/subjectCells';
import { reportMoney } from '../reportMoney';
import type { RankedGoods, ReportedGoods } from '../reportRows';

const dayOf = (time: unknown) => String(time ?? '').split(' ')[0] || '-';

export const goodsSubject = (
  navigation: ScreenProps['navigation'],
  keyword?: string,
): RankingColumn<Partial<ReportedGoods>> => ({
  key: 'goods',
  title: t('goods'),
  width: 170,
  cell: (row) => <SpuItemCell item={row} navigation={navigation} showsPrice keyword={keyword} />,
});

/** What goods sold, and what is left of them. */
export const soldColumns = (): RankingColumn<RankedGoods>[] => [
  { key: 'totalNum', title: t('saleUnitNum'), isSortable: true, cell: (row) => row.totalNum },
  {
    key: 'totalMoney',
    title: t('goodsSalesAmount'),
    isSortable: true,
    cell: (row) => reportMoney(row.totalMoney),
  },
  { key: 'invNum', title: t('stockNum'), cell: (row) => row.invNum },
];

/** Since when goods haven't sold. */
export const restingColumns = (): RankingColumn<RankedGoods>[] => [
  { key: 'unsalableDay', title: t('unsalableDays'), cell: (row) => row.unsalableDay },
  { key: 'lastOutOpTime', title: t('lastSaleDate'), cell: (row) => dayOf(row.lastOutOpTime) },
  { key: 'marketDate', title: t('marketDate'), cell: (row) => dayOf(row.marketDate) },
];
