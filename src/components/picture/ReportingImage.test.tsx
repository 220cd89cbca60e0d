// @vitest-environment jsdom
import { fireEvent, render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { AppLogger } from '../../core/usage/AppLogger';
import { ReportingImage } from './ReportingImage';

test('a picture that didn’t come is asked for again when the line is back', async () => {
  // A failed picture is logged, which this test has no use for.
  vi.spyOn(AppLogger, 'log').mockReturnValue(undefined as never);
  const { container } = render(<ReportingImage source="http://shop.test/shirt.png" />);
  const picture = () => container.querySelector('img') as HTMLImageElement;
  fireEvent.error(picture());
  // The one address has failed and there is no default picture, so no source is left.
  expect(picture().src).toBe('');
  // Stands for the connection coming back, which starts the addresses over.
  fireEvent(window, new Event('online'));
  expect(picture().src).toBe('http://shop.test/shirt.png');
});
