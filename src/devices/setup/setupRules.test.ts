/*
 * Checks three rules of the set-up pages as tables of cases: a printer's step, a device's status
 * and the title of a failure. Nothing is rendered, and the wording is compared in Chinese, so
 * changing those texts breaks the tests too.
 */
import { expect, test } from 'vitest';
import { t } from '../../core/texts/i18n';
import type { NetConfigFailure } from '../netConfig/netConfigTypes';
import { deviceStatus } from './deviceStatus';
import { failureTitle } from './failureTitle';
import { printerStepIndex } from './printerSteps';

const at = (stage: NetConfigFailure['stage']): NetConfigFailure => ({
  stage,
  reason: 'hotspot-connect-failed',
});

test.each([
  ['auto', 'inputWifi', undefined, 0],
  ['auto', 'releasingHotspot', undefined, 1],
  ['auto', 'failed', at('hotspot'), 1],
  ['auto', 'failed', at('send'), 2],
  ['manual', 'probeFailed', at('probe'), 0],
  ['manual', 'sending', undefined, 1],
  ['manual', 'failed', at('hotspot'), 2],
  ['again', 'initializingHotspot', undefined, 0],
  ['again', 'inputWifi', undefined, 1],
  ['again', 'connectingHotspot', undefined, 2],
] as const)('%s: %s after %o is step %s', (way, phase, failure, expected) => {
  const isReconfiguring = way === 'again';
  // `again` is no mode of a session. It gets `auto` here, which shows that reconfiguring wins:
  // `connectingHotspot` would be step 1 in the automatic flow, but is 2.
  const mode = way === 'again' ? 'auto' : way;
  expect(printerStepIndex({ phase, failure, mode, isReconfiguring })).toBe(expected);
});

/**
 * Each case lays its own fields over these. An empty `refreshedOnlineStatus` differs from an
 * undefined one: it hides the entry's `OFFLINE` and makes the status unknown.
 */
const before = {
  phase: 'inputWifi',
  onlineStatusChecking: false,
  refreshedOnlineStatus: undefined,
  entryOnlineStatus: 'OFFLINE',
} as const;

test.each([
  ['was offline when the page opened', {}, '未联网'],
  ['is asked again', { onlineStatusChecking: true }, '检测中'],
  ['answered since', { refreshedOnlineStatus: { status: 'ONLINE' } }, '在线'],
  ['didn’t answer since', { refreshedOnlineStatus: {} }, '状态未知'],
  ['has come online', { phase: 'online' }, '在线'],
  ['never answered', { entryOnlineStatus: undefined }, '状态未知'],
] as const)('a device that %s', (_case, state, expected) => {
  expect(t(deviceStatus({ ...before, ...state }, false).text)).toBe(expected);
  // With `true` as second argument even a device that is online counts as unknown.
  expect(t(deviceStatus({ ...before, ...state }, true).text)).toBe('状态未知');
});

test.each([
  [undefined, '配网没有成功'],
  [{ ...at('hotspot') }, '没有加入打印机热点'],
  [
    { ...at('hotspot'), wifiError: { reason: 'hotspot-not-found', recommendManual: false } },
    '没有找到打印机热点',
  ],
  [{ stage: 'qr', reason: 'qr-error' }, '配网二维码没有生成'],
  [{ stage: 'register', reason: 'register-error' }, '配网没有成功'],
] as const)('%o is called %s', (failure, expected) => expect(failureTitle(failure)).toBe(expected));
