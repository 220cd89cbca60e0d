/*
 * Turns the store's category sums and the theme colours into chart options and posts them as JSON
 * to the chart view. The same draw function runs when the view reports that it has loaded and
 * after a render in which the sums or the colours changed.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useRef } from 'react';
import { type EchartsHandle, EchartsView } from '../../components/picture/EchartsView';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { useTheme } from '../../components/theme/ThemeKit';
import { categoriesChart } from './categoriesChart';
import type { IncomeChartStore } from './IncomeChartStore';

const HEIGHT = 200;

interface Props {
  store: IncomeChartStore;
}

/** The categories by their share of the money. */
export const IncomePieChartView = observer(function IncomePieChartView({ store }: Props) {
  const { colors } = useTheme();
  const chart = useRef<EchartsHandle>(null);
  const { chartListData } = store;

  const draw = useCallback(() => {
    chart.current?.postMessage(JSON.stringify(categoriesChart(chartListData, colors)));
  }, [chartListData, colors]);
  // draw gets a new identity with new sums or colours only, so other renders post nothing.
  useEffect(draw, [draw]);

  return (
    <EchartsView
      webRef={chart}
      onload={draw}
      style={{ height: HEIGHT * ScreenScale.heightScale() }}
    />
  );
});
