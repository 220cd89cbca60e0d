import { observer } from 'mobx-react-lite';
import { BillEditorDetailItemCell } from '../../bill/cells/BillEditorDetailItemCell';
import { SPUEditorHeader } from '../../bill/cells/SPUEditorHeader';
import { SPUEditorItem } from '../../bill/cells/SPUEditorItem';
import type { BillDetailItem } from '../../bill/editor/BillDetailItem';
import type { SPUItem } from '../../bill/editor/SPUItem';
import { stockWarnings } from '../../bill/sale/screen/lineMarks';
import type { ShopBillSession } from './ShopBillSession';

// The rows get nothing that is made anew for each scanned piece: only the one that changes is drawn.

interface LineProps {
  editor: ShopBillSession;
  line: BillDetailItem;
  isWide: boolean;
}

/** A colour and size, where the user wants to see the lines of a bill. */
export const ShopBillLineRow = observer(function ShopBillLineRow(props: LineProps) {
  const { editor, line, isWide } = props;
  const { store } = editor;
  return (
    <BillEditorDetailItemCell
      item={line}
      marks={stockWarnings(store, [line])}
      isWide={isWide}
      hidesPrice={!store.enableShowPrice}
      onPress={() => editor.openLine(line)}
      onDelete={() => store.deleteDetailItem(line.key)}
    />
  );
});

interface StyleProps {
  editor: ShopBillSession;
  style: SPUItem;
  /** Its colours and sizes are listed below it. */
  isOpen: boolean;
  isWide: boolean;
}

/** A style with its colours and sizes. */
export const ShopBillStyleRows = observer(function ShopBillStyleRows(props: StyleProps) {
  const { editor, style, isOpen, isWide } = props;
  const { store } = editor;
  const { detailItems, goodsItem } = style;
  if (!detailItems.length) return null;
  return (
    <>
      <SPUEditorHeader
        item={style}
        marks={isOpen ? [] : stockWarnings(store, detailItems)}
        showPrice={store.enableShowPrice}
        onPress={() => editor.openStyle(style)}
        onDelete={() => store.deleteSPUItem(goodsItem.spuID)}
      />
      {isOpen
        ? detailItems.map((line) => (
            <SPUEditorItem
              key={line.key}
              item={line}
              marks={stockWarnings(store, [line])}
              showPrice={store.enableShowPrice}
              isWide={isWide}
              onPress={() => editor.openLine(line)}
              onDelete={() => store.deleteDetailItem(line.key)}
            />
          ))
        : null}
    </>
  );
});
