/*
 * Draws the category ring and compares the percentages written on it with the ratios that were put
 * in.
 */
import { expect, test } from 'vitest';
import { drawChart } from '../../components/picture/drawChart';
import { lightTheme } from '../../components/theme/themes';
import { categoriesChart } from './categoriesChart';

test('the ring says the shares that the list below it says', () => {
  // These add up to 99.99, so labels bent to make 100 would differ somewhere.
  const shares: [string, number, number][] = [
    ['工资', 259200, 57.66],
    ['房租', 180000, 40.04],
    ['水电费', 7640.81, 1.7],
    ['其他支出', 1447.2, 0.32],
    ['广告费', 920, 0.2],
    ['包装物料', 323, 0.07],
  ];
  const sums = shares.map(([catName, money, ratio]) => ({
    catId: catName,
    catName,
    money,
    ratio,
    color: '#FDA30F',
  }));
  const picture = drawChart(categoriesChart(sums, lightTheme.colors), 390, 200);
  // Takes the figures that stand right before "%<", where a label's text ends in the markup.
  expect(picture.match(/[\d.]+(?=%<)/g)?.map(Number)).toEqual(shares.map(([, , ratio]) => ratio));
});
