// @vitest-environment jsdom
import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { StaffAttendanceCell } from './StaffAttendanceListScreen';

test('who has no picture is shown by the first letter of his name', () => {
  render(<StaffAttendanceCell item={{ id: 1, nickName: '王小燕', createdDate: '2026-12-24' }} />);
  expect(screen.getByText('王')).toBeTruthy();
});
