// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { CellType, RuleLimitType } from './ScoreRuleTypes';
import { UpperLimitRuleCell } from './UpperLimitRuleCell';

stores.commonStore = new CommonStore();
afterEach(cleanup);

test.each([
  [RuleLimitType.UNLIMITED, 0],
  [RuleLimitType.RATE, 1],
  [RuleLimitType.UpperLimit, 1],
])('the lowest sale shows wherever the till heeds it (%i)', (limit, chosen) => {
  const type = CellType.SalesMoneyLimit;
  const rule = { key: type, type, limit, lowerLimit: 100 };
  render(<UpperLimitRuleCell rule={rule} editable onChange={vi.fn()} />);
  const checked = screen.getAllByRole('radio').map((one) => one.getAttribute('aria-checked'));
  expect(checked.indexOf('true')).toBe(chosen);
  expect(Boolean(screen.queryByDisplayValue('100'))).toBe(chosen === 1);
});
