// Each kind by itself: the package's own lists would bring them all.
import 'echarts/lib/chart/bar';
import 'echarts/lib/chart/gauge';
import 'echarts/lib/chart/line';
import 'echarts/lib/chart/pie';
import 'echarts/lib/chart/radar';
import 'echarts/lib/component/dataset';
import 'echarts/lib/component/graphic';
import 'echarts/lib/component/gridSimple';
import 'echarts/lib/component/legendPlain';
import 'echarts/lib/component/markLine';
import 'echarts/lib/component/markPoint';
import 'echarts/lib/component/radar';
import 'echarts/lib/component/title';
import { type EChartsCoreOption, init, use } from 'echarts/core';
import { SVGRenderer } from 'echarts/renderers';

use([SVGRenderer]);

/** The picture of a chart, as the text of an SVG file. */
export function drawChart(option: EChartsCoreOption, width: number, height: number): string {
  const chart = init(null, null, { renderer: 'svg', ssr: true, width, height });
  chart.setOption({ ...option, animation: false });
  const picture = chart.renderToSVGString();
  chart.dispose();
  // The native renderer knows the vertical place of texts under this name only.
  return picture.replaceAll('dominant-baseline=', 'alignment-baseline=');
}
