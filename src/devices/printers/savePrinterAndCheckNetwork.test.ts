/*
 * Checks what follows the saving of a printer, with stubs for the save and the lookup so that
 * results, questions and events can be counted. The table goes through the printers that do or
 * don't lead to network set-up. The two tests after it cover when the event is sent and what a
 * failure of either stub does.
 */
import { expect, test, vi } from 'vitest';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { PrintLog } from '../../print/PrintLog';
import { savePrinterAndCheckNetwork } from './savePrinterAndCheckNetwork';

/**
 * Passes every condition for set-up; each row of the table spreads its own change over it, so one
 * condition is tried at a time.
 */
const printer = { isNew: true, connectTypeId: 3 as const, printerTypeId: 410, code: 'QP1' };
/**
 * The type is text here and a number in the scanner's row, as the code under test converts both.
 * Without a `deviceId` it counts as never connected.
 */
const device = { deviceType: '1', deviceModel: 'QP-80', code: 'QP1' };
const input = { source: 'printer', serialNo: 'QP1', deviceId: 'QP1', model: 'QP-80' };
const save = async () => undefined;

// The last column is the number of lookups: 0 shows that the printer itself ruled set-up out, 1
// with no result shows that the answer did.
test.each([
  ['a new printer without a network', {}, device, input, 1],
  ['one that is known already', { isNew: false }, device, undefined, 0],
  ['a Bluetooth printer', { connectTypeId: 1 as const }, device, undefined, 0],
  ['a box with a network of its own', { printerTypeId: '400' }, device, undefined, 0],
  ['one without a code', { code: '' }, device, undefined, 0],
  ['one that has been on a network', {}, { ...device, deviceId: 'QP1' }, undefined, 1],
  ['a scanner', {}, { ...device, deviceType: 2 }, undefined, 1],
  ['an unknown model', {}, { ...device, deviceModel: '' }, undefined, 1],
  ['a code that nobody knows', {}, undefined, undefined, 1],
])('%s', async (_case, fields, known, expected, questions) => {
  const lookup = vi.fn(async () => known);
  expect(await savePrinterAndCheckNetwork({ ...printer, ...fields }, save, lookup)).toEqual(
    expected,
  );
  expect(lookup).toHaveBeenCalledTimes(questions);
});

test('a new printer is told of once it is saved, for whoever learns to use one', async () => {
  const renew = vi.fn();
  EventBus.on(EventTypes.PRINTER_SIGN_SUCCESS, renew);
  const refused = () => Promise.reject(new Error('重复'));
  // A refused save ends before the event, and the known printer after it is saved without one.
  await savePrinterAndCheckNetwork(printer, refused).catch(() => undefined);
  await savePrinterAndCheckNetwork({ ...printer, isNew: false }, save);
  expect(renew).not.toHaveBeenCalled();
  // Bluetooth needs no network, yet the event is sent. None of the three calls in this test gets
  // as far as the default lookup.
  await savePrinterAndCheckNetwork({ ...printer, connectTypeId: 1 }, save);
  expect(renew).toHaveBeenCalledOnce();
});

test('a printer stays saved when nobody answers about its network; a save that fails says so', async () => {
  const log = vi.spyOn(PrintLog, 'log').mockReturnValue();
  const lookup = vi.fn().mockRejectedValue(new Error('offline'));
  expect(await savePrinterAndCheckNetwork(printer, save, lookup)).toBeUndefined();
  // The message must end with the error's own text, so that the log tells the cause.
  expect(log).toHaveBeenCalledWith('CloudDeviceNetConfig', expect.stringMatching(/失败: offline$/));
  const failing = () => Promise.reject(new Error('重复'));
  await expect(savePrinterAndCheckNetwork(printer, failing, lookup)).rejects.toThrow('重复');
  // Still one call, from the first save: the failing one never got to the lookup.
  expect(lookup).toHaveBeenCalledTimes(1);
});
