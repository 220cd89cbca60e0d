import { useRef } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { HighlightText } from '../../components/form/HighlightText';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { SwipeRow, type SwipeRowHandle } from '../../components/list/SwipeRow';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import { moneyText } from '../../core/moneyText';
import type { GoodsRow } from '../GoodsRow';
import { salePriceOf } from '../prices/salePriceOf';

interface Props {
  goods: GoodsRow;
  onPress: () => void;
  /** Opens the figures of the goods by colour and size. */
  onOpenSheet: () => void;
  onLongPress?: () => void;
  /** Nothing while goods aren't being ticked. */
  isTicked?: boolean;
}

export const CARD_HEIGHT = 116;
const PICTURE_SIZE = 90;

/** What a price looks like; one that the user may not see comes masked. */
export const priceText = (goods: GoodsRow) => {
  const price = salePriceOf(goods);
  return typeof price === 'number' ? moneyText(price) : price;
};

/** One style of the list. A swipe to the left, or a tap on the figures, opens its sheet. */
export function GoodsCard({ goods, onPress, onOpenSheet, onLongPress, isTicked }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const row = useRef<SwipeRowHandle>(null);
  const { docId, name, code, matchedTokens, invNum = 0, salesNum = 0, movingNum = 0 } = goods;
  const [cover] = docId?.split(',') ?? [];

  function openSheet() {
    row.current?.close();
    onOpenSheet();
  }

  const action = {
    ...{ text: t('stockFigures'), backgroundColor: colors.qk_blueColor, onPress: openSheet },
  };
  const isPicking = isTicked !== undefined;
  return (
    <SwipeRow ref={row} rightActions={isPicking ? [] : [action]} onOpen={openSheet}>
      <TouchableOpacity
        style={styles.card}
        accessibilityRole={isPicking ? 'checkbox' : 'button'}
        accessibilityLabel={`${name} ${code}`}
        aria-checked={isTicked}
        onPress={onPress}
        onLongPress={onLongPress}
      >
        {isPicking ? (
          <IconFont
            name={isTicked ? 'ic_checkbox_sel' : 'ic_checkbox_nor'}
            size={20}
            color={isTicked ? '#FF584D' : '#C8C8C8'}
          />
        ) : null}
        <KZImageView
          style={styles.picture}
          source={getUrlFromAllByHeight.docURLWithWH(cover, PICTURE_SIZE, PICTURE_SIZE)}
          userInteractionEnabled={false}
        />
        <View style={styles.texts}>
          <HighlightText
            style={styles.name}
            numberOfLines={1}
            text={name}
            keywords={matchedTokens}
          />
          <HighlightText
            style={styles.note}
            numberOfLines={1}
            text={code}
            keywords={matchedTokens}
          />
          <Text style={styles.price}>{priceText(goods)}</Text>
          <Touchable
            style={styles.figures}
            hitSlop={8}
            accessibilityRole="button"
            accessibilityLabel={`${name} ${t('stockFigures')}`}
            onPress={isPicking ? onPress : onOpenSheet}
          >
            <Figure title={t('inventory')} num={invNum} />
            <Figure title={t('soldNum')} num={salesNum} />
            {movingNum ? <Figure title={t('movingNum')} num={movingNum} /> : null}
          </Touchable>
        </View>
      </TouchableOpacity>
    </SwipeRow>
  );
}

function Figure({ title, num }: { title: string; num: number }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Text style={styles.note}>
      {title} <Text style={styles.num}>{num}</Text>
    </Text>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      height: CARD_HEIGHT,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 15,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: PICTURE_SIZE, height: PICTURE_SIZE },
    texts: { flex: 1, gap: 3 },
    name: text.name,
    note: text.note,
    price: { ...text.amount, color: colors.qk_redColor },
    figures: { flexDirection: 'row', gap: 16 },
    num: { color: colors.qk_primaryInfoColor, fontWeight: '500' },
  });
}
