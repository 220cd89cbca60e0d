import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { HighlightText } from '../../../components/form/HighlightText';
import { goodsPicture } from '../../../components/picture/goodsPicture';
import { KZImageView } from '../../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { LineMarks } from '../../cells/LineMarks';
import type { LineHistoryRow } from './LineHistoryRow';

const PICTURE = 80;

/** One colour and size on some bill. */
export function LineHistoryCell({ line, onPress }: { line: LineHistoryRow; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { docId, name, sku, billNo, bizDate, comp, shop, mark, sum, matchedTokens } = line;
  return (
    <TouchableOpacity
      style={styles.row}
      activeOpacity={0.7}
      accessibilityRole="button"
      testID="history-line"
      onPress={onPress}
    >
      <KZImageView name={name} style={styles.picture} {...goodsPicture({ docId }, PICTURE)} />
      <View style={styles.texts}>
        <View style={styles.line}>
          <HighlightText
            style={styles.name}
            text={name}
            keywords={matchedTokens}
            numberOfLines={1}
          />
          {/* The name gives way: a browser would break the mark within its word. */}
          {mark ? (
            <View>
              <LineMarks marks={[mark]} />
            </View>
          ) : null}
          <View style={styles.space} />
          <Text style={styles.party} numberOfLines={1}>
            {comp}
          </Text>
        </View>
        <HighlightText style={styles.note} text={sku} keywords={matchedTokens} numberOfLines={1} />
        <Text style={styles.arithmetic} numberOfLines={1}>
          {`${line.arithmetic} = `}
          <Text style={styles.sum}>{sum}</Text>
        </Text>
        <Text style={styles.note} numberOfLines={1}>
          {[DateUtl.dateText(bizDate), billNo, shop].filter(Boolean).join(' · ')}
        </Text>
      </View>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 12,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: PICTURE, height: PICTURE, borderRadius: 8 },
    texts: { flex: 1, gap: 3 },
    line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    name: { ...text.heading, flexShrink: 1 },
    space: { flex: 1 },
    party: { ...text.note, maxWidth: '40%' },
    note: { ...text.note, color: colors.qk_tertiaryInfoColor },
    arithmetic: text.body,
    sum: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
