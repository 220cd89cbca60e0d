/*
 * Shows a sheet from the bottom with a poster of the card and a panel for sharing it. The poster's
 * view is handed to the panel by a ref, next to a plain link and, if wanted, a function that
 * describes the mini program. Link, QR code and the mini program's web page all use the same share
 * URL; only the mini program's path carries the share id.
 */
import { useRef } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { SlideModal } from '../../components/picker/SlideModal';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { SharePanel } from '../../components/picture/SharePanel';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppConfig } from '../../core/AppConfig';
import { t } from '../../core/texts/i18n';
import type { DefaultCardModel } from './CardModel';

interface Props {
  card: DefaultCardModel;
  shareURL: string;
  shareId: string;
  /** As a mini program too. */
  isMini: boolean;
}

/** The card's poster with the code by which customers take it, and where it can go. */
export const VipCardShareModal = {
  // The props are fixed when the sheet is opened: to share another card or link, call show again.
  show: (props: Props) => SlideModal.show(<ShareSheet {...props} />, { slideModalType: 'bottom' }),
};

function ShareSheet({ card, shareURL, shareId, isMini }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The ref needs a real native view. That is why the poster has collapsable={false}: Android may
  // otherwise leave out a view that only does layout.
  const poster = useRef<View>(null);
  // An empty name is used for a card without one, so title and poster text are strings in any
  // case.
  const { background, hasLogo, shopLogo, shopName = '' } = card;

  // Handed over as a function, so account and picture are read from AppConfig when it is called,
  // not when the sheet is drawn. The type is '0' in production and '2' elsewhere.
  async function miniProgram() {
    const { account, picture } = AppConfig.couponMiniProgram;
    return {
      title: shopName,
      desc: '',
      webpageUrl: shareURL,
      thumbImageUrl: picture,
      path: `client/pages/vip_card/index?shareId=${shareId}`,
      userName: account,
      miniProgramType: AppConfig.IS_PRODUCT_ENV ? '0' : '2',
      hdImageDataFilePath: '',
    };
  }

  return (
    <View style={styles.sheet} pointerEvents="box-none">
      <View ref={poster} collapsable={false} style={styles.poster}>
        <View style={styles.card}>
          {background ? (
            <Image style={StyleSheet.absoluteFill} source={{ uri: background }} />
          ) : null}
          {hasLogo ? <Image style={styles.logo} source={shopLogo} /> : null}
          <Text style={styles.name} numberOfLines={1}>
            {shopName}
          </Text>
        </View>
        <KZQRCodeImage value={shareURL} size={150} />
        <Text style={styles.hint}>{t('scanToGetCard')}</Text>
      </View>
      <SharePanel
        picture={poster}
        link={{ title: shopName, url: shareURL }}
        miniProgram={isMini ? miniProgram : undefined}
      />
    </View>
  );
}

/**
 * Only the text styles come from the theme; the poster's colours are fixed and override the
 * theme's, because they stand after the spread.
 */
function getStyles(theme: Theme) {
  const text = texts(theme);
  // The poster is a picture for others: it looks the same on a dark screen.
  return StyleSheet.create({
    sheet: { alignItems: 'center', gap: 20 },
    poster: {
      width: 300,
      alignItems: 'center',
      gap: 14,
      padding: 18,
      borderRadius: 12,
      backgroundColor: '#FFFFFF',
    },
    card: {
      width: 264,
      height: 160,
      flexDirection: 'row',
      gap: 10,
      padding: 14,
      overflow: 'hidden',
      borderRadius: 10,
      backgroundColor: '#2B2D42',
    },
    logo: { width: 36, height: 36, borderRadius: 18 },
    name: { ...text.heading, flex: 1, marginTop: 8, color: '#FFFFFF' },
    hint: { ...text.note, color: '#666666' },
  });
}
