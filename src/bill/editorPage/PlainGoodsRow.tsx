/*
 * Turns a bill into rows and draws them. `plainRows` picks single lines or whole styles by the
 * store's mode, and `PlainGoodsRow` tells the two apart by class and draws a cell, or a header
 * with its lines below. Presses go to the caller, while deletions go straight to the store.
 */
import { observer } from 'mobx-react-lite';
import { BillEditorDetailItemCell } from '../cells/BillEditorDetailItemCell';
import { SPUEditorHeader } from '../cells/SPUEditorHeader';
import { SPUEditorItem } from '../cells/SPUEditorItem';
import { BillDetailItem } from '../editor/BillDetailItem';
import type { CoreBillEditorStore } from '../editor/CoreBillEditorStore';
import type { SPUItem } from '../editor/SPUItem';

interface StyleSection {
  key: string;
  item: SPUItem;
  data: BillDetailItem[];
}

/**
 * A line is an instance of a class and a section a plain object, which is how a row is told apart
 * when drawn. `BillDetailItem` therefore has to stay a real import, not one of a type only.
 */
export type PlainRow = BillDetailItem | StyleSection;

/** The lines of a bill, or its styles, as the user wants to see them. */
export const plainRows = (store: CoreBillEditorStore): PlainRow[] =>
  store.mode === 'SKU' ? store.detailItems : store.sections;

interface Props<Row> {
  store: CoreBillEditorStore;
  row: Row;
  showPrice: boolean;
  isWide: boolean;
  onLine: (item: BillDetailItem) => void;
  onStyle: (item: SPUItem) => void;
}

/** Goods of a bill between shops, which has neither returns nor gifts. */
export const PlainGoodsRow = observer(function PlainGoodsRow(props: Props<PlainRow>) {
  const { store, row, showPrice, isWide, onLine, onStyle } = props;
  if (row instanceof BillDetailItem) {
    return (
      <BillEditorDetailItemCell
        item={row}
        marks={[]}
        isWide={isWide}
        hidesPrice={!showPrice}
        onPress={() => onLine(row)}
        onDelete={() => store.deleteDetailItem(row.key)}
      />
    );
  }
  const { item, data } = row;
  // A style without lines draws nothing, so no header is left standing alone.
  if (!item.detailItems.length) return null;
  return (
    <>
      <SPUEditorHeader
        item={item}
        marks={[]}
        showPrice={showPrice}
        onPress={() => onStyle(item)}
        onDelete={() => store.deleteSPUItem(item.goodsItem.spuID)}
      />
      {data.map((line) => (
        <SPUEditorItem
          key={line.key}
          item={line}
          showPrice={showPrice}
          isWide={isWide}
          onPress={() => onLine(line)}
          onDelete={() => store.deleteDetailItem(line.key)}
        />
      ))}
    </>
  );
});
