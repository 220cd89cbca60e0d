/*
 * Draws one row of a stock form and keeps no number of its own: what is typed and what is stepped
 * go to the parent through two separate callbacks, and the parent passes the result back as num.
 * Without enableEditInv the same row shows the number as plain text.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { NumberField } from '../../../components/form/NumberField';
import { Stepper } from '../../../components/form/Stepper';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';

interface Props {
  /** Left out where the row stands below its colour. */
  color?: string;
  /**
   * May be empty: the row then shows the colour as its text.
   */
  size: string;
  /**
   * Where it is missing, the plain text shows 0, while the field and the stepper are handed
   * undefined as it is.
   */
  num?: number;
  enableEditInv: boolean;
  /** By an error it refuses the number. */
  onValueChange: (num: number) => void;
  onStepperValueChanged: (step: number) => void;
}

/** How many pieces there are of one colour and size. */
export const GoodsSizeStockEditItem = observer(function GoodsSizeStockEditItem(props: Props) {
  const { color, size, num, enableEditInv } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  // Leaves out whatever is missing, so that no stray space remains: '红色' and 'M' give '红色 M', M
  // alone gives 'M'.
  const title = [color, size].filter(Boolean).join(' ');
  return (
    <View style={styles.row}>
      <Text style={styles.size} numberOfLines={1}>
        {size || color}
      </Text>
      {enableEditInv ? (
        <>
          <NumberField
            title={title}
            value={num}
            emptyToZero
            style={styles.field}
            onChange={props.onValueChange}
          />
          <Stepper title={title} num={num} onValueChange={props.onStepperValueChanged} />
        </>
      ) : (
        <Text style={styles.num}>{num ?? 0}</Text>
      )}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      height: 46 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    size: { ...text.name, flex: 1 },
    field: { width: 72 },
    num: text.amount,
  });
}
