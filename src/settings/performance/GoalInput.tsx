import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { FieldEdit } from '../../components/form/FieldEdit';
import { NumberInput } from '../../components/form/NumberInput';
import { plainField } from '../../components/form/plainField';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { writtenMonthOfYear } from '../../core/texts/writtenDay';

interface Props {
  /** From 1 on. */
  month: number;
  goal: string;
  /** Gets the digits when the field loses the focus. */
  onValueChange: (month: number, text: string) => void;
}

/** A goal in whole money. */
export const GoalInput = observer(function GoalInput({ month, goal, onValueChange }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const title = writtenMonthOfYear(month);
  const props = {
    title,
    value: goal,
    onValueChange: (text: string) => onValueChange(month, text),
  };
  const [edit] = useState(() => new FieldEdit(props));
  useLayoutEffect(() => {
    edit.props = props;
  });
  useLayoutEffect(() => edit.follow(goal), [edit, goal]);
  useEffect(() => () => edit.leave(), [edit]);
  return (
    <NumberInput
      style={styles.input}
      accessibilityLabel={title}
      value={edit.text}
      keyboardType="number-pad"
      maxLength={9}
      onChangeText={(text) => edit.change(text)}
      onFocus={() => edit.begin()}
      onBlur={() => edit.finish()}
    />
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    input: {
      ...texts(theme).value,
      ...plainField,
      height: 34,
      borderRadius: 6,
      textAlign: 'center',
      backgroundColor: colors.qk_primaryFillColor,
    },
  });
}
