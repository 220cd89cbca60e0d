import { expect, test, vi } from 'vitest';
import { listenToServer, readEvents, type ServerEvent } from './eventStream';
import { netStatus } from './netStatus';

const connect = vi.hoisted(() => vi.fn(() => Promise.reject(new Error('offline'))));
vi.mock('expo/fetch', () => ({ fetch: connect }));

const CONTENT =
  ': open\n\ndata: 你好\n\nevent: step\r\ndata: {"a":\r\ndata: 1}\r\n\r\nid: 7\n\ndata:x\n\ndata: half';

test.each([1, 2, 7, 1000])('events arrive whole in pieces of %i bytes', async (size) => {
  const bytes = new TextEncoder().encode(CONTENT);
  const stream = new ReadableStream<Uint8Array>({
    start(controller) {
      for (let at = 0; at < bytes.length; at += size) {
        controller.enqueue(bytes.slice(at, at + size));
      }
      controller.close();
    },
  });
  const events: ServerEvent[] = [];
  await readEvents(stream, (event) => events.push(event));
  expect(events).toEqual([
    { name: 'message', data: '你好' },
    { name: 'step', data: '{"a":\n1}' },
    { name: 'message', data: 'x' },
  ]);
});

test('a listener who waits longer and longer for his server goes on at once when the network returns', async () => {
  vi.useFakeTimers();
  const follow = vi.spyOn(netStatus, 'onReturn');
  const stop = listenToServer({ address: () => 'http://shop.test', onEvent: () => undefined });
  await vi.advanceTimersByTimeAsync(120_000);
  connect.mockClear();
  const [[returned]] = follow.mock.calls;
  returned();
  returned();
  expect(connect).toHaveBeenCalledOnce();
  stop();
  await vi.advanceTimersByTimeAsync(120_000);
  expect(connect).toHaveBeenCalledOnce();
  vi.useRealTimers();
});
