import { afterAll, beforeAll, expect, test } from 'vitest';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { changeDevice, joinNetwork } from '../madeDevices';

beforeAll(() => openTestShop());
afterAll(closeTestShop);

test('a cloud printer that waits in the shop is offered for what it can print', () => {
  joinNetwork('QP20001', 'Shop', '12345678');
  joinNetwork('QL30001', 'Shop', '12345678');
  const { rows } = logIn('13800000003').ask('vx-printV2-printers');
  const scenes = rows.map(({ code, configScenes }: Record<string, string>) => [code, configScenes]);
  expect(scenes).toEqual([
    ['YH20260001', '1'],
    ['YL20260001', '2'],
    ['QP20001', '1'],
    ['QL30001', '2'],
  ]);
});

test('a printer prints only for the business that has it, whoever types its code first', () => {
  const [own, stranger] = [logIn(), logIn('13800000031')];
  const code = 'QP20001';
  changeDevice(code, { ssid: '' });
  const printer = { connectTypeId: 3, printerTypeId: 410, scene: 1, params: '{}', code };
  const save = (who: typeof own, fields: object = {}) =>
    who.post('vx-printer-savePrintPrinter', { ...printer, ...fields });
  const squatters = save(stranger).data.id;
  expect(save(own).code).toBe(0);
  own.ask('vx-printer-registerDevice', { deviceId: code });
  joinNetwork(code, 'Shop', '12345678');

  const test = (who: typeof own, printerConfigIds: number) =>
    who.post('vx-printer-printTest', { printerConfigIds }).msg;
  expect(test(own, save(own).data.id)).toBe('');
  expect(test(stranger, squatters)).toContain('其他商户');
  expect(save(stranger).msg).toContain('其他商户');
  expect(save(stranger, { code: 'YH20260001' }).msg).toContain('其他商户');
  const older = { printChannelId: 1, connectTypeId: 3, printerTypeId: 410, code };
  expect(stranger.post('vx-printer-saveCloudPrinterNo', older).msg).toContain('其他商户');
});
