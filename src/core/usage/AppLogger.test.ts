import { afterEach, expect, test, vi } from 'vitest';
import { crashReport } from '../../platform/crashReport';
import { nativeLog } from '../../platform/nativeLog';
import { onUncaughtError } from '../../platform/uncaughtErrors';
import { AppLogger, setupLogger } from './AppLogger';
import { installErrorHandler } from './installErrorHandler';
import { LogTypeEnum } from './LogTypeEnum';

vi.mock('../../platform/uncaughtErrors', () => ({ onUncaughtError: vi.fn() }));

afterEach(() => vi.restoreAllMocks());

test('lines lie on the device by day, the newest first, and can be uploaded without secrets', async () => {
  setupLogger();
  vi.useFakeTimers({ now: new Date(2026, 5, 1, 9), toFake: ['Date'] });
  AppLogger.log(LogTypeEnum.MessagePushLog, 'first day', false);
  await nativeLog.flush();
  vi.setSystemTime(new Date(2026, 5, 2, 9));
  kzlog('{"sessionId":"s3cret"}');
  expect(await AppLogger.allFilesInfo()).toEqual(['2026-06-02', '2026-06-01']);

  AppLogger.setExtraInfo({ a: 1 });
  AppLogger.setExtraInfo({ b: 2 });
  const post = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response());
  await AppLogger.uploadLogFile('2026-06-02');
  const sent = JSON.parse(String(post.mock.calls[0][1]?.body));
  expect(sent).toMatchObject({ product: 'Quillo', b: 2, key: '2026-06-02' });
  expect(sent).not.toHaveProperty('a');
  expect(sent.log).toMatch(/^09:00:00.000 1 \{"sessionId":\*\*\*\}\n$/);

  vi.setSystemTime(new Date(2026, 5, 9, 9));
  kzlog('a week later');
  await nativeLog.flush();
  expect(await AppLogger.allFilesInfo()).toEqual(['2026-06-09', '2026-06-02']);
  vi.useRealTimers();
});

test('an uncaught error is reported and logged, and nothing happens without one', () => {
  installErrorHandler();
  const [handle] = vi.mocked(onUncaughtError).mock.calls[0];
  const lines: string[] = [];
  AppLogger.setLogInterceptor((line) => lines.push(line));
  handle(undefined as unknown as Error, true);
  expect(lines).toEqual([]);
  handle(new TypeError('x is not y'), true);
  handle(new TypeError('x is not y'), false);
  expect(lines).toEqual([
    'js error: Fatal: TypeError x is not y',
    'js error:  TypeError x is not y',
  ]);
  expect(crashReport.reports.at(-1)?.message).toBe('TypeError: x is not y');
});
