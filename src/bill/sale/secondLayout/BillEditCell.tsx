import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import type { SwipeAction } from '../../../components/list/SwipeRow';
import { t } from '../../../core/texts/i18n';
import { ownedNavigation } from '../../../duo/ownedNavigation';
import type { BillDetailItem } from '../../editor/BillDetailItem';
import { StrideShopStockStore } from '../../goodsRecords/StrideShopStockStore';
import { showOtherStock } from '../../goodsRecords/showOtherStock';
import { LineCard } from '../../lineCard/LineCard';
import { LineChanges } from '../../lineCard/LineChanges';
import type { SaleRow } from '../saleSections';
import { ownLineMarks } from '../screen/lineMarks';
import type { SaleEditorSession } from '../screen/SaleEditorSession';
import { openLine, removeLine, useTint } from '../screen/saleLine';

// Plain values: a change of one line draws that line anew, not the list.
interface Props
  extends Pick<SaleRow<BillDetailItem>, 'item' | 'isGift' | 'matchAct' | 'actDisable'> {
  editor: SaleEditorSession;
}

/** A line of the sale. A swipe leads to what the customer and the other shops have of the goods. */
export const BillEditCell = observer(function BillEditCell(props: Props) {
  const { editor, item, isGift } = props;
  const { store, navigation, lineEntries } = editor;
  const { goodsItem } = item;
  const changes = useMemo(() => new LineChanges(item, store), [item, store]);
  const compId = store.customer?.id;

  const otherShops: SwipeAction = {
    text: t('otherShopStock'),
    isSafe: true,
    onPress() {
      const { navigate } = ownedNavigation(navigation);
      showOtherStock(goodsItem, () => navigate('MutilShopInventoryScreen', { goodsItem }));
    },
  };
  const records: SwipeAction = {
    text: t('buyRecords'),
    isSafe: true,
    onPress: () =>
      navigation.navigate('BuyRecordScreen', { billType: store.billType, compId, goodsItem }),
  };

  return (
    <LineCard
      item={item}
      isGift={isGift}
      billStore={store}
      marks={ownLineMarks(store, item, props).filter((mark) => mark !== 'giftMark')}
      backgroundColor={useTint(props)}
      actions={[
        ...(StrideShopStockStore.isOffered ? [otherShops] : []),
        ...(compId ? [records] : []),
      ]}
      onNumChange={(next) => lineEntries.add(changes.changeNum(next))}
      onPriceChange={(realPrice) => changes.changePrice(realPrice)}
      onPress={() => openLine(editor, item)}
      onDelete={() => removeLine(editor, item, isGift)}
    />
  );
});
