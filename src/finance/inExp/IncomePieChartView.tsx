import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useRef } from 'react';
import { type EchartsHandle, EchartsView } from '../../components/picture/EchartsView';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { useTheme } from '../../components/theme/ThemeKit';
import type { IncomeChartStore } from './IncomeChartStore';

const NAME_LENGTH = 6;
const HEIGHT = 200;

const shortName = (name: string) =>
  name.length > NAME_LENGTH ? `${name.slice(0, NAME_LENGTH)}...` : name;

interface Props {
  store: IncomeChartStore;
}

/** The categories by their share of the money. */
export const IncomePieChartView = observer(function IncomePieChartView({ store }: Props) {
  const { colors } = useTheme();
  const chart = useRef<EchartsHandle>(null);
  const { chartListData } = store;

  const draw = useCallback(() => {
    const option = {
      color: chartListData.map(({ color }) => color),
      series: [
        {
          type: 'pie',
          radius: ['40%', '70%'],
          center: ['50%', '50%'],
          startAngle: 180,
          itemStyle: {
            borderRadius: 10,
            borderColor: colors.qk_secondaryBackgroundColor,
            borderWidth: 2,
          },
          label: {
            show: true,
            formatter: '{b}:\n{d}%',
            color: colors.qk_primaryInfoColor,
            position: 'outside',
          },
          labelLine: { show: true },
          data: chartListData.map(({ catName, money }) => ({
            name: shortName(catName),
            value: money,
          })),
        },
      ],
    };
    chart.current?.postMessage(JSON.stringify(option));
  }, [chartListData, colors]);
  useEffect(draw, [draw]);

  return (
    <EchartsView
      webRef={chart}
      onload={draw}
      style={{ height: HEIGHT * ScreenScale.heightScale() }}
    />
  );
});
