// @vitest-environment jsdom
import { render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { setupLogger } from '../core/usage/AppLogger';
import { crashReport } from '../platform/crashReport';
import { ErrorBoundary } from './ErrorBoundary';
import { ErrorPage } from './ErrorPage';

function Broken(): never {
  throw new TypeError('x is not y');
}

test('a view that can’t be drawn leaves its message and a way on', () => {
  setupLogger();
  vi.spyOn(console, 'error').mockReturnValue(undefined);
  render(
    <ErrorBoundary renderError={(error) => <ErrorPage error={error} onReload={vi.fn()} />}>
      <Broken />
    </ErrorBoundary>,
  );
  expect(screen.getByText(/x is not y/)).toBeTruthy();
  expect(screen.getByRole('button').textContent).toBe('重新加载');
  expect(crashReport.reports.at(-1)?.message).toBe('TypeError: x is not y');
});
