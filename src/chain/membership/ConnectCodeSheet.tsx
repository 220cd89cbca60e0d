/*
 * Opens a bottom sheet that draws a shop's connect code as a QR picture. The panel gets a ref to
 * the card, which holds the code, the shop's name and a note; the title stands outside that card.
 */
import { useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SlideModal } from '../../components/picker/SlideModal';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { SharePanel } from '../../components/picture/SharePanel';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props {
  qrCodeContent: string;
  shopName: string;
}

/**
 * With the card's padding of 20 on each side the code needs a width of 250. The note, at most 240
 * wide, can stretch the card to 280.
 */
const CODE_SIZE = 210;

function Sheet({ qrCodeContent, shopName }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Empty until the card is mounted, so the panel receives the ref itself and can read the view
  // later.
  const card = useRef<View>(null);
  // The card sets collapsable to false because Android may otherwise flatten a plain view away,
  // leaving no native view behind the ref.
  return (
    <SharePanel picture={card}>
      <Text role="heading" style={styles.title}>
        {t('connectCode')}
      </Text>
      <View ref={card} collapsable={false} style={styles.card}>
        <KZQRCodeImage value={qrCodeContent} size={CODE_SIZE} />
        <Text style={styles.shop}>{shopName}</Text>
        <Text style={styles.note}>{t('connectCodeNote')}</Text>
      </View>
    </SharePanel>
  );
}

/** The code of a shop in a chain, to be scanned or to be sent. */
export const ConnectCodeSheet = {
  show: (qrCodeContent = '', shopName = '') =>
    SlideModal.show(<Sheet qrCodeContent={qrCodeContent} shopName={shopName} />, {
      slideModalType: 'bottom',
    }),
};

function getStyles(theme: Theme) {
  const text = texts(theme);
  // In shop and note the fixed colour follows the spread of the theme's text style, so it replaces
  // a colour from there.
  return StyleSheet.create({
    title: { ...text.heading, paddingVertical: 14, textAlign: 'center' },
    // It goes to others as a picture, and looks the same on a dark screen.
    card: {
      alignSelf: 'center',
      alignItems: 'center',
      gap: 8,
      padding: 20,
      borderRadius: 12,
      backgroundColor: '#FFF',
    },
    shop: { ...text.name, color: '#333' },
    note: { ...text.note, maxWidth: 240, textAlign: 'center', color: '#666' },
  });
}
