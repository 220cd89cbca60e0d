/*
 * Turns one entry of the purchase list into cells: a single line, or a style header with its lines
 * beneath. Each tap or deletion first asks editor.mayChangeGoods(), and a falsy answer ends it
 * there. A permitted tap navigates to an editor screen that receives the store itself, so changes
 * made there come back through the store; a deletion goes to the store directly. The inner rows
 * are observers, which is how they follow such changes.
 */
import { observer } from 'mobx-react-lite';
import { BillType } from '../bill/BillType';
import { BillEditorDetailItemCell } from '../bill/cells/BillEditorDetailItemCell';
import type { LineMark } from '../bill/cells/LineMarks';
import { SPUEditorHeader } from '../bill/cells/SPUEditorHeader';
import { SPUEditorItem } from '../bill/cells/SPUEditorItem';
import { BillDetailItem } from '../bill/editor/BillDetailItem';
import type { SPUItem } from '../bill/editor/SPUItem';
import { seesCosts } from '../core/rights/seesCosts';
import type { PurchaseEditorSession } from './PurchaseEditorSession';

interface StyleSection {
  key: string;
  item: SPUItem;
  /**
   * An empty array means that the style is folded; the lines drawn are not taken from here.
   */
  data: BillDetailItem[];
}

export type PurchaseRowItem = BillDetailItem | StyleSection;

interface Props {
  editor: PurchaseEditorSession;
  row: PurchaseRowItem;
  isWide: boolean;
}

/** A line of the purchase, or a style with its lines. */
export function PurchaseRow({ editor, row, isWide }: Props) {
  // The class decides, not the fields: a plain copy of a line would fail instanceof and be drawn
  // as a style.
  return row instanceof BillDetailItem ? (
    <LineRow editor={editor} item={row} isWide={isWide} />
  ) : (
    <StyleRows editor={editor} item={row.item} isOpen={row.data.length > 0} isWide={isWide} />
  );
}

function openLine({ store, navigation }: PurchaseEditorSession, item: BillDetailItem) {
  navigation.navigate('BillDetailEditor', {
    store,
    item,
    isWr: store.isWr,
    priceType: seesCosts() ? 'purchase' : 'none',
    billType: BillType.PURCHASE,
  });
}

function openStyle({ store, navigation }: PurchaseEditorSession, { goodsItem }: SPUItem) {
  // Both screens below get what newStyle returns for these goods, not the SPUItem that was tapped.
  const item = store.newStyle(goodsItem);
  // Goods priced by SKU go to a screen of their own, which takes the item under the name SPUItem;
  // the return keeps the second navigation from following.
  if (goodsItem.priceBySku) {
    navigation.navigate('DiffPriceGroupGoodsSelScreen', { store, SPUItem: item });
    return;
  }
  navigation.navigate('GroupGoodsSelectionScreen', {
    store,
    item,
    isWr: store.isWr,
    priceType: 'purchase',
    billType: BillType.PURCHASE,
  });
}

/**
 * A count of -2 gives the return mark, while 0 and 3 give none.
 */
const marksOf = ({ num }: BillDetailItem): LineMark[] => (num < 0 ? ['mainReturn'] : []);

/**
 * Undefined unless the store names suppliers, so the cells get no provider name otherwise.
 */
const providerOf = ({ store }: PurchaseEditorSession, { goodsItem }: BillDetailItem | SPUItem) =>
  store.namesSuppliers ? goodsItem.providerName : undefined;

interface RowProps<Item> {
  editor: PurchaseEditorSession;
  item: Item;
  isWide: boolean;
}

const LineRow = observer(function LineRow({ editor, item, isWide }: RowProps<BillDetailItem>) {
  const { store } = editor;
  return (
    <BillEditorDetailItemCell
      item={item}
      marks={marksOf(item)}
      isWide={isWide}
      hidesPrice={!seesCosts()}
      providerName={providerOf(editor, item)}
      onPress={() => editor.mayChangeGoods() && openLine(editor, item)}
      onDelete={() => editor.mayChangeGoods() && store.deleteDetailItem(item.key)}
    />
  );
});

const StyleRows = observer(function StyleRows(props: RowProps<SPUItem> & { isOpen: boolean }) {
  const { editor, item, isWide, isOpen } = props;
  const { store } = editor;
  // Taken from the style rather than from the section's data, so the header still has its lines to
  // judge by when the style is folded.
  const lines = item.detailItems;
  // Without this, a style whose last line was deleted would keep its header, and every() on an
  // empty list is true, so it would carry the return mark as well.
  if (!lines.length) return null;
  return (
    <>
      <SPUEditorHeader
        item={item}
        marks={lines.every(({ num }) => num < 0) ? ['mainReturn'] : []}
        showPrice={seesCosts()}
        providerName={providerOf(editor, item)}
        onPress={() => editor.mayChangeGoods() && openStyle(editor, item)}
        onDelete={() => editor.mayChangeGoods() && store.deleteSPUItem(item.goodsItem.spuID)}
      />
      {isOpen
        ? lines.map((line) => (
            <SPUEditorItem
              key={line.key}
              item={line}
              showPrice={seesCosts()}
              isWide={isWide}
              onPress={() => editor.mayChangeGoods() && openLine(editor, line)}
              onDelete={() => editor.mayChangeGoods() && store.deleteDetailItem(line.key)}
            />
          ))
        : null}
    </>
  );
});
