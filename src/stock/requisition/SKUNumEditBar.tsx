import { StyleSheet, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import { Stepper } from '../../components/form/Stepper';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';

interface Props {
  /** Names what is counted. */
  title: string;
  /** Left out above a table, where the buttons change all of its rows. */
  value?: number;
  /** More than was asked for. */
  isMore?: boolean;
  onValueChange: (step: number) => void;
  onValueChangeTo?: (value: number) => void;
  /** Above 0 fills up what is owed, otherwise it clears. */
  onLongValueChange: (value: number) => void;
}

/** A quantity to type or to step; a long press fills or clears it. */
export function SKUNumEditBar(props: Props) {
  const { title, value, isMore, onValueChange, onValueChangeTo, onLongValueChange } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.bar}>
      {value === undefined ? null : (
        <NumberField
          title={title}
          value={value}
          emptyToZero
          style={[styles.field, isMore && styles.more]}
          onChange={(typed) => onValueChangeTo?.(typed)}
        />
      )}
      <Stepper title={title} onValueChange={onValueChange} onLongValueChange={onLongValueChange} />
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    bar: {
      width: 150,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'flex-end',
      gap: 8,
    },
    field: { width: 52, textAlign: 'center' },
    more: { color: colors.qk_primaryColor },
  });
}
