import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { HighlightText } from '../../components/form/HighlightText';
import { Tick } from '../../components/icons/Tick';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { GoodsRow } from '../GoodsRow';
import { salePriceText } from '../prices/salePriceOf';
import { useGoodsSelectionStore } from './useGoodsSelectionStore';

const PICTURE_SIZE = 90;
export const GOODS_ROW_HEIGHT = PICTURE_SIZE + 20;

/** One style of the picker, which a tap ticks. */
export const GoodsItemView = observer(function GoodsItemView({ goods }: { goods: GoodsRow }) {
  const { store } = useGoodsSelectionStore();
  const styles = withPropsStyles(useTheme(), getStyles);
  const conflict = store.conflictOf(goods.tenantSpuId);
  const isTicked = store.ticked.has(goods);
  const [cover] = goods.docId?.split(',') ?? [];
  const { brandId, classId } = goods.vxCaption ?? {};

  function press() {
    if (conflict) Toast.show(t(conflict));
    else store.toggle(goods);
  }

  return (
    <TouchableOpacity
      style={styles.row}
      accessibilityRole="checkbox"
      accessibilityLabel={`${goods.name} ${goods.code}`}
      aria-checked={isTicked}
      aria-disabled={Boolean(conflict)}
      onPress={press}
    >
      <Tick isOn={isTicked} style={conflict && styles.faded} />
      <KZImageView
        name={goods.name}
        style={[styles.picture, conflict && styles.faded]}
        source={getUrlFromAllByHeight.docURLWithWH(cover, PICTURE_SIZE, PICTURE_SIZE)}
        userInteractionEnabled={false}
      />
      <View style={styles.texts}>
        <HighlightText
          style={[styles.name, conflict && styles.faded]}
          numberOfLines={2}
          text={goods.name}
          keywords={goods.matchedTokens}
        />
        <HighlightText
          style={styles.note}
          numberOfLines={1}
          text={goods.code}
          keywords={goods.matchedTokens}
        />
        {conflict ? (
          <Text style={styles.conflict}>{t(conflict)}</Text>
        ) : (
          <View style={styles.figures}>
            <Text style={styles.price}>{salePriceText(goods)}</Text>
            <Text style={[styles.note, styles.kind]} numberOfLines={1}>
              {[classId, brandId].filter(Boolean).join(' · ')}
            </Text>
          </View>
        )}
      </View>
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    row: {
      height: GOODS_ROW_HEIGHT,
      paddingHorizontal: 15,
      paddingVertical: 10,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    picture: { width: PICTURE_SIZE, height: PICTURE_SIZE, borderRadius: 7 },
    texts: { flex: 1, alignSelf: 'stretch', justifyContent: 'space-between' },
    name: texts(theme).value,
    note: texts(theme).note,
    kind: { flexShrink: 1 },
    figures: { flexDirection: 'row', alignItems: 'baseline', gap: 12 },
    price: texts(theme).amount,
    conflict: { ...texts(theme).note, color: colors.qk_primaryColor },
    faded: { opacity: 0.4 },
  });
}
