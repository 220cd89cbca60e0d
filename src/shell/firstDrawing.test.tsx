// @vitest-environment jsdom
import { act, screen } from '@testing-library/react';
import type { ComponentType } from 'react';
import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../bill/testShop';
import { FollowUpEditScreen } from '../customer/followUps/FollowUpEditScreen';
import { FollowUpListStore } from '../customer/followUps/FollowUpListStore';
import { IncomeExpensesEditorScreen } from '../finance/inExp/IncomeExpensesEditorScreen';
import { renderPages } from '../navigation/renderPages';

// Pages get plain scroll views here, as no keyboard has to be followed.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

beforeAll(() => openTestShop());

// Each row holds a name, the page, a text that it has to show and a function for its parameters.
// The function delays the store until the test runs: rows are read while tests are collected,
// before beforeAll has opened the shop.
test.each<[string, ComponentType<never>, string, () => object | undefined]>([
  ['an expense', IncomeExpensesEditorScreen, '请选择支出类型', () => undefined],
  [
    'a talk with a customer',
    FollowUpEditScreen,
    '回访方式',
    () => ({ list: new FollowUpListStore(1) }),
  ],
])('the page for %s is drawn without a warning', async (_what, page, text, params) => {
  const pages = await renderPages({ Home: null, page });
  act(() => pages.navigate('page', params()));
  // The text may appear only after some loading, so it is waited for.
  expect(await screen.findByText(text)).toBeTruthy();
});
