/*
 * Shows a pop-up that offers free messages, with a cross to close it and a button to accept. The
 * cross hides it through PopupHost directly, while accepting is left to the caller's onReceive.
 * The static show opens it and passes on the callback for when it has gone, by which offerSms
 * knows that it can go on.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { PopupHost } from '../../components/popup/PopupHost';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

/**
 * The box has a top padding of 72 as well, so the icon ends at 144 and the title, with its margin
 * of 28, begins at 172.
 */
const MESSAGE_ICON_SIZE = 72;

interface Props {
  /**
   * A press doesn't close the pop-up. In offerSms it is hidden after the market has answered; on
   * an error it stays, and the user can press again.
   */
  onReceive: () => void;
}

/** Offers the shop free text messages to its customers. */
export function SmsGiveAwayView({ onReceive }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const window = useWindowDimensions();
  // The box is 400 high, but in a window of 360 it shrinks to 328. The gradient comes first among
  // the children so that it is painted beneath them.
  return (
    <View style={[styles.box, { maxHeight: window.height - 32 }]}>
      <LinearGradient {...colors.gradientColor} style={StyleSheet.absoluteFill} />
      <Touchable
        style={styles.close}
        hitSlop={10}
        accessibilityRole="button"
        accessibilityLabel={t('close')}
        onPress={() => PopupHost.hide()}
      >
        <IconFont name="ic_close2" size={24} color="#ffffff" />
      </Touchable>
      <IconFont name="ic_message" size={MESSAGE_ICON_SIZE} color="#ffffff" />
      <Text style={styles.title}>{t('smsGiftTitle')}</Text>
      <Text style={styles.text}>{t('smsGiftText')}</Text>
      <Touchable style={styles.receive} hitSlop={10} accessibilityRole="button" onPress={onReceive}>
        <Text style={styles.receiveText}>{t('receiveSms')}</Text>
      </Touchable>
    </View>
  );
}

// As the mask doesn't close it, the ways out within the pop-up are the cross and a successful
// onReceive. Both end in the callback that offerSms waits for.
SmsGiveAwayView.show = (props: Props, onModalDidHidden: () => void) =>
  PopupHost.show(<SmsGiveAwayView {...props} />, { maskClosable: false, onModalDidHidden });

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The hidden overflow cuts the gradient to the rounded corners. The button hangs 32 above the
  // bottom edge, so it stays in view when the box shrinks.
  return StyleSheet.create({
    box: {
      width: 295,
      maxWidth: '100%',
      height: 400,
      borderRadius: 16,
      overflow: 'hidden',
      paddingTop: 72,
      paddingHorizontal: 28,
      alignItems: 'center',
    },
    close: { position: 'absolute', top: 12, right: 12 },
    title: {
      marginTop: 28,
      fontSize: ScreenScale.fontSize(22),
      fontWeight: '600',
      color: '#ffffff',
    },
    text: { ...text.label, marginTop: 12, textAlign: 'center', color: '#ffffff' },
    receive: {
      position: 'absolute',
      bottom: 32,
      width: 200,
      height: 48,
      borderRadius: 24,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: '#ffffff',
    },
    receiveText: { ...text.amount, fontWeight: '600', color: colors.qk_primaryColor },
  });
}
