// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, renderHook, screen } from '@testing-library/react';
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

test('a page that shows another one by now drops the answer for the former', async () => {
  const answers = new Map<string, (text: string) => void>();
  const ask = (id: string) => new Promise<string>((resolve) => answers.set(id, resolve));
  const { result, rerender } = renderHook(({ id }) => useReading(() => ask(id), id), {
    initialProps: { id: 'a' },
  });
  await act(async () => answers.get('a')?.('Ann'));
  expect(result.current.answer).toBe('Ann');
  rerender({ id: 'b' });
  expect(result.current.answer).toBeUndefined();
  rerender({ id: 'c' });
  await act(async () => answers.get('c')?.('Cai'));
  await act(async () => answers.get('b')?.('Bo'));
  expect(result.current.answer).toBe('Cai');
});
