import { afterEach, beforeEach, expect, test } from 'vitest';
import { RoundMode } from '../../../src/bill/RoundMode';
import { saveParam } from '../../core/params';
import { dateText } from '../../core/record';
import { FIRST, OTHER_SHOP, SECOND, workIn } from '../../demo/busyDay/busyShop';
import { workThrough } from '../../demo/busyDay/workThrough';
import { closeTestShop, openTestShop } from '../../testShop';
import { pagesAgree } from './pagesAgree';

beforeEach(() => openTestShop());
afterEach(closeTestShop);

const STEPS = 200;

// Other days are tried with DAYS=7,8 npx vitest run server/statistics/recount
test.each((process.env.DAYS ?? '3,8').split(',').map(Number))(
  'in the evening of day %i the pages say what the bills say',
  (seed) => {
    const roundMode = [undefined, RoundMode.Round, RoundMode.Ceil, RoundMode.Floor][seed % 4];
    const boss = { id: '', unitId: 1, shopId: FIRST, userId: 101, isBoss: true, origin: '' };
    for (const shopId of [FIRST, SECOND]) {
      saveParam('shop', shopId, 'sales_roundoff_mode', String(roundMode ?? ''), boss);
    }
    workThrough(seed, STEPS, roundMode as RoundMode);
    const shops = [workIn(FIRST), workIn(SECOND), workIn(OTHER_SHOP, undefined, 2)];
    expect(pagesAgree(dateText(), shops)).toEqual([]);
  },
);
