/*
 * Draws a form row with two number fields, a dash between them and a unit behind them. Both values
 * are strings owned by the caller, and each field reports its changes through a callback of its
 * own. The view itself neither turns the text into numbers nor compares the two ends.
 */
import { StyleSheet, Text, View } from 'react-native';
import { FormEditorBaseCell1 } from '../../components/form/FormEditorBaseCell1';
import { NumberInput } from '../../components/form/NumberInput';
import { plainField } from '../../components/form/plainField';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props {
  title: string;
  unit: string;
  min?: string;
  max?: string;
  editable?: boolean;
  onChangeMin: (text: string) => void;
  onChangeMax: (text: string) => void;
}

/** From one whole number to another. */
export function RangeView(props: Props) {
  // A missing end becomes an empty string, so the field stays controlled and shows its
  // placeholder.
  const { title, unit, min = '', max = '', editable, onChangeMin, onChangeMax } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  // This is called as a plain function and not rendered as a component. A component defined in
  // here would be a new type at each render, so React would mount the inputs afresh and typing
  // would lose its focus. The label joins the title and the name, as the name alone wouldn't tell
  // one range from another. Six characters allow numbers up to 999999.
  const field = (name: string, value: string, onChange: (text: string) => void) => (
    <NumberInput
      style={styles.input}
      accessibilityLabel={`${title} ${name}`}
      value={value}
      editable={editable}
      keyboardType="number-pad"
      placeholder={name}
      placeholderTextColor={theme.colors.qk_quaternaryInfoColor}
      maxLength={6}
      onChangeText={onChange}
    />
  );
  return (
    <FormEditorBaseCell1 title={title} hideArrow>
      <View style={styles.row}>
        {field(t('aiTextFrom'), min, onChangeMin)}
        <Text style={styles.text}>–</Text>
        {field(t('aiTextTo'), max, onChangeMax)}
        <Text style={styles.text}>{unit}</Text>
      </View>
    </FormEditorBaseCell1>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'flex-end',
      gap: 8,
    },
    input: {
      ...text.value,
      ...plainField,
      width: 72,
      height: 34,
      borderRadius: 8,
      textAlign: 'center',
      backgroundColor: theme.colors.qk_primaryFillColor,
    },
    text: text.body,
  });
}
