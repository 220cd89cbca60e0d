/*
 * Shows one item of goods as a row with a tick in front and three figures: days unsold, last sale
 * and total stock. The row, the tick and the stock figure each have a press of their own, which
 * open the details, toggle the tick and show the stock. Whether the item is ticked is held by the
 * store, not by the row.
 */
import { observer } from 'mobx-react-lite';
import { Touchable } from '../../components/form/Touchable';
import { Tick } from '../../components/icons/Tick';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { openGoodsDetails } from '../../goods/openGoodsDetails';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsFiguresRow } from '../../statistics/GoodsFiguresRow';
import { StockModal } from '../../statistics/tags/StockModal';
import type { OAMarketGoodsStore } from './OAMarketGoodsStore';
import type { MarketGoods } from './OperationsSvc';

interface Props extends Pick<ScreenProps, 'navigation'> {
  item: MarketGoods;
  store: OAMarketGoodsStore;
}

/** Goods that rest. A tick draws only its own row again. */
export const MarketGoodsCell = observer(function MarketGoodsCell(props: Props) {
  const { item, store, navigation } = props;
  // The item itself is the key for asking and for toggling, so both have to get the same one.
  // Reading it during render is what makes observer follow the tick.
  const isOn = store.ticked.has(item);

  // A date whose text comes out empty is shown as "-", so the figure never stands blank.
  return (
    <GoodsFiguresRow
      item={item}
      onPress={() => openGoodsDetails(navigation, item.tenantSpuId)}
      before={
        <Touchable
          role="checkbox"
          aria-checked={isOn}
          aria-label={item.name}
          hitSlop={12}
          onPress={() => store.ticked.toggle(item)}
        >
          <Tick isOn={isOn} />
        </Touchable>
      }
      figures={[
        { title: t('unsalableDayShort'), value: item.unsalableDay },
        {
          title: t('lastSaleDate'),
          value: DateUtl.dateText(item.lastSalesDate) || '-',
        },
        {
          title: t('totalStockNum'),
          value: item.totalStockNum,
          // Only this figure can be pressed; the other two are given no onPress.
          onPress: () => StockModal.show(item),
        },
      ]}
    />
  );
});
