import { StyleSheet, Text, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import type { PieEntry } from '../../components/picture/PieView';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { prepareDuoPieData } from './prepareDuoPieData';

const COLORS = ['#5B8DEF', '#F2C14E', '#45B39D', '#B4BAC4'];
const RADIUS = 50;

/** A point of the circle, from twelve o'clock on; `share` 1 is the whole way round. */
function pointAt(share: number, radius = RADIUS) {
  const angle = 2 * Math.PI * share - Math.PI / 2;
  return { x: RADIUS + radius * Math.cos(angle), y: RADIUS + radius * Math.sin(angle) };
}

function wedge(from: number, to: number) {
  const start = pointAt(from);
  const end = pointAt(to);
  const isLarge = to - from > 0.5 ? 1 : 0;
  return `M50 50L${start.x} ${start.y}A50 50 0 ${isLarge} 1 ${end.x} ${end.y}Z`;
}

/** The classes of goods as a small pie with their names beside it. */
export function DuoPie({ pieData, isUnknown }: { pieData?: PieEntry[]; isUnknown?: boolean }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const entries = prepareDuoPieData(pieData, t('otherType'));
  if (!entries.length) {
    return <Text style={styles.empty}>{isUnknown ? UNKNOWN_SUM : t('noClassSales')}</Text>;
  }

  const total = entries.reduce((sum, { value }) => sum + value, 0);
  let reached = 0;
  const slices = entries.map((entry, index) => {
    const from = reached;
    reached += entry.value / total;
    return { ...entry, from, to: reached, middle: (from + reached) / 2, color: COLORS[index] };
  });
  return (
    <View style={styles.row}>
      <View style={styles.pie}>
        <Svg viewBox="0 0 100 100" width={100} height={100}>
          {slices.length === 1 ? (
            <Circle cx={50} cy={50} r={RADIUS} fill={COLORS[0]} />
          ) : (
            slices.map(({ from, to, color }) => (
              <Path key={from} d={wedge(from, to)} fill={color} />
            ))
          )}
        </Svg>
        {slices.map(({ label, percent, middle }) => {
          const { x, y } = pointAt(middle, slices.length === 1 ? 0 : RADIUS * 0.62);
          return (
            <Text key={label} style={[styles.percent, { left: x - 18, top: y - 7 }]}>
              {percent}%
            </Text>
          );
        })}
      </View>
      <View style={styles.legend}>
        {slices.map(({ label, color }) => (
          <View key={label} style={styles.entry}>
            <View style={[styles.mark, { backgroundColor: color }]} />
            <Text numberOfLines={1} style={styles.label}>
              {label}
            </Text>
          </View>
        ))}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    empty: {
      flex: 1,
      alignSelf: 'center',
      textAlign: 'center',
      color: colors.qk_tertiaryInfoColor,
    },
    row: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 16 },
    pie: { width: 100, height: 100 },
    percent: {
      position: 'absolute',
      width: 36,
      textAlign: 'center',
      fontSize: ScreenScale.fontSize(11),
      lineHeight: 14,
      // White couldn't be read on the light slices.
      color: '#222222',
    },
    legend: { flex: 1, gap: 8 },
    entry: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    mark: { width: 8, height: 8, borderRadius: 2 },
    label: { ...text.caption, flexShrink: 1, color: colors.qk_secondaryInfoColor },
  });
}
