import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  text: string;
  action: string;
  tapHandler?: () => void;
}

/** Tells a shop without online collection that there is such a thing, or how far it is. */
export function OpenOnlinePayNoticeView({ text, action, tapHandler }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity style={styles.bar} accessibilityRole="link" onPress={tapHandler}>
      <Text style={[styles.text, styles.title]}>{text}</Text>
      <Text style={styles.text}>{`${action} >`}</Text>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      minHeight: 35 * ScreenScale.heightScale(),
      gap: 12,
      paddingVertical: 6,
      paddingHorizontal: 16,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    text: { ...text.caption, color: colors.qk_primaryColor },
    title: { flexShrink: 1 },
  });
}
