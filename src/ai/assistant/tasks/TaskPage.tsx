/*
 * Lays a full-size page over whatever it is placed in, with a bar at the top and the caller's
 * content scrolling beneath it. The bar's button and the BackPress component are handed the same
 * onClose, so the caller decides what leaving means and must take the page away itself: nothing
 * here keeps or changes an open state.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import { BackPress } from '../../../components/popup/BackPress';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { t } from '../../../core/texts/i18n';
import { palette } from '../../chat/palette';

interface Props {
  title: string;
  onClose: () => void;
  children: ReactNode;
}

/** A page over the talk. */
export function TaskPage({ title, onClose, children }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  // The page fills its parent to the edges, so this inset has to push the bar down from beneath
  // the status bar.
  const { top } = useSafeAreaInsets();
  return (
    <View style={[StyleSheet.absoluteFill, styles.page, { paddingTop: top }]}>
      <BackPress onBack={onClose} />
      <View style={styles.bar}>
        <Touchable role="button" aria-label={t('back')} style={styles.back} onPress={onClose}>
          <IconFont name="ic_back" size={20} color={palette(theme).text} />
        </Touchable>
        <Text role="heading" style={styles.title}>
          {title}
        </Text>
        <View style={styles.back} />
      </View>
      <ScrollView contentContainerStyle={styles.content}>{children}</ScrollView>
    </View>
  );
}

/**
 * The back style serves both the button and an empty box on the right: two sides of 44 keep the
 * title in the true middle.
 */
function getStyles(theme: Theme) {
  const colors = palette(theme);
  return StyleSheet.create({
    page: { backgroundColor: colors.bg },
    bar: { flexDirection: 'row', alignItems: 'center', height: 44, backgroundColor: colors.bar },
    back: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
    title: {
      flex: 1,
      textAlign: 'center',
      fontSize: ScreenScale.fontSize(16),
      fontWeight: '600',
      color: colors.text,
    },
    content: { gap: 12, width: '100%', maxWidth: 792, alignSelf: 'center', padding: 16 },
  });
}
