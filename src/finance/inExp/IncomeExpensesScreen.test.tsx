// @vitest-environment jsdom
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { renderPages } from '../../navigation/renderPages';
import { IncomeExpensesScreen } from './IncomeExpensesScreen';

vi.hoisted(() => {
  window.matchMedia = () => ({ matches: false, addEventListener: () => undefined }) as never;
});

test('who enters the rent of last month finds it in the list', async () => {
  await openTestShop();
  const pages = await renderPages(
    { IncomeExpensesScreen, IncomeExpensesEditorScreen: null } as never,
    { keepsBeneath: true },
  );
  fireEvent.click(await screen.findByText('新增'));
  const { onSaved } = pages.getCurrentRouteParams() as { onSaved: (date: string) => void };
  act(() => onSaved('2020-01-31'));
  expect(await screen.findByText('2020-01')).toBeTruthy();
});
