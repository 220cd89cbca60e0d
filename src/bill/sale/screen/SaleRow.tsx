import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import type { Activity } from '../../../core/Activity';
import { BillType } from '../../BillType';
import { ActSectionHeader } from '../../cells/ActSectionHeader';
import { BillEditorDetailItemCell } from '../../cells/BillEditorDetailItemCell';
import { SPUEditorHeader } from '../../cells/SPUEditorHeader';
import { SPUEditorItem } from '../../cells/SPUEditorItem';
import type { BillDetailItem } from '../../editor/BillDetailItem';
import type { SPUItem } from '../../editor/SPUItem';
import type { ActHeader, SaleRow as Row, StyleRow } from '../saleSections';
import { lineMarks, ownLineMarks, stockWarnings, variantMarks } from './lineMarks';
import type { SaleEditor } from './SaleEditor';
import { openLine, removeLine, useTint } from './saleLine';
import { switchPromotion } from './switchPromotion';

interface Props {
  editor: SaleEditor;
  row: ActHeader | Row<BillDetailItem> | Row<StyleRow>;
  isWide: boolean;
}

/** A row of the sale: the head of a promotion, a line, or a style with its lines. */
export function SaleRow({ editor, row, isWide }: Props) {
  if (row.isActHeader) {
    const { act, ...state } = row.item;
    return act ? (
      <PromotionRow editor={editor} act={act} {...state} />
    ) : (
      <View style={styles.gap} />
    );
  }
  const { matchAct, actDisable, isGift } = row;
  const shared = { editor, matchAct, actDisable, isGift, isWide };
  if (!('data' in row.item)) return <LineRow {...shared} item={row.item} />;
  const { item, data } = row.item;
  return <StyleRows {...shared} item={item} isOpen={data.length > 0} />;
}

// The rows get plain values: a change of one line draws that line anew, not the list.

const PromotionRow = observer(function PromotionRow({
  editor,
  act,
  ...state
}: ActHeader['item'] & Pick<Props, 'editor'> & { act: Activity }) {
  return (
    <ActSectionHeader
      act={act}
      {...state}
      onStateChanged={(isOn) => switchPromotion(editor.store, act, isOn)}
    />
  );
});

interface GoodsRowProps<Item> extends Omit<Props, 'row'> {
  item: Item;
  matchAct?: Activity;
  actDisable: boolean;
  isGift: boolean;
}

const LineRow = observer(function LineRow(props: GoodsRowProps<BillDetailItem>) {
  const { editor, item, isGift, isWide } = props;
  return (
    <BillEditorDetailItemCell
      item={editor.store.shownLine(item)}
      marks={ownLineMarks(editor.store, item, props)}
      backgroundColor={useTint(props)}
      isWide={isWide}
      onPress={() => openLine(editor, item)}
      onDelete={() => removeLine(editor, item, isGift)}
    />
  );
});

function openStyle({ store, navigation }: SaleEditor, { goodsItem }: SPUItem) {
  const item = store.newStyle(goodsItem);
  if (goodsItem.priceBySku) {
    navigation.navigate('DiffPriceGroupGoodsSelScreen', { store, SPUItem: item });
  } else {
    const params = { store, item, priceType: 'sale', billType: BillType.SALE };
    navigation.navigate('GroupGoodsSelectionScreen', params);
  }
}

const StyleRows = observer(function StyleRows(props: GoodsRowProps<SPUItem> & { isOpen: boolean }) {
  const { editor, item, isGift, isWide, isOpen } = props;
  const { store } = editor;
  const lines = item.detailItems;
  const backgroundColor = useTint(props);

  function remove() {
    store.deleteSPUItem(item.goodsItem.spuID, isGift);
    store.tracking.trackSaleFeatureApply('goods_remove', 'spu');
  }

  if (!lines.length) return null;
  return (
    <>
      <SPUEditorHeader
        item={store.shownStyle(item)}
        marks={[
          ...lineMarks(store, lines[0], props),
          ...(isOpen ? [] : stockWarnings(store, lines)),
        ]}
        showPrice={!isGift && lines.length > 1}
        backgroundColor={backgroundColor}
        onPress={() => openStyle(editor, item)}
        onDelete={remove}
      />
      {isOpen
        ? lines.map((line) => (
            <SPUEditorItem
              key={line.key}
              item={store.shownLine(line)}
              marks={variantMarks(store, line, isGift)}
              showPrice={!isGift}
              backgroundColor={backgroundColor}
              isWide={isWide}
              onPress={isGift ? undefined : () => openLine(editor, line)}
              onDelete={() => removeLine(editor, line, isGift)}
            />
          ))
        : null}
    </>
  );
});

const styles = StyleSheet.create({ gap: { height: 10 } });
