import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { BillGoodsList } from '../../editorPage/BillGoodsList';
import { BillRemark } from '../../editorPage/BillRemark';
import { GoodsButtons } from '../../editorPage/GoodsButtons';
import { ExpectedDate } from '../screen/ExpectedDate';
import { onScanCode } from '../screen/onScanCode';
import type { SaleEditorSession } from '../screen/SaleEditorSession';
import { SaleRow } from '../screen/SaleRow';
import { BillEditCell } from './BillEditCell';
import { StaffAndDate } from './StaffAndDate';

/** The goods of the sale, each colour and size a line, below who sells them and when. */
export const SaleGoodsPane = observer(function SaleGoodsPane(props: { editor: SaleEditorSession }) {
  const { editor } = props;
  const { store } = editor;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.pane}>
      <StaffAndDate editor={editor} />
      <BillGoodsList
        rows={store.saleSections}
        renderItem={({ item: row }) =>
          row.isActHeader ? (
            <SaleRow editor={editor} row={row} isWide={false} />
          ) : (
            <BillEditCell
              editor={editor}
              item={row.item}
              isGift={row.isGift}
              matchAct={row.matchAct}
              actDisable={row.actDisable}
            />
          )
        }
        isReady
        header={
          <GoodsButtons
            onScan={() => onScanCode(store)}
            onAdd={() => {
              store.tracking.trackSaleFeatureOpen('goods_add', 'browse');
              editor.openGoodsPicker();
            }}
          />
        }
        footer={
          <View style={styles.footer}>
            <ExpectedDate store={store} />
            <BillRemark store={store} />
          </View>
        }
      />
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    pane: {
      flex: 1,
      borderTopLeftRadius: 8,
      borderTopRightRadius: 8,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    footer: { margin: 10, borderRadius: 8, overflow: 'hidden' },
  });
}
