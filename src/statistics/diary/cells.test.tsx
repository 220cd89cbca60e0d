// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { ItemCell } from './ItemCell';
import { WrapItemCell } from './WrapItemCell';

afterEach(cleanup);

test.each([
  ['12.50%', true, '+12.50%'],
  ['+12.50%', true, '+12.50%'],
  ['--', true, '--'],
  ['-3.00%', false, '-3.00%'],
])('the change %s (risen: %s) reads %s', (text3, improve, shown) => {
  render(<ItemCell text0="利润" text1="1" text2="2" text3={text3} improve={improve} />);
  expect(screen.queryByText(shown)).not.toBeNull();
});

const row = (shopName: string, last: string, current: string) => ({
  shopName,
  last,
  current,
  linkRatio: '5.00%',
  improve: true,
});

test('a figure folds out into those of the shops, whose shares are compared as numbers', () => {
  const data = [
    row('毛利率', '9%', '12.5%'),
    row('一店', '9%', '12.5%'),
    row('二店', '12.5%', '9%'),
  ];
  render(<WrapItemCell item={{ colTitle: '', data }} />);
  expect(screen.queryByText('一店')).toBeNull();
  fireEvent.click(screen.getByText('毛利率'));
  expect(screen.getAllByText('+5.00%')).toHaveLength(2);
  expect(screen.getAllByText('5.00%')).toHaveLength(1);
  fireEvent.click(screen.getByText('毛利率'));
  expect(screen.queryByText('一店')).toBeNull();
});

test('one shop has nothing to fold, and any days nothing to compare with', () => {
  render(<WrapItemCell custom item={{ colTitle: '', data: [{ shopName: '利润', value: '8' }] }} />);
  expect(screen.queryByRole('button')).toBeNull();
  expect(screen.queryByText('8')).not.toBeNull();
});

test.each([
  ['29423.28', '29,423.28'],
  ['-1500', '-1,500'],
  ['12.50%', '12.50%'],
])('the figure %s reads %s', (value, shown) => {
  render(<WrapItemCell custom item={{ colTitle: '', data: [{ shopName: '销售额', value }] }} />);
  expect(screen.queryByText(shown)).not.toBeNull();
});
