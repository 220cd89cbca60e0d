import {
  type StyleProp,
  StyleSheet,
  Text,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { Tick } from '../components/icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';

interface Props {
  title: string;
  note?: string;
  isChecked: boolean;
  /** Checked because something else needs it. */
  isForced?: boolean;
  /** Stands below what it belongs to. */
  isInner?: boolean;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
}

/** One of several things to choose. */
export function CheckRow(props: Props) {
  const { title, note, isChecked, isForced, isInner, onPress, style } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const isOn = isChecked || Boolean(isForced);
  return (
    <TouchableOpacity
      style={[styles.row, isInner && styles.inner, style]}
      role="checkbox"
      aria-checked={isOn}
      aria-label={title}
      onPress={onPress}
    >
      <View style={styles.texts}>
        <Text style={styles.title}>{title}</Text>
        {note ? <Text style={styles.note}>{note}</Text> : null}
      </View>
      <Tick isOn={isOn} isFixed={isForced} />
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 16,
      paddingVertical: 8,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    inner: { paddingLeft: 45 },
    texts: { flex: 1, marginRight: 12 },
    title: text.value,
    note: { ...text.note, marginTop: 2 },
  });
}
