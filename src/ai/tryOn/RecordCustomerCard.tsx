import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { shopNow } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { jumpToConsumer } from '../../customer/jumpHelper';
import { PersonPicture } from '../../customer/PersonPicture';
import type { RecordCard } from './AiTryOnApi';
import { daysBetween } from './aiTryOnUtils';
import { SpuRow } from './SpuRow';

/** What one customer tried on in a month. */
export function RecordCustomerCard({ card }: { card: RecordCard }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { custId, customerName, gender, lastFittingDate, vxDocCaptions, spuRows } = card;
  const id = Number(custId);
  const isKnown = id > 0;
  const [source] = getUrlFromAllByHeight.getCoverFormDocVxCaption(
    vxDocCaptions?.avatar ?? [],
    'h120',
  );
  const days = daysBetween(lastFittingDate, shopNow());
  const fitted = `${t('aiTryOnFittingNum')}${card.fittingSpuNum ?? spuRows.length}`;
  const bought = `${t('aiTryOnPurchasedNum')}${card.purchasedSpuNum ?? 0}`;

  function open() {
    if (PermissionSvc.hasPermissionAndShowMessage(Features.customer.query)) {
      jumpToConsumer(id, undefined, true);
    }
  }

  return (
    <View style={styles.card}>
      <Touchable
        role={isKnown ? 'button' : undefined}
        style={styles.header}
        disabled={!isKnown}
        onPress={open}
      >
        <PersonPicture name={customerName} uri={source} gender={gender} size={40} />
        <View style={styles.texts}>
          <View style={styles.line}>
            <Text style={styles.name} numberOfLines={1}>
              {customerName || `${t('aiTryOnCustomerFallback')}${custId ?? ''}`}
            </Text>
            {isKnown ? (
              <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
            ) : null}
          </View>
          {days !== undefined && days >= 0 ? (
            <Text style={styles.note}>
              {`${t('aiTryOnRecentFitting')}${days}${t('aiTryOnDaysAgo')}`}
            </Text>
          ) : null}
        </View>
        <Text style={styles.note}>{`${fitted} · ${bought}`}</Text>
      </Touchable>
      {spuRows.map((row, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a month's rows keep their places
        <SpuRow key={`${row.tenantSpuId ?? 'spu'}_${index}`} row={row} />
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      marginBottom: 12,
      paddingHorizontal: 16,
      paddingVertical: 10,
      borderRadius: 12,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    header: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 6 },
    texts: { flex: 1, gap: 4 },
    line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    name: { ...text.heading, flexShrink: 1 },
    note: text.caption,
  });
}
