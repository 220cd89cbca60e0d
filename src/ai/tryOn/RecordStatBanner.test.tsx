// @vitest-environment jsdom
import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import type { RecordStat } from './AiTryOnApi';
import { RecordStatBanner } from './RecordStatBanner';

test('figures that the server leaves empty are told from those that are 0', () => {
  const nothing = { shareCount: null, purchasedCount: null, conversionRate: null };
  render(<RecordStatBanner stat={nothing as unknown as RecordStat} />);
  expect(screen.getAllByText(/^(0|—|.*%)$/).map(({ textContent }) => textContent)).toEqual([
    '0',
    '0',
    '—',
    '—',
  ]);
});
