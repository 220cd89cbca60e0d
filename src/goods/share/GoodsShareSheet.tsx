import { useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SlideModal } from '../../components/picker/SlideModal';
import { KZImageView } from '../../components/picture/KZImageView';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { SharePanel } from '../../components/picture/SharePanel';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { MiniProgramCard } from '../../platform/ShareSvc';

interface Props {
  name: string;
  /** Only where customers may read it. */
  price?: string;
  /** Its address. */
  picture?: string;
  /** Where customers see more. */
  url: string;
  /** Tells them what the code is for. */
  hint: string;
  miniProgram?: () => Promise<MiniProgramCard>;
}

function ShareSheet({ name, price, picture, url, hint, miniProgram }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const poster = useRef<View>(null);
  const image = { source: picture, userInteractionEnabled: false };
  return (
    <SharePanel picture={poster} link={{ title: name, url }} miniProgram={miniProgram}>
      <View style={styles.card}>
        {picture ? <KZImageView {...image} style={styles.picture} /> : null}
        <Text style={styles.title} numberOfLines={1}>
          {name}
        </Text>
        <Text style={styles.price}>{price}</Text>
      </View>
      {/* What is saved has the code by which customers get there; nobody needs it here. */}
      <View style={styles.outside} pointerEvents="none" aria-hidden>
        <View ref={poster} collapsable={false} style={styles.poster}>
          {picture ? <KZImageView {...image} style={styles.small} /> : null}
          <Text style={styles.posterTitle}>{name}</Text>
          <KZQRCodeImage value={url} size={120} />
          <Text style={styles.subtitle}>{hint}</Text>
        </View>
      </View>
    </SharePanel>
  );
}

/** Hands goods to customers: a picture with a code, or the link behind it. */
export const GoodsShareSheet = {
  show: (props: Props) => SlideModal.show(<ShareSheet {...props} />, { slideModalType: 'bottom' }),
};

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The poster is a picture for others: it looks the same on a dark screen.
  return StyleSheet.create({
    card: {
      width: 327,
      maxWidth: '100%',
      alignSelf: 'center',
      alignItems: 'center',
      gap: 6,
      marginTop: 12,
      paddingHorizontal: 42,
      paddingVertical: 12,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: 243, height: 320, borderRadius: 8 },
    title: { ...text.body, fontWeight: '500' },
    subtitle: { ...text.caption, color: '#666666', textAlign: 'center' },
    price: { ...text.title, fontSize: 20 },
    outside: {
      position: 'absolute',
      bottom: -500,
      width: '100%',
      height: 400,
      alignItems: 'center',
      justifyContent: 'center',
    },
    poster: { width: 280, alignItems: 'center', gap: 10, padding: 16, backgroundColor: '#FFFFFF' },
    small: { width: 180, height: 180, borderRadius: 8 },
    posterTitle: { ...text.heading, color: '#222222', textAlign: 'center' },
  });
}
