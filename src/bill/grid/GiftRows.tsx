import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { known } from '../../components/list/ListBaseStore';
import { mentionError } from '../../components/popup/mentionError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { GroupGoodsSelectionStore } from './GroupGoodsSelectionStore';
import { SizeEditorCell } from './SizeEditorCell';

const HIDDEN = '**';

/** The pieces of a style that are given away, by colour and size. */
export const GiftRows = observer(function GiftRows({ store }: { store: GroupGoodsSelectionStore }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { billStore, item, giftItem, giftColorSizeItems, invData, selectedColors } = store;
  if (!giftColorSizeItems.length) return null;
  return (
    <View style={styles.gifts}>
      <Text style={styles.giftTitle}>{t('gift')}</Text>
      {giftColorSizeItems.map((cell) => (
        <SizeEditorCell
          key={cell.key}
          color={cell.color.name}
          size={cell.size.name}
          num={giftItem.details.get(cell.key)?.num}
          stock={billStore.showInv ? HIDDEN : known(invData, invData?.[cell.key]?.stockNum)}
          unit={item.goodsItem.unitName}
          disabled={!selectedColors.length}
          enableNegative={Boolean(billStore.enableNegativeGoods)}
          onValueChange={(num) => store.updateGiftDetails(cell, num)}
          onValueStepped={(step) => store.stepGiftDetails(cell, step).catch(mentionError)}
          onDeletePress={() => store.deleteGift(cell)}
        />
      ))}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    gifts: { marginTop: 11 },
    giftTitle: {
      ...text.note,
      height: 40,
      lineHeight: 40,
      paddingLeft: 21,
      color: colors.qk_secondaryInfoColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}
