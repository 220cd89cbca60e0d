/*
 * Checks that two ways of looking at a delivery neither switch stopped colours on again nor alter
 * renamed ones, by comparing the entries around repeated calls.
 */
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

const colors = () => records('sc_dict', { typeId: DictType.color }, boss);
const inUse = () => colors().filter(({ flag }) => flag === 1);

test.each(['vx-rofa-chain-pur-distBill-detail', 'vx-rofa-loadScanPreData'])(
  'who looks at a delivery leaves the colours of the shop as they are: %s',
  (look) => {
    const lookAtIt = () => callAs(boss, look, formsOfBoss.get(look) ?? {});
    // Colours that the shop lacks may be made by this first look, before the comparisons start.
    lookAtIt();
    for (const { id } of inUse()) update('sc_dict', id, { flag: 0 }, boss);
    expect(lookAtIt().msg).toBe('');
    expect(inUse()).toEqual([]);
    // Entry 7 becomes "Own 7", so a later look that rewrote its name would break the equality
    // below.
    for (const { id } of colors()) update('sc_dict', id, { flag: 1, codeName: `Own ${id}` }, boss);
    const own = colors();
    expect(lookAtIt().msg).toBe('');
    expect(colors()).toEqual(own);
  },
);
