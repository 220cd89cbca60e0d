import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { HighlightText } from '../../components/form/HighlightText';
import { IconFont } from '../../components/icons/IconFont';
import { StatusTag } from '../../components/list/StatusTag';
import { goodsPicture } from '../../components/picture/goodsPicture';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { shortFigure } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { bracketed, captioned } from '../../core/texts/punctuation';
import { bizTypeName } from './movements';
import type { Movement } from './StockSvc';

const PICTURE = 50;

export const signed = (num: number) => (num > 0 ? '+' : '') + shortFigure(num);

interface Props {
  item: Movement;
  keyword: string;
  /** Opens the bill, where there is one. */
  onPress?: () => void;
}

const left = (num?: number) => (num === undefined ? '' : captioned(t('storageDelivery'), num));

/** What one bill did to the stock of a goods, and what was there after it. */
export function StockFlowItem({ item, keyword, onPress }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, code, num, remainNum, billNo, specs = [], vxCaption = {} } = item;
  const sought = { keyword, keywords: item.matchedTokens, numberOfLines: 1 };
  const sizes = specs.map((spec) => {
    const rest = left(spec.remainNum);
    return `${spec.name} ${signed(spec.num)}`.trim() + (rest ? bracketed(rest) : '');
  });
  return (
    <DebouncedTouchable
      style={styles.row}
      accessibilityRole={onPress ? 'button' : undefined}
      disabled={!onPress}
      onPress={onPress}
    >
      <KZImageView
        name={name}
        style={styles.picture}
        source={goodsPicture(item, PICTURE).source}
        userInteractionEnabled={false}
      />
      <View style={styles.texts}>
        <View style={styles.line}>
          <HighlightText style={styles.name} text={name} {...sought} />
          <StatusTag text={bizTypeName(item)} status={num < 0 ? 'warning' : 'success'} />
        </View>
        <HighlightText style={styles.note} text={code} {...sought} />
        <Text style={styles.note} numberOfLines={4}>
          {sizes.join('　')}
        </Text>
        <Text style={styles.note} numberOfLines={1}>
          {[billNo, vxCaption.shopId].filter(Boolean).join('　')}
        </Text>
      </View>
      <View style={styles.figures}>
        <Text style={[styles.num, num < 0 && styles.out]}>{signed(num)}</Text>
        <Text style={styles.note}>{left(remainNum)}</Text>
      </View>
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
    picture: { width: PICTURE, height: PICTURE, borderRadius: 4 },
    texts: { flex: 1, gap: 3 },
    line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    name: { ...text.label, flexShrink: 1 },
    note: text.caption,
    figures: { alignItems: 'flex-end', gap: 3 },
    num: { ...text.amount, color: colors.qk_greenTagColor },
    out: { color: colors.qk_redColor },
  });
}
