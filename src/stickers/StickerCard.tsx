import type { Ref } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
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
  width: number;
}

/** A sticker's QR code as it can be saved, sent and printed: light on every screen. */
export function StickerCard({ ref, code, width }: Props) {
  return (
    <View ref={ref} collapsable={false} style={[styles.card, { width }]}>
      <Text style={styles.title}>{t('stickerCardTitle')}</Text>
      <View style={styles.panel}>
        <KZQRCodeImage
          value={forVisitors(stickerAddress(code))}
          size={Math.min(MOST_CODE_SIDE, width - 4 * MARGIN)}
        />
      </View>
      <View style={styles.brand}>
        <Image style={styles.logo} source={require('../resource/img/icon.png')} />
        <View style={styles.names}>
          <Text style={styles.name}>Quillo</Text>
          <Text style={styles.slogan}>{t('productSlogan')}</Text>
        </View>
      </View>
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
  brand: { flexDirection: 'row', alignItems: 'center', gap: 12, alignSelf: 'stretch' },
  logo: { width: 48, height: 48, borderRadius: 12 },
  names: { flex: 1, gap: 4 },
  name: text.heading,
  slogan: text.note,
});
