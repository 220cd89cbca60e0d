// @vitest-environment jsdom
import {
  act,
  cleanup,
  fireEvent,
  render,
  renderHook,
  screen,
  waitFor,
} from '@testing-library/react';
import { Text } from 'react-native';
import { afterEach, expect, test, vi } from 'vitest';
import { loadAgain } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { OverlayHost } from '../../platform/overlay';
import { AppAlert } from '../popup/AppAlert';
import { withLoading } from '../popup/withLoading';
import { List } from './List';
import { useReading } from './useReading';

const load = vi.fn().mockRejectedValueOnce(new Error('没有网络')).mockResolvedValue([]);
const Page = () => {
  const { list } = useReading(load, { nothing: '没有待发货品' });
  return <List {...list} />;
};

afterEach(cleanup);

test('only what was read can be nothing', async () => {
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  render(<Page />);
  const again = await screen.findByText(t('reload'));
  expect(screen.queryByText('没有待发货品')).toBeNull();
  expect(alert).toHaveBeenCalledOnce();
  fireEvent.click(again);
  await screen.findByText('没有待发货品');
  expect(screen.queryByText(t('reload'))).toBeNull();
});

const count = vi.fn().mockRejectedValueOnce(new Error('没有网络')).mockResolvedValue(8);
function Crowds() {
  const { answer = '--', list } = useReading(count);
  const renderItem = () => <Text>{`生日客户 ${answer}`}</Text>;
  return <List {...list} data={[{ id: 1 }]} extraData={answer} renderItem={renderItem} />;
}

test('rows that are known anyway have at their end what failed, to be read again', async () => {
  vi.spyOn(AppAlert, 'alert').mockReturnValue();
  render(<Crowds />);
  fireEvent.click(await screen.findByText(t('listRetry')));
  await screen.findByText('生日客户 8');
  expect(screen.queryByText(t('listRetry'))).toBeNull();
});

test('a page that shows another one by now drops the answer for the former', async () => {
  const answers = new Map<string, (text: string) => void>();
  const ask = (id: string) => new Promise<string>((resolve) => answers.set(id, resolve));
  const { result, rerender } = renderHook(({ id }) => useReading(() => ask(id), { subject: id }), {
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

test('after a refund, a page that can’t be read anew doesn’t say that something failed', async () => {
  globalThis.kzlog = () => undefined;
  Object.assign(stores, { commonStore: {}, userStore: {} });
  const alert = vi.spyOn(AppAlert, 'alert').mockClear();
  const returned = vi.fn().mockResolvedValueOnce('退 0 件').mockResolvedValue('退 1 件');
  const { result, unmount } = renderHook(() => useReading(returned));
  await waitFor(() => expect(result.current.answer).toBe('退 0 件'));
  returned.mockRejectedValueOnce(new Error('没有网络'));
  await act(() => result.current.renew());
  expect([result.current.answer, result.current.unread]).toEqual(['退 0 件', null]);
  expect(alert).not.toHaveBeenCalled();
  await act(() => loadAgain());
  expect(result.current.answer).toBe('退 1 件');
  // Nobody reads for a page that was left, for example that of a bill that is no more.
  returned.mockRejectedValueOnce(new Error('单据不存在'));
  await act(() => result.current.renew());
  unmount();
  returned.mockClear();
  await loadAgain();
  expect(returned).not.toHaveBeenCalled();
});

const never = new Promise<void>(() => {});
const Record = () => useReading(() => withLoading(() => never)).emptiness;

test('whoever leaves what is being read takes its sign along, but not that of a save', async () => {
  render(<OverlayHost />);
  const isShown = () => screen.queryByRole('status') !== null;
  const first = render(<Record />);
  await waitFor(() => expect(isShown()).toBe(true));
  first.unmount();
  await waitFor(() => expect(isShown()).toBe(false));

  let save = () => {};
  const second = render(<Record />);
  act(() => {
    withLoading(
      () =>
        new Promise<void>((resolve) => {
          save = resolve;
        }),
    );
  });
  await act(async () => second.unmount());
  expect(isShown()).toBe(true);
  await act(async () => save());
  await waitFor(() => expect(isShown()).toBe(false));
});
