import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { HighlightText } from '../../components/form/HighlightText';
import { IconFont } from '../../components/icons/IconFont';
import { StatusTag } from '../../components/list/StatusTag';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { bizTypeName } from './movements';
import type { Movement } from './StockSvc';

export const signed = (num: number) => (num > 0 ? `+${num}` : String(num));

interface Props {
  item: Movement;
  keyword: string;
  /** Opens the bill, where there is one. */
  onPress?: () => void;
}

/** What one bill did to the stock of a goods. */
export function StockFlowItem({ item, keyword, onPress }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, code, docId, num, billNo, specs = [], vxCaption = {}, matchedTokens } = item;
  const sought = { keyword, keywords: matchedTokens, numberOfLines: 1 };
  const sizes = specs.map((spec) => `${spec.name} ${signed(spec.num)}`.trim());
  return (
    <DebouncedTouchable
      style={styles.row}
      accessibilityRole={onPress ? 'button' : undefined}
      disabled={!onPress}
      onPress={onPress}
    >
      <KZImageView
        style={styles.picture}
        source={getUrlFromAllByHeight.docURL(String(docId ?? '').split(',')[0])}
        userInteractionEnabled={false}
      />
      <View style={styles.texts}>
        <View style={styles.line}>
          <HighlightText style={styles.name} text={name} {...sought} />
          <StatusTag text={bizTypeName(item)} status={num < 0 ? 'warning' : 'success'} />
        </View>
        <HighlightText style={styles.note} text={code} {...sought} />
        <Text style={styles.note} numberOfLines={2}>
          {sizes.join('　')}
        </Text>
        <Text style={styles.note} numberOfLines={1}>
          {[billNo, vxCaption.shopId].filter(Boolean).join('　')}
        </Text>
      </View>
      <Text style={[styles.num, num < 0 && styles.out]}>{signed(num)}</Text>
      {onPress ? (
        <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
      ) : null}
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      padding: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: 50, height: 50, borderRadius: 4 },
    texts: { flex: 1, gap: 3 },
    line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    name: { ...text.label, flexShrink: 1 },
    note: text.caption,
    num: { ...text.amount, color: colors.qk_greenTagColor, fontVariant: ['tabular-nums'] },
    out: { color: colors.qk_primaryColor },
  });
}
