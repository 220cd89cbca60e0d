import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  header: string[];
  rows: string[][];
  /** How much the longest text of each column needs; the last one holds for all that follow. */
  widths: number[];
}

/** Texts in rows and columns; a table wider than the page moves sideways. */
export function TextTable({ header, rows, widths }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const cells = (entries: string[], style?: object) =>
    entries.map((text, column) => (
      <Text
        // biome-ignore lint/suspicious/noArrayIndexKey: cells never move
        key={column}
        style={[
          styles.cell,
          { minWidth: widths[column] ?? widths.at(-1) },
          column === 0 && styles.first,
          style,
        ]}
        numberOfLines={column ? 1 : undefined}
      >
        {text}
      </Text>
    ));
  return (
    <ScrollView horizontal contentContainerStyle={styles.table}>
      <View style={styles.rows}>
        <View style={[styles.row, styles.header]}>{cells(header, styles.headerText)}</View>
        {rows.map((row, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: rows never move
          <View key={index} style={styles.row}>
            {cells(row)}
          </View>
        ))}
      </View>
    </ScrollView>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const line = {
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: colors.qk_primarySeparatorColor,
  };
  return StyleSheet.create({
    table: { flexGrow: 1 },
    rows: { flexGrow: 1 },
    row: { ...line, flexDirection: 'row', alignItems: 'center' },
    header: { backgroundColor: colors.qk_primaryFillColor },
    headerText: { color: colors.qk_tertiaryInfoColor },
    cell: {
      ...text.note,
      flex: 1,
      paddingHorizontal: 4,
      paddingVertical: 8,
      textAlign: 'center',
      color: colors.qk_secondaryInfoColor,
    },
    first: { textAlign: 'left' },
  });
}
