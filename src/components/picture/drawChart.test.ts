/*
 * Checks two functions that take the same kind of chart option: one returns markup, from which the
 * texts are read, the other tells what a tap at a place says. The charts are 300 by 200
 * throughout. The language is shared by all tests, so the one that changes it sets it back at its
 * end.
 */
import { expect, test } from 'vitest';
import { updateLanguage } from '../../core/texts/i18n';
import { drawChart, readChart } from './drawChart';

const slices = [
  { name: '白色', value: 3 },
  { name: '黑色', value: 1 },
];
/**
 * From 180 degrees the slices run clockwise from the left: the first takes three quarters, the
 * last the lower left one. Half of 200 is 100, so the ring lies between 35 and 90 from the centre
 * (150, 100), and a tap 10 away hits the hole.
 */
const ring = {
  tooltip: { trigger: 'item', formatter: '{b}：{c}件' },
  series: [{ type: 'pie', startAngle: 180, radius: ['35%', '90%'], data: slices }],
};
/**
 * Without margins the middle month stands at 150, the nearest to a tap at 160.
 */
const trend = {
  tooltip: { trigger: 'axis' },
  grid: { left: 0, right: 0, top: 0, bottom: 0 },
  xAxis: { type: 'category', data: ['26-10', '26-11', '26-12'] },
  yAxis: { type: 'value' },
  series: [{ type: 'line', data: [10, 30, 20] }],
};
/**
 * Mixes whole amounts with one that has cents: 10 stays '10', 387.8 becomes '387.80'.
 */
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

const textsOf = (option: Record<string, unknown>) =>
  [...drawChart(option, 300, 200).matchAll(/>([^<]+)<\/text>/g)].map(([, text]) => text);

test('amounts along a line have their cents', () => {
  expect(textsOf(money)).toEqual(expect.arrayContaining(['10', '387.80', '1,200']));
});

test('figures in a chart have the marks of its reader', async () => {
  // The third slice makes the total 8, so the shares are 12.5% and 37.5% and show the decimal
  // comma.
  const data = [...slices, { name: '红色', value: 4 }];
  const shares = { series: [{ type: 'pie', label: { formatter: '{b} {d}%' }, data }] };
  const told = { ...ring, tooltip: { trigger: 'item', formatter: '{b} {d}%' } };
  await updateLanguage('ru');
  expect(textsOf(shares)).toContain('黑色 12,5%');
  // No entry is 1000, so that text has to come from the value axis.
  expect(textsOf({ ...money, grid: { left: 50 } })).toEqual(
    expect.arrayContaining(['387,80', '1\u00a0200', '1\u00a0000']),
  );
  const series = [{ ...ring.series[0], data }];
  expect(readChart({ ...told, series }, [300, 200], [150, 20])).toBe('白色 37,5%');
  await updateLanguage('zh-Hans-CN');
});

test('a legend has the names as the shop writes them', () => {
  // These names hold characters with a meaning in markup. The apostrophe and the ampersand have to
  // read as written, while '<' is expected as '‹'.
  const data = ["Women's coats", 'Top & tails', '<100'].map((name) => ({ name, value: 1 }));
  const texts = textsOf({ legend: {}, series: [{ type: 'pie', data }] });
  expect(texts).toEqual(expect.arrayContaining(["Women's coats", 'Top & tails', '‹100']));
});
