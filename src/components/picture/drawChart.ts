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
import { countText, figureText, shortFigure } from '../../core/texts/figureText';

use([SVGRenderer]);

interface Slice {
  name: string;
  value: number;
}

interface Told {
  name: string;
  value: number;
  percent: number;
}

interface Drawn {
  /** In a formatter {b} is the name of a slice, {c} its value and {d} its share. */
  tooltip?: { trigger: 'axis' | 'item'; formatter?: string };
  xAxis?: { data?: string[] };
  yAxis?: { axisLabel?: object };
  series?: {
    type?: string;
    label?: { formatter?: string };
    startAngle?: number;
    /** Of the hole and of the whole ring, as shares of half the smaller side. */
    radius?: [string, string];
    data?: (number | Slice)[];
  }[];
}

/** Figures are written as everywhere else. */
const toldBy = (formatter: string) => (told: Told) =>
  formatter
    .replace('{b}', () => told.name)
    .replace('{c}', () => figureText(told.value))
    .replace('{d}', () => shortFigure(told.percent));

function chartOf(option: EChartsCoreOption, width: number, height: number, color?: string) {
  const chart = init(null, null, { renderer: 'svg', ssr: true, width, height });
  const { tooltip: _tooltip, series = [], yAxis, ...drawn } = option as Drawn;
  const written = series.map(({ label, ...one }) => {
    const formatter = label?.formatter ?? (one.type === 'line' ? '{c}' : '');
    return {
      ...one,
      label: { color, ...label, ...(formatter && { formatter: toldBy(formatter) }) },
    };
  });
  const axis = yAxis && { ...yAxis, axisLabel: { formatter: countText, ...yAxis.axisLabel } };
  chart.setOption({ ...drawn, yAxis: axis, series: written, animation: false });
  return chart;
}

/** The slice in whose direction a place lies, seen from the middle of a ring. */
function sliceAt(slices: Slice[], startAngle: number, x: number, y: number) {
  const turn = 2 * Math.PI;
  const angle = (Math.atan2(y, x) + (startAngle / 360) * turn + turn) % turn;
  const all = slices.reduce((sum, { value }) => sum + value, 0);
  let left = (angle / turn) * all;
  return slices.find(({ value }) => {
    left -= value;
    return left < 0;
  });
}

/** What stands at a place of a chart that tells it. */
export function readChart(
  option: EChartsCoreOption,
  [width, height]: [number, number],
  [x, y]: [number, number],
): string | undefined {
  const { tooltip, xAxis, series = [] } = option as Drawn;
  if (tooltip?.trigger === 'item') {
    const [{ startAngle = 90, radius = ['0%', '100%'], data = [] }] = series;
    const [left, top] = [x - width / 2, y - height / 2];
    const distance = Math.hypot(left, top) / (Math.min(width, height) / 2);
    const [hole, ring] = radius.map((share) => Number.parseFloat(share) / 100);
    if (distance < hole || distance > ring) return undefined;
    const slices = data as Slice[];
    const slice = sliceAt(slices, startAngle, left, top);
    if (!slice) return undefined;
    const all = slices.reduce((sum, { value }) => sum + value, 0);
    const percent = Math.round((10_000 * slice.value) / all) / 100;
    return toldBy(tooltip.formatter ?? '{b} {c}')({ ...slice, percent });
  }
  if (!tooltip) return undefined;
  const chart = chartOf(option, width, height);
  const index = Math.round(Number(chart.convertFromPixel({ xAxisIndex: 0 }, x)));
  chart.dispose();
  const name = xAxis?.data?.[index];
  return name && [name, ...series.map(({ data }) => figureText(Number(data?.[index])))].join(' ');
}

const LETTERS: Record<string, string> = {
  '&amp;': '&',
  '&quot;': '"',
  '&#39;': "'",
  '&gt;': '>',
  // Any other one begins a tag.
  '&lt;': '‹',
};

/** What draws the picture shows the texts in it as they stand. */
const readable = (picture: string) =>
  picture.replace(/>[^<]+</g, (text) =>
    text.replace(/&[#\w]+;/g, (letter) => LETTERS[letter] ?? letter),
  );

/** The picture of a chart, as the text of an SVG file. Its labels have the colour unless they say another one. */
export function drawChart(
  option: EChartsCoreOption,
  width: number,
  height: number,
  color?: string,
): string {
  const chart = chartOf(option, width, height, color);
  const picture = chart.renderToSVGString();
  chart.dispose();
  // The native renderer knows the vertical place of texts under this name only.
  return readable(picture).replaceAll('dominant-baseline=', 'alignment-baseline=');
}
