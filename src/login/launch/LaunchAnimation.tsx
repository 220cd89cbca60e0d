/*
 * Fades the brand mark and name in while they grow slightly, on a page that fills the screen. One
 * animated value drives the opacity of both the brand and the slogan and the scale of the brand.
 * The slogan appears only when hasWords is set.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Animated, Easing, StatusBar, StyleSheet, Text, View } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { animatesNatively } from '../../platform/animatesNatively';
import { BrandMark } from '../page/BrandMark';

interface Props {
  hasWords: boolean;
}

/** What is seen until it is known where the user goes. */
export const LaunchAnimation = observer(function LaunchAnimation({ hasWords }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  // Kept in state so that every render uses the same value; a new one would run the effect again
  // and restart the animation.
  const [shown] = useState(() => new Animated.Value(0));

  useEffect(() => {
    const animation = Animated.timing(shown, {
      toValue: 1,
      duration: 500,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: animatesNatively,
    });
    animation.start();
    // Stops a running animation when the screen goes away before the 500 ms are over.
    return () => animation.stop();
  }, [shown]);

  // Maps progress to size. Halfway through the time, the easing has already reached 1 - 0.5³ =
  // 0.875, so the scale is 0.86 + 0.14 × 0.875 = 0.9825.
  const scale = shown.interpolate({ inputRange: [0, 1], outputRange: [0.86, 1] });
  return (
    <View style={styles.page}>
      <StatusBar translucent backgroundColor="transparent" />
      <Animated.View style={[styles.brand, { opacity: shown, transform: [{ scale }] }]}>
        <BrandMark size={84} />
        <Text style={styles.name}>Quillo</Text>
      </Animated.View>
      <Animated.Text style={[styles.slogan, { opacity: shown }]}>
        {hasWords ? t('productSlogan') : null}
      </Animated.Text>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The slogan is positioned absolutely, so the brand does not move when its words appear.
  return StyleSheet.create({
    page: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    brand: { alignItems: 'center', marginBottom: 80 },
    name: {
      marginTop: 18,
      fontSize: ScreenScale.fontSize(28),
      fontWeight: '700',
      color: colors.qk_bigTitleInfoColor,
    },
    slogan: {
      ...text.body,
      position: 'absolute',
      bottom: 56,
      paddingHorizontal: 24,
      textAlign: 'center',
      color: colors.qk_tertiaryInfoColor,
    },
  });
}
