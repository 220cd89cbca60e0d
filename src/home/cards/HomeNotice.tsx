import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  text: string;
  /** Stands at the right end, where a tap leads on. */
  action?: string;
  onPress: () => void;
}

/** A line above the cards that wants the user's eye. */
export function HomeNotice({ text, action = '>', onPress }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity role="button" style={styles.bar} onPress={onPress}>
      <IconFont name="notice" size={16} color={colors.qk_orangeColor} />
      <Text style={styles.text}>{text}</Text>
      <Text style={styles.action}>{action}</Text>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 14,
      paddingVertical: 8,
      borderRadius: 12,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    text: { ...text.note, flex: 1, color: colors.qk_primaryInfoColor },
    action: { ...text.note, fontWeight: '500', color: colors.qk_orangeColor },
  });
}
