import { useRef } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { saveView, shareView } from '../../components/picture/viewPicture';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';

/** The code by which colleagues sign in at a shop, to hang up or to send. */
export const ShareQrCodeView = {
  show: (url: string, shopName: string) =>
    PopupHost.show(<Card url={url} shopName={shopName} />, { unique: true }),
  close: () => PopupHost.hide(),
};

function Card({ url, shopName }: { url: string; shopName: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const card = useRef<View>(null);

  return (
    <View style={styles.box}>
      <View ref={card} collapsable={false} style={styles.card}>
        <Text style={styles.tip}>{t('scanToSignIn')}</Text>
        <KZQRCodeImage value={url} size={180} />
        <Text style={styles.shop} numberOfLines={1}>
          {shopName}
        </Text>
      </View>
      <View style={styles.actions}>
        <TouchableOpacity style={styles.action} onPress={() => shareView(card)}>
          <Text style={styles.actionText}>{t('share')}</Text>
        </TouchableOpacity>
        <TouchableOpacity style={styles.action} onPress={() => saveView(card, t('saveSuccess'))}>
          <Text style={styles.actionText}>{t('saveAsPicture')}</Text>
        </TouchableOpacity>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      width: 300,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    card: { alignItems: 'center', gap: 20, padding: 28, backgroundColor: '#FFF' },
    tip: { ...text.body, color: '#666' },
    shop: { ...text.name, fontWeight: '600', color: '#242424' },
    actions: { flexDirection: 'row', paddingVertical: 14 },
    action: { flex: 1, alignItems: 'center', gap: 6 },
    actionText: { ...text.body, color: colors.qk_primaryColor },
  });
}
