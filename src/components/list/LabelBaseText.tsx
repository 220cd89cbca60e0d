/*
 * Puts two labels in a row, the title first and the value after it, each with a style of its own.
 */
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { Label, type LabelType } from '../form/Label';

interface Props {
  title: string;
  value?: string | number | null;
  /**
   * This and `highlightText` go to the value's label only; the title is drawn with nothing but its
   * style.
   */
  type?: LabelType;
  highlightText?: string;
  containerStyle?: StyleProp<ViewStyle>;
  titleStyle?: StyleProp<TextStyle>;
  valueStyle?: StyleProp<TextStyle>;
}

/** A title with its value beside it. */
export function LabelBaseText(props: Props) {
  return (
    <View style={[styles.row, props.containerStyle]}>
      <Label style={props.titleStyle} value={props.title} />
      <Label
        style={props.valueStyle}
        type={props.type}
        value={props.value}
        highlightText={props.highlightText}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', paddingRight: 10 },
});
