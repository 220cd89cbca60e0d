// @vitest-environment jsdom
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { t } from '../../core/texts/i18n';
import { measurePages } from '../../navigation/measurePages';
import { renderPages } from '../../navigation/renderPages';
import { OverlayHost } from '../../platform/overlay';
import { AttendanceMainScreen } from './AttendanceMainScreen';
import { StaffAttendanceListScreen } from './StaffAttendanceListScreen';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

test('who is taken off the list doesn’t stand among those of the day', async () => {
  measurePages();
  await openTestShop();
  const pages = await renderPages(
    { Questions: OverlayHost, AttendanceMainScreen, StaffAttendanceListScreen },
    { keepsBeneath: true },
  );
  act(() => pages.navigate('AttendanceMainScreen'));
  await screen.findByText('王小燕');
  fireEvent.click(screen.getByText(t('attendancePeople')));
  await waitFor(() => expect(screen.getAllByText('王小燕')).toHaveLength(2));
  fireEvent.click(screen.getAllByText('王小燕')[1]);
  fireEvent.click(await screen.findByText(t('takeOffList')));
  await waitFor(() => expect(screen.queryByText('王小燕')).toBeNull());
});
