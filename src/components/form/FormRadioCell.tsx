import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { RadioList } from '../picker/RadioList';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props<Key extends string | number> {
  title: string;
  options?: { key: Key; title: string }[];
  /** The key of the chosen option. */
  selectedItem?: Key;
  onValueChanged?: (key: Key) => void;
  disable?: boolean;
  itemStyle?: StyleProp<TextStyle>;
  /** Puts the texts behind their marks. */
  textBack?: boolean;
}

/** A form row in which one of a few options is chosen. */
export function FormRadioCell<Key extends string | number>(props: Props<Key>) {
  const { options = [], onValueChanged, textBack = false } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.title}>{props.title}</Text>
      <RadioList
        value={props.selectedItem}
        disable={props.disable}
        textBack={textBack}
        style={styles.options}
        onValueChanged={(index) => onValueChanged?.(options[index].key)}
      >
        {options.map(({ key, title }) => (
          <Text key={key} style={[styles.option, props.itemStyle, styles.optionColor]}>
            {title}
          </Text>
        ))}
      </RadioList>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 12,
      paddingLeft: 16,
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.label, flexShrink: 1 },
    options: {
      flexShrink: 1,
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'flex-end',
      columnGap: 16,
    },
    option: text.body,
    optionColor: { color: colors.qk_primaryInfoColor },
  });
}
