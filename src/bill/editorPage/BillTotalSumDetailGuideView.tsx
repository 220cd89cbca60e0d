import { useContext } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { isChineseLocale, t } from '../../core/texts/i18n';
import { useDuoDisplay } from '../../duo/useDuoDisplay';

/** Points to the sums at the foot of a bill, which open when they are pressed. */
export const BillTotalSumDetailGuideView = {
  show() {
    if (ScreenScale.isLandscape() || !isChineseLocale()) return;
    PopupHost.show(<Guide />, {
      // A browser draws a shadow of the dimming around what fades in without a background.
      animation: false,
      containerStyle: { alignItems: 'flex-start', justifyContent: 'flex-end' },
    });
  },
};

const BAR_HEIGHT = 50;
/** From the left edge of the bill to the bubble, whose arrow then points to the amount. */
const BUBBLE_LEFT = 60;

function Guide() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const { bottom } = useSafeAreaInsets();
  const { railWidth } = useDuoDisplay();
  return (
    <Pressable
      role="button"
      style={{ marginLeft: railWidth + BUBBLE_LEFT, marginBottom: bottom + BAR_HEIGHT }}
      onPress={() => popup.close()}
    >
      <Text style={styles.bubble}>{t('pressSumsForDetails')}</Text>
      <View style={styles.arrow} />
    </Pressable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bubble: {
      ...text.value,
      paddingHorizontal: 20,
      paddingVertical: 14,
      borderRadius: 12,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    arrow: {
      width: 0,
      marginLeft: 40,
      borderWidth: 8,
      borderBottomWidth: 0,
      borderColor: 'transparent',
      borderTopColor: colors.qk_popupPrimaryBackgroundColor,
    },
  });
}
