import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { DictType } from '../../src/db/DictType';
import { callAs } from '../call';
import type { Form, Session } from '../core/people/session';
import { records, update } from '../core/records/record';
import { openFullShop } from '../everyForm';
import { closeTestShop } from '../testShop';

let boss: Session;
let formsOfBoss: Map<string, Form | undefined>;

beforeAll(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  ({ boss, formsOfBoss } = openFullShop());
});
afterAll(closeTestShop);

test.each(['vx-rofa-chain-pur-distBill-detail', 'vx-rofa-loadScanPreData'])(
  'colours that the shop has stopped stay so when somebody looks at a delivery in them: %s',
  (look) => {
    const inUse = () => records('sc_dict', { typeId: DictType.color, flag: 1 }, boss);
    callAs(boss, look, formsOfBoss.get(look) ?? {});
    for (const { id } of inUse()) update('sc_dict', id, { flag: 0 }, boss);
    expect(callAs(boss, look, formsOfBoss.get(look) ?? {}).msg).toBe('');
    expect(inUse()).toEqual([]);
  },
);
