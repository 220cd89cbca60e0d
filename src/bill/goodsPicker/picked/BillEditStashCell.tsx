import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { BillDetailItem } from '../../editor/BillDetailItem';
import { shownNum } from '../../editor/enteredNum';
import { LineCard } from '../../lineCard/LineCard';
import type { GoodsAddStore } from '../GoodsAddStore';

interface Props {
  line: BillDetailItem;
  store: GoodsAddStore;
  /** Its pieces are given away. */
  isGift?: boolean;
}

/** Goods that are picked, with their price and quantity; a swipe puts them back. */
export const BillEditStashCell = observer(function BillEditStashCell(props: Props) {
  const { line, store, isGift = false } = props;
  const { goodsItem } = line;
  return (
    <LineCard
      item={line}
      isGift={isGift}
      billStore={store.editStore}
      onNumChange={(next) =>
        store.changeNum(goodsItem, next(shownNum(store.editStore, line.num)), isGift)
      }
      onPriceChange={(price) => runInAction(() => line.agreePrice(price))}
      onDelete={() => store.drop(goodsItem, isGift)}
    />
  );
});
