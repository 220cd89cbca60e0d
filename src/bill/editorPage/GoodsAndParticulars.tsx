/*
 * Lays out a bill by the width at hand. In a narrow layout the header and footer go into the goods
 * list and scroll with it; in a wide one the list gets null for both, and they stand in a column
 * with a scroll of its own.
 */
import type { ComponentProps, ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { FormScroll } from '../../components/form/FormScroll';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { BillGoodsList } from './BillGoodsList';

/** From here on the particulars of a bill stand beside its goods. */
const WIDE = 900;

interface Props<Row extends { key: string }>
  extends Omit<ComponentProps<typeof BillGoodsList<Row>>, 'renderItem'> {
  /**
   * Takes the place of the list's `renderItem`, so that a row also learns which layout it stands
   * in.
   */
  renderRow: (row: Row, isWide: boolean) => ReactElement;
}

/** The goods of a bill between its particulars; where there is room, those stand beside them. */
export function GoodsAndParticulars<Row extends { key: string }>(props: Props<Row>) {
  const { renderRow, header, footer, ...list } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  // A width of 900 is already wide: the side column takes 360 of it and leaves 540 to the goods.
  // At 899 everything is in one list.
  const isWide = useLayout().width >= WIDE;
  return (
    <View style={styles.row}>
      <BillGoodsList
        {...list}
        renderItem={({ item }) => renderRow(item, isWide)}
        header={isWide ? null : header}
        footer={isWide ? null : footer}
      />
      {isWide ? (
        <FormScroll style={styles.side}>
          {header}
          {footer}
        </FormScroll>
      ) : null}
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    row: { flex: 1, flexDirection: 'row' },
    side: {
      width: 360,
      flexGrow: 0,
      borderLeftWidth: StyleSheet.hairlineWidth,
      borderLeftColor: colors.qk_primaryBorderColor,
    },
  });
}
