import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { BillType } from '../../bill/BillType';
import type { BillDetailItem } from '../../bill/editor/BillDetailItem';
import type { SPUItem } from '../../bill/editor/SPUItem';
import { type CheckBillEditorStore, stockText } from './CheckBillEditorStore';
import type { CheckEditorSession } from './CheckEditorSession';
import { CheckGoodsCell } from './CheckGoodsCell';
import { CheckSkuRow, SkuHeadRow } from './CheckSkuRow';

function figuresOf(store: CheckBillEditorStore, line: BillDetailItem) {
  return {
    stock: stockText(store.stockOf(line), store.showInv),
    counted: line.num,
    difference: stockText(store.differenceOf(line), store.showInv),
  };
}

const GOODS = { priceType: 'none', billType: BillType.CHECK };

function openLine({ store, navigation }: CheckEditorSession, item: BillDetailItem) {
  navigation.navigate('BillDetailEditor', { store, item, ...GOODS });
}

interface LineProps {
  editor: CheckEditorSession;
  line: BillDetailItem;
}

export const CheckedLineRow = observer(function CheckedLineRow({ editor, line }: LineProps) {
  const { store } = editor;
  const { docId, name, code, colorName, sizeName } = line.goodsItem;
  return (
    <CheckGoodsCell
      docId={docId}
      name={name}
      details={[code, colorName, sizeName]}
      rem={line.rem}
      figures={figuresOf(store, line)}
      onPress={() => openLine(editor, line)}
      onDelete={() => store.deleteDetailItem(line.key)}
    />
  );
});

const CheckedSkuRow = observer(function CheckedSkuRow({ editor, line }: LineProps) {
  const { store } = editor;
  const { colorName, sizeName } = line.goodsItem;
  return (
    <CheckSkuRow
      color={colorName}
      size={sizeName}
      {...figuresOf(store, line)}
      onPress={() => openLine(editor, line)}
      onDelete={() => store.deleteDetailItem(line.key)}
    />
  );
});

interface StyleProps {
  editor: CheckEditorSession;
  style: SPUItem;
  isOpen: boolean;
}

/** A style with its colours and sizes. */
export const CheckedStyleRows = observer(function CheckedStyleRows(props: StyleProps) {
  const { editor, style, isOpen } = props;
  const { store, navigation } = editor;
  const lines = style.detailItems;
  if (!lines.length) return null;
  const { docId, name, code, spuID } = style.goodsItem;
  const { stockNum, diffNum } = store.figuresOf(style);
  return (
    <>
      <CheckGoodsCell
        docId={docId}
        name={name}
        details={[code]}
        figures={{
          stock: stockText(stockNum, store.showInv),
          counted: style.totalNum,
          difference: stockText(diffNum, store.showInv),
        }}
        isOpen={isOpen}
        onToggle={() =>
          runInAction(() => {
            style.isCollapse = !style.isCollapse;
          })
        }
        onPress={() =>
          navigation.navigate('GroupGoodsSelectionScreen', {
            store,
            item: store.newStyle(style.goodsItem),
            ...GOODS,
          })
        }
        onDelete={() => store.deleteSPUItem(spuID)}
      />
      {isOpen ? <SkuHeadRow /> : null}
      {isOpen
        ? lines.map((line) => <CheckedSkuRow key={line.key} editor={editor} line={line} />)
        : null}
    </>
  );
});
