/*
 * Draws the lower part of a success card: a band of totals side by side, where there are some, and
 * below it rows of title and value. The texts arrive ready to show, so nothing is formatted or
 * worked out here. Both blocks spread one panel object for their sides and background, which makes
 * them look like a single card, and the rows close it with the rounded corners.
 */
import { StyleSheet, Text, View } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { BillInfoItem } from './BillSuccessStore';

interface Props {
  /**
   * Left out or empty, the band isn't drawn at all, so no bare strip with borders remains. Titles
   * are the React keys here, so two totals must not share one.
   */
  totals?: readonly BillInfoItem[];
  /**
   * Titles are keys here too and must differ. An empty list still draws the block, since its
   * border and corners close the card.
   */
  rows: readonly BillInfoItem[];
}

/** What was saved. It goes on below the card at the top as if it were one with it. */
export function SavedInfo({ totals = [], rows }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <>
      {totals.length ? (
        <View style={styles.totals}>
          {totals.map((item) => (
            <View key={item.title} style={styles.total}>
              <Text style={styles.totalTitle}>{item.title}</Text>
              <Text style={styles.totalValue}>{item.value}</Text>
            </View>
          ))}
        </View>
      ) : null}
      <View style={styles.rows}>
        {rows.map(({ title, value, isMain }) => (
          <View key={title} style={styles.row}>
            <Text style={[styles.rowTitle, isMain && styles.mainTitle]}>{title}</Text>
            <Text style={[styles.rowValue, isMain && styles.mainValue]} selectable>
              {value}
            </Text>
          </View>
        ))}
      </View>
    </>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const margin = ScreenScale.marginScale();
  // Neither block adds a top border: the line between them is the bottom border of the totals. A
  // margin or side border changed in one block alone would put a step in the card's edge.
  const panel = {
    marginHorizontal: 14,
    borderLeftWidth: 1,
    borderRightWidth: 1,
    borderColor: colors.qk_primaryBorderColor,
    backgroundColor: colors.qk_secondaryBackgroundColor,
  };
  // Own values stand after the spread text styles, or the theme's colours would win. A row's title
  // keeps up to half the width, and the value gives way beside it.
  return StyleSheet.create({
    totals: {
      ...panel,
      flexDirection: 'row',
      flexWrap: 'wrap',
      gap: 8,
      paddingVertical: 10,
      paddingHorizontal: 8,
      borderBottomWidth: 1,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    total: { flexGrow: 1, alignItems: 'center', gap: 2 },
    totalTitle: text.note,
    totalValue: text.amount,
    rows: {
      ...panel,
      paddingVertical: 10 * ScreenScale.heightScale(),
      borderBottomWidth: 1,
      borderBottomLeftRadius: 15,
      borderBottomRightRadius: 15,
    },
    row: {
      minHeight: 36,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 16,
      paddingLeft: 22 * margin,
      paddingRight: 17 * margin,
    },
    rowTitle: {
      ...text.body,
      maxWidth: '50%',
      flexShrink: 0,
      color: colors.qk_tertiaryInfoColor,
    },
    rowValue: {
      ...text.body,
      flexShrink: 1,
      textAlign: 'right',
      color: colors.qk_primaryInfoColor,
    },
    mainTitle: text.title,
    mainValue: { ...text.figure, fontSize: ScreenScale.fontSize(32), fontWeight: '700' },
  });
}
