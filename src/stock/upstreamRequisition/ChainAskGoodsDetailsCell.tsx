import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { AccordionItem } from '../../bill/goodsPicker/kit/AccordionItem';
import { IconFont } from '../../components/icons/IconFont';
import { goodsPicture } from '../../components/picture/goodsPicture';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import type { AskedGoods } from './ChainAskGoodsDetailsStore';

const PICTURE = 60;

interface Props {
  goods: AskedGoods;
  /** It says beside each number what was sent. */
  isAnswered: boolean;
}

/** A style of a request, with its colours and sizes. */
export function ChainAskGoodsDetailsCell({ goods, isAnswered }: Props) {
  const { line, lines, num, sentNum } = goods;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [isOpen, setOpen] = useState(true);
  const titles = [
    stores.commonStore.spec1.name,
    stores.commonStore.spec2.name,
    t('quantityDemanded'),
    ...(isAnswered ? [t('askSentNum')] : []),
  ];
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <KZImageView
          name={line.name}
          style={styles.picture}
          source={goodsPicture(line, PICTURE).source}
        />
        <View style={styles.texts}>
          <Text style={styles.name} numberOfLines={1}>
            {line.name}
          </Text>
          <Text style={styles.note}>{line.code}</Text>
          <Text style={styles.note}>
            {`${t('quantityDemanded')} ${num}`}
            {isAnswered ? `    ${t('askSentNum')} ${sentNum}` : ''}
          </Text>
        </View>
        <TouchableOpacity
          style={styles.toggle}
          accessibilityRole="button"
          accessibilityLabel={line.name}
          aria-expanded={isOpen}
          onPress={() => setOpen(!isOpen)}
        >
          <IconFont
            name={isOpen ? 'ic_arrow_10_up' : 'ic_arrow_10_down'}
            size={14}
            color={colors.qk_tertiaryInfoColor}
          />
        </TouchableOpacity>
      </View>
      <AccordionItem isExpanded={isOpen}>
        <View style={styles.table}>
          <View style={styles.row}>
            {titles.map((title) => (
              <Text key={title} style={styles.title}>
                {title}
              </Text>
            ))}
          </View>
          {lines.map((one) => (
            <View key={`${one.colorId}_${one.sizeId}`}>
              <View style={styles.row}>
                <Text style={styles.cell}>{one.colorName}</Text>
                <Text style={styles.cell}>{one.sizeName}</Text>
                <Text style={[styles.cell, styles.num]}>{one.num}</Text>
                {isAnswered ? <Text style={styles.cell}>{one.sentNum ?? 0}</Text> : null}
              </View>
              {one.rem ? (
                <Text style={styles.remark}>{captioned(t('remark'), one.rem)}</Text>
              ) : null}
            </View>
          ))}
        </View>
      </AccordionItem>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const centred = { flex: 1, textAlign: 'center' as const };
  return StyleSheet.create({
    card: {
      marginHorizontal: 10,
      marginTop: 10,
      borderRadius: 8,
      boxShadow: '0 1px 6px #0000000d',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingLeft: 12,
      paddingVertical: 10,
    },
    picture: { width: PICTURE, height: PICTURE, borderRadius: 6 },
    texts: { flex: 1, gap: 4 },
    name: text.value,
    note: { ...text.note, color: colors.qk_tertiaryInfoColor },
    toggle: { width: 44, alignSelf: 'stretch', alignItems: 'center', justifyContent: 'center' },
    table: { width: '100%' },
    row: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    title: { ...text.note, ...centred, color: colors.qk_secondaryInfoColor },
    cell: {
      ...text.body,
      ...centred,
      color: colors.qk_primaryInfoColor,
    },
    num: { fontWeight: '600', color: colors.qk_primaryInfoColor },
    remark: { ...text.note, paddingHorizontal: 16, paddingBottom: 10 },
  });
}
