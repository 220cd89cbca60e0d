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
import { List } from './List';
import { useReading } from './useReading';

const load = vi.fn().mockRejectedValueOnce(new Error('没有网络')).mockResolvedValue([]);
const Page = () => {
  const { list } = useReading(load, { nothing: '没有待发货品' });
  return <List {...list} />;
};

afterEach(cleanup);

test('only what was read can be nothing', async () => {
  render(<Page />);
  const again = await screen.findByText(t('reload'));
  expect(screen.queryByText('没有待发货品')).toBeNull();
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

function Customer({ load }: { load: () => Promise<string> }) {
  const { answer, read, unread } = useReading(load);
  return answer ? <Text onPress={read}>{answer}</Text> : unread;
}

test('why nothing came is told once: by the page that lacks it, by a dialogue where it has its data', async () => {
  vi.restoreAllMocks();
  const read = vi.fn().mockRejectedValueOnce(new Error('连接超时')).mockResolvedValueOnce('小王');
  render(
    <>
      <OverlayHost />
      <Customer load={read} />
    </>,
  );
  const dialogue = () => screen.queryByTestId('alert__button_0');
  await screen.findByText('连接超时');
  await act(async () => {});
  expect(dialogue()).toBeNull();
  fireEvent.click(screen.getByText(t('reload')));
  const name = await screen.findByText('小王');
  read.mockRejectedValueOnce(new Error('服务器忙'));
  fireEvent.click(name);
  await waitFor(() => expect(dialogue()).not.toBeNull());
  expect(screen.getAllByText(/服务器忙|小王/)).toHaveLength(2);
});

test('a page that waits says so in its own place, unless the answer is quick', async () => {
  let come = (_name: string) => {};
  const load = () =>
    new Promise<string>((resolve) => {
      come = resolve;
    });
  render(<Customer load={load} />);
  expect(screen.queryByRole('progressbar')).toBeNull();
  await screen.findByRole('progressbar');
  await act(async () => come('小王'));
  expect(screen.queryByRole('progressbar')).toBeNull();
});
