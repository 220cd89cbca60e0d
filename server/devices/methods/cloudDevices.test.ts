import { afterAll, beforeAll, expect, test } from 'vitest';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { joinNetwork } from '../madeDevices';

beforeAll(() => openTestShop());
afterAll(closeTestShop);

test('a cloud printer that waits in the shop is offered for what it can print', () => {
  joinNetwork('QP20001', 'Shop', '12345678');
  joinNetwork('QL30001', 'Shop', '12345678');
  const { rows } = logIn('13800000003').ask('vx-printV2-printers');
  const scenes = rows.map(({ code, configScenes }: Record<string, string>) => [code, configScenes]);
  expect(scenes).toEqual([
    ['YH20260001', '1'],
    ['QP20001', '1'],
    ['QL30001', '2'],
  ]);
});
