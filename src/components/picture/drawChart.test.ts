import { expect, test } from 'vitest';
import { drawChart, readChart } from './drawChart';

const slices = [
  { name: '白色', value: 3 },
  { name: '黑色', value: 1 },
];
const ring = {
  tooltip: { trigger: 'item', formatter: '{b}：{c}件' },
  series: [{ type: 'pie', startAngle: 180, radius: ['35%', '90%'], data: slices }],
};
const trend = {
  tooltip: { trigger: 'axis' },
  grid: { left: 0, right: 0, top: 0, bottom: 0 },
  xAxis: { type: 'category', data: ['26-10', '26-11', '26-12'] },
  yAxis: { type: 'value' },
  series: [{ type: 'line', data: [10, 30, 20] }],
};
const money = {
  ...trend,
  series: [{ type: 'line', label: { show: true }, data: [10, 387.8, 1200] }],
};

test.each([
  ['a slice above the middle', ring, [150, 20], '白色：3件'],
  ['the last slice of a ring', ring, [90, 130], '黑色：1件'],
  ['nothing in the hole of a ring', ring, [150, 90], undefined],
  ['nothing beside it', ring, [20, 20], undefined],
  ['the nearest month', trend, [160, 100], '26-11 30'],
  ['an amount with cents', money, [160, 100], '26-11 387.80'],
  ['a chart that tells nothing', { ...trend, tooltip: undefined }, [160, 100], undefined],
])('a tap reads %s', (_what, option, place, told) => {
  expect(readChart(option, [300, 200], place as [number, number])).toBe(told);
});

test('amounts along a line have their cents', () => {
  const texts = [...drawChart(money, 300, 200).matchAll(/>([^<]+)<\/text>/g)].map(
    ([, text]) => text,
  );
  expect(texts).toEqual(expect.arrayContaining(['10', '387.80', '1,200']));
});

test('a legend has the names as the shop writes them', () => {
  const data = ["Women's coats", 'Top & tails', '<100'].map((name) => ({ name, value: 1 }));
  const picture = drawChart({ legend: {}, series: [{ type: 'pie', data }] }, 300, 200);
  const texts = [...picture.matchAll(/>([^<]+)<\/text>/g)].map(([, text]) => text);
  expect(texts).toEqual(expect.arrayContaining(["Women's coats", 'Top & tails', '‹100']));
});
