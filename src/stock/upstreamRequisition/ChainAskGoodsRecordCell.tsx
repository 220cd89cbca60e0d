import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import { StatusTag } from '../../components/list/StatusTag';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { askState } from './askState';
import { AskState, type UpstreamAsk } from './upstreamAskApi';

interface Props {
  bill: UpstreamAsk;
  onPress: () => void;
}

/** A request to an upstream in a list. */
export function ChainAskGoodsRecordCell({ bill, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { billNo, askDate, totalNum, sentNum = 0, askFlag, flag, vxCaption = {} } = bill;
  const facts = [
    [t('upstream'), vxCaption.suppId],
    [t('billNo'), billNo],
    [t('date'), DateUtl.dateText(askDate)],
  ];
  const figures = [
    { title: t('quantityDemanded'), value: totalNum },
    ...(askFlag === AskState.answered ? [{ title: t('askSentNum'), value: sentNum }] : []),
  ];
  return (
    <TouchableOpacity style={styles.card} accessibilityRole="button" onPress={onPress}>
      <View style={[styles.line, styles.head]}>
        <Text style={styles.shop} numberOfLines={1}>
          {vxCaption.shopId}
        </Text>
        {flag === 1 ? <StatusTag {...askState(bill)} /> : null}
      </View>
      <View style={styles.content}>
        {facts.map(([title, value]) =>
          value ? (
            <Text key={title} style={styles.label} numberOfLines={1}>
              {captioned(title)}
              <Text style={styles.value}>{value}</Text>
            </Text>
          ) : null,
        )}
        {flag === 1 ? null : (
          <View style={styles.invalidImg} accessibilityLabel={t('voided')}>
            <IconFont {...IconConfigs.statusInvalidGray} />
          </View>
        )}
      </View>
      <View style={[styles.line, styles.foot]}>
        <Text style={styles.label}>
          {figures.map(({ title, value }) => (
            <Text key={title}>
              {captioned(title)}
              <Text style={styles.value}>{`${value}    `}</Text>
            </Text>
          ))}
        </Text>
        <Text style={[styles.label, styles.owner]} numberOfLines={1}>
          {vxCaption.ownerId}
        </Text>
      </View>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const rule = {
    borderColor: colors.qk_primarySeparatorColor,
  };
  return StyleSheet.create({
    card: {
      marginHorizontal: 10,
      marginTop: 10,
      paddingHorizontal: 12,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    line: {
      minHeight: 42,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 8,
    },
    head: { ...rule, borderBottomWidth: StyleSheet.hairlineWidth },
    foot: { ...rule, borderTopWidth: StyleSheet.hairlineWidth },
    content: { gap: 6, paddingVertical: 10 },
    shop: { ...text.body, flexShrink: 1, color: colors.qk_primaryInfoColor },
    label: { ...text.note, color: colors.qk_tertiaryInfoColor },
    value: { color: colors.qk_primaryInfoColor },
    owner: { flexShrink: 1 },
    invalidImg: { position: 'absolute', right: 0, top: 10, opacity: 0.7, pointerEvents: 'none' },
  });
}
