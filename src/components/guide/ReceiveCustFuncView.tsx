import { StyleSheet, Text } from 'react-native';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { navigationRef } from '../../navigation/navigationRef';
import { FittingText } from '../../platform/FittingText';
import { DebouncedTouchable } from '../form/DebouncedTouchable';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  item: { code: string; title: string; desc?: string; url?: string };
}

/** A function that the shop can take up; a tap opens it. */
export function ReceiveCustFuncView({ item }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);

  function open() {
    if (item.code !== 'touchSticker') {
      navigationRef.navigate('WebScreen', { url: item.url });
      return;
    }
    const { touchStickers } = PermissionSvc.Features;
    if (PermissionSvc.hasPermissionAndShowMessage(touchStickers.query)) {
      navigationRef.navigate('PastersScreen');
    }
  }

  return (
    <DebouncedTouchable style={styles.card} accessibilityRole="button" onPress={open}>
      <FittingText style={styles.title}>{item.title}</FittingText>
      <Text style={styles.desc}>{item.desc}</Text>
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const { colors, isDark } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      marginLeft: 12,
      marginBottom: 10,
      paddingVertical: 16,
      paddingHorizontal: 12,
      borderRadius: 12,
      borderWidth: 1,
      borderColor: isDark ? '#333' : colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.value, marginBottom: 8 },
    desc: text.note,
  });
}
