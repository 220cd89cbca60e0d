import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';

interface Props {
  /** What the customer scans with his phone. */
  qrCode?: string;
}

/** Lets the customer take the bill along on his phone. */
export function ElectronicTcketModal({ qrCode }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.column}>
      <View style={styles.card}>
        <Text style={styles.title}>{t('electronicTicket')}</Text>
        <KZQRCodeImage value={qrCode} size={200} />
        <Text style={styles.tip}>{t('scanForTicket')}</Text>
      </View>
      <Touchable
        hitSlop={10}
        accessibilityRole="button"
        accessibilityLabel={t('close')}
        onPress={() => PopupHost.hide()}
      >
        <IconFont name="ic_close2" size={32} color="#ffffff" />
      </Touchable>
    </View>
  );
}

ElectronicTcketModal.show = (props: Props) =>
  PopupHost.show(<ElectronicTcketModal {...props} />, { maskClosable: false });

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    column: { alignItems: 'center', gap: 24 },
    card: {
      width: 280,
      paddingVertical: 24,
      borderRadius: 12,
      alignItems: 'center',
      gap: 18,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.title, fontWeight: '500' },
    tip: { ...text.body, color: colors.qk_tertiaryInfoColor },
  });
}
