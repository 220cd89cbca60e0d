// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { t } from '../../core/texts/i18n';
import { AppAlert } from '../popup/AppAlert';
import { useReading } from './useReading';

const load = vi.fn().mockRejectedValueOnce(new Error('没有网络')).mockResolvedValue([]);
const Page = () => useReading(load).emptiness;

afterEach(cleanup);

test('only what was read can be nothing', async () => {
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  render(<Page />);
  const again = await screen.findByText(t('reload'));
  expect(screen.queryByText(t('noData'))).toBeNull();
  expect(alert).toHaveBeenCalledOnce();
  fireEvent.click(again);
  await screen.findByText(t('noData'));
  expect(screen.queryByText(t('reload'))).toBeNull();
});
