/*
 * Checks which failures get reported and how an outcome is worded. Chance is pinned to a value
 * just below the share of 0.05 and to the share itself, which shows whether a case depends on it.
 */
import { expect, test, vi } from 'vitest';
import { crashUploadInterceptor, getStatusTextByInfo } from './crashUploadInterceptor';
import { NetErrorType } from './NetErrorType';

const mall = { apiKey: 'vx-ss-mall-trustLoginMall' };

// The pair at the end holds the results for 0.049 and 0.05: [true, false] marks a sampled failure,
// equal values one that chance does not touch.
test.each([
  [
    'a shop without a mall',
    { requestData: mall, responseData: { code: -2001 } },
    '',
    [false, false],
  ],
  [
    'another mall refusal',
    { requestData: mall, responseData: { code: -5 } },
    'timeout',
    [true, true],
  ],
  ['a time-out', {}, 'timeout of 5000ms exceeded', [true, false]],
  ['a dead session', {}, '会话已失效，请重新登录', [true, false]],
  [
    'a dead session in words of another language',
    { responseData: { data: { isLoggedOut: true } } },
    'Сеанс завершён',
    [true, false],
  ],
  ['anything else', {}, 'no such table', [true, true]],
])('%s', (_reason, info, message, reported) => {
  const random = vi.spyOn(Math, 'random');
  const results = [0.049, 0.05].map((number) => {
    random.mockReturnValue(number);
    return crashUploadInterceptor(info, new Error(message));
  });
  // Restored before the expectation, so that a failing case leaves no mock behind.
  random.mockRestore();
  expect(results).toEqual(reported);
});

// The first rows show that a business code outranks HTTP status 200; 418 and 502 are not in the
// table and fall back on their range.
test.each([
  [{ status: 200 }, -1, 'unavailable'],
  [{ status: 200 }, -15, 'already_exists'],
  [{ status: 200 }, 0, 'ok'],
  [{ status: 503 }, undefined, 'unavailable'],
  [{ status: 418 }, undefined, 'invalid_argument'],
  [{ status: 502 }, undefined, 'internal_error'],
  [{ error: new Error('timeout of 5000ms') }, undefined, 'resource_exhausted'],
  [{ error: { type: NetErrorType.cancelRequest } }, undefined, 'cancelled'],
  [{}, undefined, 'invalid_argument'],
])('%j with code %s is %s', (info, code, text) => {
  expect(getStatusTextByInfo(info, code)).toBe(text);
});
