import { expect, test } from 'vitest';
import { readChart } from './drawChart';

const slices = [
  { name: '白色', value: 3 },
  { name: '黑色', value: 1 },
];
const ring = {
  tooltip: { trigger: 'item' },
  series: [{ type: 'pie', startAngle: 180, data: slices }],
};
const trend = {
  tooltip: { trigger: 'axis' },
  grid: { left: 0, right: 0, top: 0, bottom: 0 },
  xAxis: { type: 'category', data: ['26-10', '26-11', '26-12'] },
  yAxis: { type: 'value' },
  series: [{ type: 'line', data: [10, 30, 20] }],
};

test.each([
  ['a slice above the middle', ring, [150, 10], '白色 3'],
  ['the last slice of a ring', ring, [80, 160], '黑色 1'],
  ['the nearest month', trend, [160, 100], '26-11 30'],
  ['a chart that tells nothing', { ...trend, tooltip: undefined }, [160, 100], undefined],
])('a tap reads %s', (_what, option, place, told) => {
  expect(readChart(option, [300, 200], place as [number, number])).toBe(told);
});
