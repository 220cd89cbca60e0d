import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { figureText } from '../../core/texts/figureText';
import { moneyText } from '../../core/texts/moneyText';
import type { ComparisonItem, ComparisonRow } from './diaryItems';
import { ItemCell } from './ItemCell';

interface Props {
  item?: ComparisonItem;
  custom?: boolean;
}

/** The number with which a text begins, so that a percentage reads as its number. */
const numberOf = (text = '') => Number.parseFloat(text) || 0;

/** Shares and "--" stay as they are. */
function readable(text = '', isMoney = false) {
  if (!/^-?\d+(\.\d+)?$/.test(text)) return text;
  return (isMoney ? moneyText : figureText)(Number(text));
}

const hasRisen = ({ current, last }: ComparisonRow) => numberOf(current) > numberOf(last);

/** A figure of all shops, which folds out into that of each. */
export function WrapItemCell({ item, custom = false }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [show, setShow] = useState(false);
  const [head, ...shops] = item?.data ?? [];
  if (!head) return null;

  const cell = (row: ComparisonRow, improve = hasRisen(row)) => ({
    text0: row.shopName,
    text1: readable(row.last, item?.isMoney),
    text2: readable(row.current || row.value, item?.isMoney),
    text3: row.linkRatio ?? '',
    improve,
    custom,
  });
  if (!shops.length) return <ItemCell {...cell(head)} />;

  return (
    <View>
      <Pressable
        role="button"
        aria-expanded={show}
        style={styles.head}
        onPress={() => setShow(!show)}
      >
        <ItemCell {...cell(head, head.improve)} style={styles.headCell} />
        <View style={styles.arrow}>
          <IconFont name={show ? 'ic_arrow_10_up' : 'ic_arrow_10_down'} size={9} color="#8C8C8C" />
        </View>
      </Pressable>
      {show &&
        shops.map((row, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two shops may have the same name
          <ItemCell key={index} {...cell(row)} style={styles.shop} />
        ))}
    </View>
  );
}

/** The column of the arrow that folds a figure out. */
export const ARROW_WIDTH = 25;

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    head: { flexDirection: 'row', alignItems: 'center' },
    headCell: { flex: 1 },
    arrow: { width: ARROW_WIDTH, alignItems: 'center', justifyContent: 'center' },
    shop: {
      minHeight: 50,
      paddingRight: ARROW_WIDTH,
      backgroundColor: colors.qk_tertiaryBackgroundColor,
    },
  });
}
