/*
 * Frames a form with a title, a back button and a footer, beside a brand panel on wide layouts, or
 * with a small brand mark and a tint on narrow ones. The choice follows the measured width of the
 * page, not the window's. The window's size serves for the first render; then onLayout passes the
 * real one through updateDuoAuthFrame, and crossing WIDE swaps the layout.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { type ReactNode, useState } from 'react';
import { StatusBar, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BrandMark } from './BrandMark';
import { LoginTint } from './LoginTint';
import { updateDuoAuthFrame } from './updateDuoAuthFrame';

/**
 * The first width that counts as wide: 840 shows the panel, 839 doesn't.
 */
const WIDE = 840;

interface Props {
  /**
   * Also decides on the back button, which is left out where there is nothing to go back to.
   */
  navigation: ScreenProps['navigation'];
  title: string;
  /**
   * An empty text counts as none and takes no room.
   */
  subtitle?: string;
  /**
   * The form's rows. A press on one of them works at once while the keyboard is open, because the
   * scroll view leaves handled taps alone.
   */
  children: ReactNode;
  /** Stands at the bottom of the page. */
  footer?: ReactNode;
}

/** What all pages before the shop look like: a form, beside the brand where there is room. */
export function LoginPage({ navigation, title, subtitle, children, footer }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  // Goes into the padding of the scrolled content, so the background reaches under the system bars
  // while the form keeps clear of them.
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  const [frame, setFrame] = useState({ width: window.width, height: window.height });
  // At 840 the panel's 44 percent take about 370 and leave 470, just enough for the wide form's
  // limit of 460. At the switch the scroll view and the children keep their places in the tree, so
  // what was typed into a form outlives a rotation.
  const isWide = frame.width >= WIDE;

  return (
    <View
      style={styles.page}
      onLayout={({ nativeEvent }) =>
        setFrame((known) => updateDuoAuthFrame(known, nativeEvent.layout))
      }
    >
      <StatusBar
        translucent
        backgroundColor="transparent"
        barStyle={theme.isDark ? 'light-content' : 'dark-content'}
      />
      {isWide ? <BrandPanel /> : <LoginTint />}
      <KeyboardAwareScrollView
        style={styles.scroll}
        bottomOffset={24}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[
          styles.content,
          isWide && styles.wideContent,
          { paddingTop: insets.top + 12, paddingBottom: insets.bottom + 20 },
        ]}
      >
        {isWide && <View style={styles.space} />}
        <View style={styles.bar}>
          {navigation.canGoBack() && (
            <Touchable
              hitSlop={12}
              accessibilityRole="button"
              accessibilityLabel={t('back')}
              onPress={() => navigation.goBack()}
            >
              <IconFont name="ic_back" size={22} color={theme.colors.qk_primaryInfoColor} />
            </Touchable>
          )}
        </View>
        {!isWide && <BrandMark size={56} />}
        <Text role="heading" style={styles.title}>
          {title}
        </Text>
        {!!subtitle && <Text style={styles.subtitle}>{subtitle}</Text>}
        <View style={styles.form}>{children}</View>
        <View style={styles.space} />
        {footer}
      </KeyboardAwareScrollView>
    </View>
  );
}

/**
 * The coloured side of wide layouts, with fixed colours of its own for light and dark. The rings
 * are larger than what shows of them: they reach past the panel's edges, and its hidden overflow
 * cuts them off.
 */
function BrandPanel() {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  return (
    <LinearGradient
      colors={theme.isDark ? ['#7c2e1f', '#3a1711'] : ['#f0704a', '#cf3520']}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 1 }}
      style={styles.panel}
    >
      <View style={[styles.ring, styles.largeRing]} />
      <View style={[styles.ring, styles.smallRing]} />
      <BrandMark size={88} isPlain />
      <Text style={styles.brand}>Quillo</Text>
      <Text style={styles.slogan}>{t('productSlogan')}</Text>
    </LinearGradient>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The space elements share the free height, which content has to give thanks to its flexGrow. On
  // wide layouts one stands above the form and one below, which centres it over the footer; on
  // narrow ones there is only the lower, which pushes the footer to the bottom. Each ring's radius
  // is half its width, 360 for 720, which makes it a circle.
  return StyleSheet.create({
    page: { flex: 1, flexDirection: 'row', backgroundColor: colors.qk_secondaryBackgroundColor },
    scroll: { flex: 1 },
    content: {
      flexGrow: 1,
      width: '100%',
      maxWidth: 480,
      alignSelf: 'center',
      paddingHorizontal: 30,
    },
    wideContent: { maxWidth: 460 },
    bar: { height: 32, marginBottom: 20, justifyContent: 'center' },
    title: {
      marginTop: 20,
      fontSize: ScreenScale.fontSize(26),
      lineHeight: 34,
      fontWeight: '600',
      color: colors.qk_bigTitleInfoColor,
    },
    subtitle: { ...text.body, marginTop: 6, color: colors.qk_tertiaryInfoColor },
    form: { marginTop: 20 },
    space: { flexGrow: 1, minHeight: 24 },
    panel: {
      width: '44%',
      overflow: 'hidden',
      alignItems: 'center',
      justifyContent: 'center',
      padding: 40,
    },
    ring: { position: 'absolute', borderWidth: 1, borderColor: '#ffffff26' },
    largeRing: { width: 720, height: 720, borderRadius: 360, right: -280, top: -240 },
    smallRing: { width: 460, height: 460, borderRadius: 230, left: -200, bottom: -160 },
    brand: {
      marginTop: 24,
      fontSize: ScreenScale.fontSize(34),
      fontWeight: '700',
      color: '#ffffff',
    },
    slogan: {
      ...text.name,
      marginTop: 12,
      textAlign: 'center',
      color: '#ffffffd9',
    },
  });
}
