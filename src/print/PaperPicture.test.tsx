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
