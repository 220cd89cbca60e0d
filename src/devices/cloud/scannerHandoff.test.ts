import { expect, test, vi } from 'vitest';
import {
  beginCloudScannerMiniProgramHandoff,
  handleCloudScannerMiniProgramSuccess,
  handleCloudScannerNetConfigSuccess,
} from './scannerHandoff';

test.each([
  [{ source: 'scanner', deviceId: 'S1' }, 1],
  [{ source: 'scanner', deviceId: 'S1', skipAutoBind: true }, 0],
  [{ source: 'scanner', deviceId: '' }, 0],
  [{ source: 'printer', deviceId: 'S1' }, 0],
] as const)('%o is bound %s times', (success, times) => {
  const bind = vi.fn();
  handleCloudScannerNetConfigSuccess(success, bind);
  expect(bind).toHaveBeenCalledTimes(times);
});

test('whoever sees to the binding himself isn’t overruled by an answer that comes twice', () => {
  const bind = vi.fn();
  const answer = {};
  beginCloudScannerMiniProgramHandoff('S2', true);
  handleCloudScannerMiniProgramSuccess('S2', bind, answer);
  handleCloudScannerMiniProgramSuccess('S2', bind, answer);
  expect(bind).not.toHaveBeenCalled();
  handleCloudScannerMiniProgramSuccess('S2', bind, {});
  expect(bind).toHaveBeenCalledWith('S2');
});

test('a mini program that didn’t open takes back only its own beginning', () => {
  const bind = vi.fn();
  const finishFirst = beginCloudScannerMiniProgramHandoff('S3', false);
  const finishSecond = beginCloudScannerMiniProgramHandoff('S3', true);
  finishFirst(false);
  handleCloudScannerMiniProgramSuccess('S3', bind);
  expect(bind).not.toHaveBeenCalled();
  beginCloudScannerMiniProgramHandoff('S3', true)(false);
  finishSecond(true);
  handleCloudScannerMiniProgramSuccess('S3', bind);
  expect(bind).toHaveBeenCalledTimes(1);
});
