// @vitest-environment jsdom
import { render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { PaperPicture } from './PaperPicture';
import { paperPictures } from './paper/drawing';

test('a shop’s name is drawn as it is typed', () => {
  const [svg] = paperPictures('Rose&Thorn<2>');
  const { container } = render(<PaperPicture svg={svg} width={390} />);
  expect(container.textContent).toContain('Rose&Thorn<2>');
});

test('a shop’s name in large letters lies on the paper, from its top to what hangs below the line', () => {
  const [svg] = paperPictures('^^^店名Gg');
  const read = (expression: RegExp) => Number(expression.exec(svg)?.[1]);
  const size = read(/font-size="([\d.]+)"/);
  const [bottom, scale] = [read(/translate\(0,([\d.]+)\)/), read(/scale\([\d.]+,([\d.]+)\)/)];
  const line = bottom + read(/dy="([-\d.]+)em"/) * size * scale;
  // Chinese letters rise by 0.88 of their size, and Latin ones hang down by a fifth.
  expect(line - 0.88 * size * scale).toBeGreaterThan(-1);
  expect(line + 0.2 * size * scale).toBeLessThan(bottom + 1);
});
