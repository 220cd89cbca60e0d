// @vitest-environment jsdom
import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { updateLanguage } from '../../core/texts/i18n';
import { ActivityDayRow } from './ActivityDayRow';
import type { ActivityEditStore } from './ActivityEditStore';

test('a day that stays is written as its readers do, like one that can be changed', async () => {
  await updateLanguage('en');
  const store = { startDate: '2027-01-05 00:00:00', endDate: '' } as ActivityEditStore;
  render(<ActivityDayRow store={store} field="startDate" canChange={false} />);
  expect(screen.getByText('5 Jan 2027')).toBeTruthy();
});
