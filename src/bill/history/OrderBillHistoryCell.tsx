import { StyleSheet, Text, View } from 'react-native';
import { HighlightText } from '../../components/form/HighlightText';
import { AccountIcon } from '../../components/icons/AccountIcon';
import { AccountIconType } from '../../components/icons/AccountIcons';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import { statusColors } from '../../components/list/StatusTag';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { writtenDay } from '../../core/texts/writtenDay';
import type { AmountItem, BillHistoryRow, FooterTag } from './BillHistoryRow';
import { getDuoCouponBadge } from './getDuoCouponBadge';

const walletIcons: Record<string, AccountIconType | undefined> = {
  alipay: AccountIconType.Alipay,
  wechat: AccountIconType.Wechat,
  undefine: AccountIconType.OnlinePay,
};

/** A saved bill in a list. */
export function OrderBillHistoryCell({ billInfo }: { billInfo: BillHistoryRow }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { title, subTitle, time, billNo, shop, showData } = billInfo;
  const { footerTitle, footerTags, matchedTokens } = billInfo;
  const walletIcon = billInfo.containOnlinePay && walletIcons[billInfo.onlinePayType ?? ''];
  const badge = getDuoCouponBadge(billInfo.billGroupon);
  return (
    <View style={styles.card}>
      <View style={styles.line}>
        <HighlightText
          style={styles.title}
          text={title}
          keywords={matchedTokens}
          numberOfLines={1}
        />
        {billInfo.vipTitle ? <Text style={styles.vip}>{billInfo.vipTitle}</Text> : null}
        {billInfo.svipIdVx ? (
          <Text style={[styles.vip, styles.paid]}>{billInfo.svipIdVx}</Text>
        ) : null}
        <View style={styles.space} />
        <HighlightText style={styles.billNo} text={billNo} keywords={matchedTokens} />
      </View>
      {showData.map((items) => (
        <View key={items[0].title} style={styles.amounts}>
          {items.map((item) => (
            <Amount key={item.title} {...item} />
          ))}
        </View>
      ))}
      <View style={styles.line}>
        <Text style={styles.footer} numberOfLines={2}>
          {[`${writtenDay(subTitle)} ${time}`.trim(), shop, footerTitle]
            .filter(Boolean)
            .join(' · ')}
        </Text>
        {walletIcon ? <AccountIcon iconType={walletIcon} /> : null}
        {badge ? (
          <Text style={[styles.tag, badge.tone === 'consume' ? styles.good : styles.bad]}>
            {t(badge.messageKey)}
          </Text>
        ) : null}
        {footerTags.map((tag) => (
          <StateTag key={tag.content} {...tag} />
        ))}
      </View>
      {billInfo.invalid ? (
        <View style={styles.stamp} accessibilityLabel={t('voided')}>
          <IconFont {...IconConfigs.statusInvalidGray} />
        </View>
      ) : null}
    </View>
  );
}

function StateTag({ content, tone, status }: FooterTag) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const color = colors[statusColors[tone]];
  const isFilled = status === 'normal';
  const look = isFilled ? { backgroundColor: color, color: colors.qk_depthBgInfoColor } : { color };
  return <Text style={[styles.tag, { borderColor: color }, look]}>{t(content)}</Text>;
}

function Amount({ title, num, subContent }: AmountItem) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Text style={styles.amountTitle}>
      {`${title} `}
      <Text style={styles.amount}>{num}</Text>
      {subContent ? ` (${subContent})` : ''}
    </Text>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      gap: 8,
      paddingHorizontal: 16,
      paddingVertical: 12,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    title: { ...text.heading, flexShrink: 1 },
    space: { flex: 1 },
    billNo: text.note,
    vip: text.tag,
    paid: { color: '#6B4A12', backgroundColor: '#F6DFA6' },
    amounts: { flexDirection: 'row', alignItems: 'baseline', gap: 8 },
    amountTitle: { ...text.note, flex: 1 },
    amount: { ...text.value, fontWeight: '600' },
    footer: { ...text.note, flex: 1 },
    tag: {
      ...text.caption,
      paddingHorizontal: 8,
      paddingVertical: 1,
      borderWidth: 1,
      borderRadius: 10,
      overflow: 'hidden',
    },
    good: { color: colors.qk_greenTagColor, borderColor: colors.qk_greenTagColor },
    bad: { color: colors.qk_redTagColor, borderColor: colors.qk_redTagColor },
    stamp: { position: 'absolute', right: 16, top: 30, opacity: 0.7, pointerEvents: 'none' },
  });
}
