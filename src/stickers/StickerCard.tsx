import type { Ref } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { KZQRCodeImage } from '../components/picture/KZQRCodeImage';
import { texts } from '../components/theme/texts';
import { lightTheme } from '../components/theme/themes';
import { forVisitors } from '../core/forVisitors';
import { t } from '../core/texts/i18n';
import { stickerAddress } from './stickerAddress';

const MARGIN = 24;
const MOST_CODE_SIDE = 260;

interface Props {
  ref: Ref<View>;
  code: string;
  /** Whose customers read it. */
  shopName?: string;
  width: number;
}

/** A sticker's QR code as it can be saved, sent and printed: light on every screen. */
export function StickerCard({ ref, code, shopName, width }: Props) {
  return (
    <View ref={ref} collapsable={false} style={[styles.card, { width }]}>
      <Text style={styles.title}>{t('stickerCardTitle')}</Text>
      <View style={styles.panel}>
        <KZQRCodeImage
          value={forVisitors(stickerAddress(code))}
          size={Math.min(MOST_CODE_SIDE, width - 4 * MARGIN)}
        />
      </View>
      {shopName ? <Text style={styles.name}>{shopName}</Text> : null}
    </View>
  );
}

const text = texts(lightTheme);

const styles = StyleSheet.create({
  card: {
    alignItems: 'center',
    gap: 18,
    padding: MARGIN,
    borderRadius: 14,
    backgroundColor: '#fff6ec',
  },
  title: { ...text.title, fontWeight: '500', textAlign: 'center' },
  panel: { padding: 12, borderRadius: 16, backgroundColor: '#fff' },
  name: { ...text.heading, textAlign: 'center' },
});
