import { expect, test } from 'vitest';
import { wrapped } from './wrapped';

test.each([
  ['an amount', 'Precio de venta: 1 250,00 €', 'Precio de venta:|1 250,00 €'],
  ['an amount in millions', 'Цена: 12 500 000 RUB', 'Цена: 12 500 000|RUB'],
  ['pieces of a size', '· 焦糖 S×5 M×7 L×5 XXL×8', '· 焦糖 S×5 M×7 L×5|XXL×8'],
  ['words', 'Washed cotton camisole', 'Washed cotton|camisole'],
])('no line ends within %s', (_what, text, lines) => {
  expect(wrapped(text, (piece) => piece.length <= 19)).toEqual(lines.split('|'));
});
