/*
 * Turns the entries into an ECharts option and posts it as JSON to the chart view. The same draw
 * function runs when the view reports that it has loaded and after a change of data, colours or
 * width. Without entries no chart is mounted, and an empty ring with a text takes its place.
 */
import { useCallback, useEffect, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { UNKNOWN_SUM } from '../list/ListBaseStore';
import { ScreenScale } from '../theme/ScreenScale';
import { useTheme } from '../theme/ThemeKit';
import { type EchartsHandle, EchartsView } from './EchartsView';
import { shortName } from './shortName';

export interface PieEntry {
  label: string;
  value: number | string;
  color?: string;
}

interface Props {
  pieData: PieEntry[];
  chartWidth: number;
  /** Without parts, the page can't say that there are none. */
  isUnknown?: boolean;
}

/**
 * Shared by the chart and the empty state, so the page doesn't move when data arrives.
 */
const HEIGHT = 256;

/** Shares of a whole. */
export function PieView({ pieData, chartWidth, isUnknown }: Props) {
  const { colors } = useTheme();
  const chart = useRef<EchartsHandle>(null);

  const draw = useCallback(() => {
    // At a width of 300 the radius is 240 * 0.35 = 84. The centre then lies at 92, the ring
    // reaches from 8 to 176, and the legend starts at 188.
    const radius = Math.min(chartWidth, 240) * 0.35;
    const option = {
      legend: {
        left: 'left',
        // Long names need a line each, and reach further down, not up onto the ring.
        top: 2 * radius + 20,
        itemGap: 14,
        itemWidth: 10,
        itemHeight: 10,
        icon: 'circle',
        selectedMode: false,
        textStyle: { color: colors.qk_primaryInfoColor },
      },
      color: pieData.map(({ color }) => color),
      series: [
        {
          type: 'pie',
          radius: [radius / 2, radius],
          center: ['50%', radius + 8],
          percentPrecision: 0,
          minShowLabelAngle: 24,
          itemStyle: {
            borderRadius: 10,
            borderColor: colors.qk_secondaryBackgroundColor,
            borderWidth: 2,
          },
          label: {
            position: 'inside',
            formatter: '{d}%',
            fontSize: ScreenScale.fontSize(10),
            // White couldn't be read on the light slices.
            color: '#222222',
          },
          data: pieData.map(({ label, value }) => ({ name: shortName(label), value })),
        },
      ],
    };
    // JSON can't carry functions, so formatters have to be templates such as '{d}%'. While the
    // empty state is shown the ref is null and nothing is sent.
    chart.current?.postMessage(JSON.stringify(option));
  }, [pieData, colors, chartWidth]);
  // A caller that builds a new pieData array at every render causes a new drawing each time.
  useEffect(draw, [draw]);

  // Stands below the hooks, which have to run in the same order at every render.
  if (!pieData.length) {
    return (
      <View style={[styles.empty, { width: chartWidth }]}>
        <View style={[styles.emptyRing, { borderColor: colors.qk_primaryFillColor }]} />
        <Text style={{ color: colors.qk_tertiaryInfoColor }}>
          {isUnknown ? UNKNOWN_SUM : t('noData')}
        </Text>
      </View>
    );
  }
  return <EchartsView webRef={chart} onload={draw} style={{ width: chartWidth, height: HEIGHT }} />;
}

const styles = StyleSheet.create({
  empty: { height: HEIGHT, alignItems: 'center', justifyContent: 'center', gap: 12 },
  emptyRing: { width: 96, height: 96, borderRadius: 48, borderWidth: 20 },
});
