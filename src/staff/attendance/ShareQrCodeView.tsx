import { useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SlideModal } from '../../components/picker/SlideModal';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { SharePanel } from '../../components/picture/SharePanel';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

/** The code by which colleagues sign in at a shop, to hang up or to send. */
export const ShareQrCodeView = {
  show: (url: string, shopName: string) =>
    SlideModal.show(<Card url={url} shopName={shopName} />, { slideModalType: 'bottom' }),
  close: () => PopupHost.hide(),
};

function Card({ url, shopName }: { url: string; shopName: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const card = useRef<View>(null);

  return (
    <SharePanel picture={card} link={{ title: shopName, url }}>
      <View ref={card} collapsable={false} style={styles.card}>
        <Text style={styles.tip}>{t('scanToSignIn')}</Text>
        <KZQRCodeImage value={url} size={180} />
        <Text style={styles.shop} numberOfLines={1}>
          {shopName}
        </Text>
      </View>
    </SharePanel>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  // It goes to others as a picture, and looks the same on a dark screen.
  return StyleSheet.create({
    card: {
      alignSelf: 'center',
      alignItems: 'center',
      gap: 20,
      marginTop: 20,
      padding: 28,
      borderRadius: 12,
      backgroundColor: '#FFF',
    },
    tip: { ...text.body, color: '#666' },
    shop: { ...text.name, fontWeight: '600', color: '#242424' },
  });
}
