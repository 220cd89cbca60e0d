/*
 * Checks that crash reports go out after delayInit and not before; fetch is mocked, so nothing
 * reaches the network.
 */
import { expect, test, vi } from 'vitest';
import { AppConfig } from '../../core/AppConfig';
import { crashReport } from '../../platform/crashReport';
import { device } from '../../platform/device';
import { delayInit } from './delayInit';

test('an iPhone tells its maker of crashes, once its user has accepted the policy', () => {
  device.os = 'ios';
  AppConfig.crashReportDsn = 'https://reports.example';
  const send = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response());
  // This early message must neither go out now nor turn up later: the list at the end holds a
  // single call.
  crashReport.captureMessage('too early');
  expect(send).not.toHaveBeenCalled();
  delayInit();
  crashReport.captureException(new Error('no such table'));
  expect(send.mock.calls.map(([url, options]) => [url, options?.body])).toEqual([
    ['https://reports.example', expect.stringContaining('no such table')],
  ]);
});
