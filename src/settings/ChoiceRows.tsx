import { StyleSheet, Text, View } from 'react-native';
import { RadioList } from '../components/picker/RadioList';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';

interface Props<Key extends string | number> {
  title?: string;
  options: { key: Key; title: string; note?: string }[];
  value?: Key;
  onChange: (key: Key) => void;
  disabled?: boolean;
}

/** One of a few choices, each with a row of its own. */
export function ChoiceRows<Key extends string | number>(props: Props<Key>) {
  const { title, options, value, onChange, disabled } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View>
      {title ? <Text style={styles.heading}>{title}</Text> : null}
      <RadioList
        style={styles.list}
        itemStyle={styles.row}
        value={value}
        disable={disabled}
        onValueChanged={(index) => onChange(options[index].key)}
      >
        {options.map((option) => (
          <View key={option.key}>
            <Text style={styles.title}>{option.title}</Text>
            {option.note ? <Text style={styles.note}>{option.note}</Text> : null}
          </View>
        ))}
      </RadioList>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    heading: { ...text.note, paddingHorizontal: 16, paddingTop: 14, paddingBottom: 8 },
    list: { backgroundColor: colors.qk_secondaryBackgroundColor },
    row: {
      minHeight: 50,
      paddingHorizontal: 16,
      paddingVertical: 10,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    title: text.value,
    note: { ...text.note, marginTop: 4 },
  });
}
