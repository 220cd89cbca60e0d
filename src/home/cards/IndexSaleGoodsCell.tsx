import { observer } from 'mobx-react-lite';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { DividerLineV } from '../../components/list/DividerLineV';
import type { PieEntry } from '../../components/picture/PieView';
import { PieView } from '../../components/picture/PieView';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { useDuoDisplay } from '../../duo/useDuoDisplay';
import type { HomeFigures } from '../HomeFiguresStore';
import { CellIcon } from './CellIcon';
import { CellTextItem, type FigureItem } from './CellTextItem';
import { DuoPie } from './DuoPie';
import { ItemTopView } from './ItemTopView';

interface Props {
  salesDiary: HomeFigures['salesDiary'];
  /** The user may see what was sold. */
  hasFigures: boolean;
  showsNumbers: boolean;
  /** Left out for whom the sums aren't meant: shares tell of them. */
  pieData?: PieEntry[];
  currencyUnit: string;
  goodsUnit: string;
  onItemClick: () => void;
  onAdd?: () => void;
}

const TABLET_WIDTH = 600;
const FIGURES_IN_ROW_FROM = 800;
const TABLET_PIE_WIDTH = 280;

/** What was sold: the sums, and the classes of goods that they come from. */
export const IndexSaleGoodsCell = observer(function IndexSaleGoodsCell(props: Props) {
  const { salesDiary, hasFigures, showsNumbers, pieData, currencyUnit, goodsUnit } = props;
  const { onItemClick, onAdd } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width } = useLayout();
  const { isDuo } = useDuoDisplay();
  const { isUnknown } = stores.homeFigures;
  const isWide = width >= TABLET_WIDTH;

  const bills = { title: t('order'), num: salesDiary.salesBillNum, unit: t('bill') };
  const highest = {
    title: t('single_price_highest'),
    num: salesDiary.maxSalesMoney,
    unit: currencyUnit,
  };
  const total = { title: t('totalSum'), num: salesDiary.totalMoney, unit: currencyUnit };
  const most = { title: t('single_count_most'), num: salesDiary.maxSalesNum, unit: goodsUnit };
  // Without the shares there is as much room on a phone.
  const hasRows = !pieData || (isWide && (!isDuo || width >= FIGURES_IN_ROW_FROM));
  const figure = (item: FigureItem) => (
    <CellTextItem
      key={item.title}
      {...item}
      showsNumbers={showsNumbers}
      isMain={item === total}
      isStacked={!hasRows}
    />
  );

  return (
    <View style={styles.card}>
      <ItemTopView
        iconRequire={<CellIcon kind="sale" />}
        title={t('sale_product')}
        onTopClick={onItemClick}
        onAdd={onAdd}
        taskStepKey="createSalesBill"
      />
      {hasFigures ? (
        <View style={styles.content}>
          <TouchableOpacity activeOpacity={0.7} style={styles.figures} onPress={onItemClick}>
            {hasRows ? (
              <>
                <View style={styles.row}>{figure(total)}</View>
                <View style={styles.row}>{[bills, highest, most].map(figure)}</View>
              </>
            ) : (
              [total, bills, highest, most].map(figure)
            )}
          </TouchableOpacity>
          {pieData && (isWide || isDuo) && <DividerLineV />}
          {pieData && isDuo && <DuoPie pieData={pieData} isUnknown={isUnknown} />}
          {pieData && !isDuo && (
            <PieView
              pieData={pieData}
              chartWidth={isWide ? TABLET_PIE_WIDTH : (width - 40) / 2}
              isUnknown={isUnknown}
            />
          )}
        </View>
      ) : null}
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    card: {
      paddingHorizontal: 16,
      paddingTop: 6,
      paddingBottom: 12,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    content: { flexDirection: 'row', gap: 16 },
    figures: { flex: 1, justifyContent: 'space-evenly', gap: 12 },
    row: { flexDirection: 'row', gap: 16 },
  });
}
