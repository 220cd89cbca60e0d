import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLayout } from '../theme/DuoMeasuredLayout';
import { ScreenScale } from '../theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  title: string;
  leftText: string;
  rightText: string;
  onLeft: () => void;
  onRight: () => void;
  children: ReactNode;
}

/** The panel at the bottom of the screen in which wheels stand, below a title with two buttons. */
export function PickerSheet(props: Props) {
  const { title, leftText, rightText, onLeft, onRight, children } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width } = useLayout();
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={styles.column}>
      <View style={[styles.sheet, { width, paddingBottom: bottom }]}>
        <View style={styles.header}>
          <Pressable role="button" style={styles.button} onPress={onLeft}>
            <Text style={styles.buttonText}>{leftText}</Text>
          </Pressable>
          <Text style={styles.title} numberOfLines={1}>
            {title}
          </Text>
          <Pressable role="button" style={styles.button} onPress={onRight}>
            <Text style={styles.buttonText}>{rightText}</Text>
          </Pressable>
        </View>
        <View style={styles.body}>{children}</View>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    column: { minHeight: 300, justifyContent: 'flex-end' },
    sheet: {
      borderTopLeftRadius: 14,
      borderTopRightRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    header: {
      flexDirection: 'row',
      height: 44,
      backgroundColor: colors.qk_tertiarySeparatorColor,
    },
    button: { width: 125, alignItems: 'center' },
    buttonText: { fontSize: ScreenScale.fontSize(18), lineHeight: 44, color: colors.qk_popBlue },
    title: {
      ...text.body,
      flex: 1,
      lineHeight: 44,
      textAlign: 'center',
      color: colors.qk_primaryInfoColor,
    },
    body: { paddingVertical: 12 },
  });
}
