import { StyleSheet, Text, View } from 'react-native';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { RecordSpu } from './AiTryOnApi';
import { daysBetween, formatMd } from './aiTryOnUtils';

/** Goods that a customer tried on, and what came of it. */
export function SpuRow({ row }: { row: RecordSpu }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { tenantSpuId, spuName, salePrice, firstFittingDate, purchaseTime, vxDocCaptions } = row;
  const [source] = getUrlFromAllByHeight.getCoverFormDocVxCaption(
    vxDocCaptions?.docId ?? [],
    'h360',
  );
  const hasPrice = salePrice !== undefined && salePrice !== null;
  const date = formatMd(firstFittingDate);
  const tried = date && `  ${date} ${t('aiTryOnFittingOn')}`;
  const isBought = row.purchasedFlag === true;
  const days = isBought ? daysBetween(firstFittingDate, purchaseTime) : undefined;

  return (
    <View style={styles.row}>
      <KZImageView
        name={spuName}
        style={styles.picture}
        source={source}
        userInteractionEnabled={false}
      />
      <View style={styles.texts}>
        <Text style={styles.name} numberOfLines={1}>
          {spuName || `#${tenantSpuId ?? ''}`}
        </Text>
        <Text style={styles.note}>{`${hasPrice ? moneyText(Number(salePrice)) : ''}${tried}`}</Text>
      </View>
      <View style={styles.status}>
        <Text style={[styles.badge, isBought ? styles.bought : styles.tried]}>
          {t(isBought ? 'aiTryOnBadgePurchased' : 'aiTryOnBadgeFitting')}
        </Text>
        {days !== undefined && days >= 0 ? (
          <Text style={styles.note}>{`${days}${t('aiTryOnDaysAfterBuy')}`}</Text>
        ) : null}
        {row.likedFlag === true ? (
          <Text style={[styles.badge, styles.liked]}>{t('aiTryOnBadgeLiked')}</Text>
        ) : null}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 8 },
    picture: { width: 48, height: 48, borderRadius: 6 },
    texts: { flex: 1, gap: 4 },
    name: text.value,
    note: text.caption,
    status: { alignItems: 'flex-end', gap: 2 },
    badge: { ...text.note, fontWeight: '500' },
    bought: { color: theme.colors.qk_greenTagColor },
    tried: { color: theme.colors.qk_blueTagColor },
    liked: { color: theme.colors.qk_orangeTagColor },
  });
}
