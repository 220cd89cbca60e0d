import { observer } from 'mobx-react-lite';
import { Image, StyleSheet, Text, View } from 'react-native';
import { KZImageView } from '../../components/picture/KZImageView';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import type { DefaultCardModel } from './CardModel';
import { getDuoVipCardGeometry } from './duoCardGeometry';

/** The card as its holder sees it, whatever the screen's colours are. */
export const CardPreview = observer(function CardPreview({ card }: { card: DefaultCardModel }) {
  const { width: pane } = useLayout();
  const { margin, width = 0, height = 0 } = getDuoVipCardGeometry(pane, true);
  const { background, hasLogo, shopLogo, shopName } = card;
  return (
    <View style={[styles.card, { width, height, marginVertical: Math.min(20, margin ?? 0) }]}>
      {background ? (
        <Image style={StyleSheet.absoluteFill} source={{ uri: background }} resizeMode="cover" />
      ) : null}
      <View style={styles.head}>
        {hasLogo ? (
          <KZImageView style={styles.logo} source={shopLogo} userInteractionEnabled={false} />
        ) : null}
        <Text style={styles.name} numberOfLines={1}>
          {shopName}
        </Text>
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  card: {
    alignSelf: 'center',
    overflow: 'hidden',
    padding: 18,
    borderRadius: 10,
    backgroundColor: '#2B2D42',
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  logo: { width: 40, height: 40, borderRadius: 20, overflow: 'hidden' },
  name: { flex: 1, fontSize: 18, fontWeight: '600', color: '#FFFFFF' },
});
