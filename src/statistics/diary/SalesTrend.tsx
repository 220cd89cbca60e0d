import { useCallback, useEffect, useRef } from 'react';
import { type EchartsHandle, EchartsView } from '../../components/picture/EchartsView';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { useTheme } from '../../components/theme/ThemeKit';
import { salesTrendOption } from './salesTrendOption';

interface Props {
  trend: Record<string, number>;
}

/** The sales money along a period. */
export function SalesTrend({ trend }: Props) {
  const theme = useTheme();
  const chart = useRef<EchartsHandle>(null);
  const draw = useCallback(() => {
    chart.current?.postMessage(JSON.stringify(salesTrendOption(trend, theme)));
  }, [trend, theme]);
  useEffect(draw, [draw]);
  const height = 168 * ScreenScale.heightScale();
  return <EchartsView webRef={chart} onload={draw} style={{ width: '100%', height }} />;
}
