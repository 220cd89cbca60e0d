import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { Tick } from '../../components/icons/Tick';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { GoodsRow } from '../../goods/GoodsRow';
import { salePriceText } from '../../goods/prices/salePriceOf';
import { MAX_SELECTION } from './AiTryOnConstants';
import type { AiTryOnSelectStore } from './AiTryOnSelectStore';

interface Props {
  store: AiTryOnSelectStore;
  goods: GoodsRow;
  width: number;
}

/** Goods that a tap adds to the next share. */
export const TryOnGoodsCell = observer(function TryOnGoodsCell({ store, goods, width }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const isTicked = store.ticked.has(goods);
  const [source] = getUrlFromAllByHeight.getCoverFormDocVxCaption(
    goods.vxDocCaptions?.docId,
    'h360',
  );

  function press() {
    if (store.isFullFor(goods)) Toast.show(t('aiTryOnMost', { num: MAX_SELECTION }));
    else store.toggle(goods);
  }

  return (
    <TouchableOpacity
      style={[styles.cell, { width }, isTicked && styles.ticked]}
      accessibilityRole="checkbox"
      accessibilityLabel={`${goods.name} ${goods.code}`}
      aria-checked={isTicked}
      onPress={press}
    >
      <KZImageView
        name={goods.name}
        style={{ width: width - 2, height: width - 2 }}
        source={source}
        userInteractionEnabled={false}
      />
      <View style={styles.tick}>
        <Tick isOn={isTicked} size={22} color={isTicked ? undefined : '#ffffff'} />
      </View>
      <View style={styles.texts}>
        <Text style={styles.name} numberOfLines={1}>
          {goods.name}
        </Text>
        <Text style={styles.price}>{salePriceText(goods)}</Text>
      </View>
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    cell: {
      overflow: 'hidden',
      borderRadius: 12,
      borderWidth: 1,
      borderColor: 'transparent',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    ticked: { borderColor: colors.qk_primaryColor },
    tick: {
      position: 'absolute',
      top: 8,
      right: 8,
      width: 26,
      height: 26,
      borderRadius: 13,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: '#00000040',
    },
    texts: { gap: 4, padding: 10 },
    name: text.value,
    price: text.amount,
  });
}
