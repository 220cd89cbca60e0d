import { useContext } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { type ModalHandle, PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { getOrderQRCodePayGeometry } from './getOrderQRCodePayGeometry';

interface Props {
  /** A page on which the shop pays what it lacks. */
  qrcodeURL: string;
  title: string;
  subtitle?: string;
}

interface Options extends Props {
  /** The user gave up, by whichever way. */
  onCancelCallback?: () => void;
  canDismissOnClickBg?: boolean;
}

const MAX_WIDTH = 480;

let current: ModalHandle | undefined;

/** Shows a code to pay with, such as when the shop's balance doesn't cover a refund. */
export const OrderQRCodePayDialog = {
  show({ onCancelCallback, canDismissOnClickBg = false, ...props }: Options) {
    const dialog = PopupHost.show(<PayCode {...props} />, {
      unique: true,
      maskClosable: canDismissOnClickBg,
      onModalDidHidden() {
        if (current !== dialog) return;
        current = undefined;
        onCancelCallback?.();
      },
    });
    current = dialog;
  },

  dismiss() {
    const dialog = current;
    current = undefined;
    dialog?.close();
  },
};

function PayCode({ qrcodeURL, title, subtitle }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const { width, height } = useWindowDimensions();
  const { cardWidth, qrSize, buttonWidth } = getOrderQRCodePayGeometry(
    Math.min(width, MAX_WIDTH),
    height,
  );
  return (
    <View style={[styles.card, { width: cardWidth }]}>
      <Text style={styles.title}>{title}</Text>
      {subtitle ? <Text style={styles.subtitle}>{subtitle}</Text> : null}
      <KZQRCodeImage value={qrcodeURL} size={qrSize} />
      <DebouncedTouchable
        role="button"
        style={[styles.button, { width: buttonWidth }]}
        onPress={() => popup.close()}
      >
        <Text style={styles.buttonText}>{t('cancel')}</Text>
      </DebouncedTouchable>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      alignItems: 'center',
      gap: 12,
      paddingVertical: 20,
      borderRadius: 14,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.title, paddingHorizontal: 20, textAlign: 'center' },
    subtitle: { ...text.body, paddingHorizontal: 20, textAlign: 'center' },
    button: {
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 22,
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    buttonText: text.name,
  });
}
