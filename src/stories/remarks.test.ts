// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { seededRandom } from '../../server/core/random';
import { ParameterOwner } from '../core/parameters/parameters';
import { recharge } from './membership';
import { openTill, type Till } from './openTill';

/** Others are tried with `FROM=1000 LIVES=70`. */
const FROM = Number(process.env.FROM ?? 1);
const LIVES = Number(process.env.LIVES ?? 5);

const visit = openTill();

function turnOn(till: Till, code: string) {
  const data = [{ code, val: '1', domainKind: 'business', ownerId: 11 }];
  till.ask('vx-config-saveSystemParam', { ownerKind: ParameterOwner.shop, data });
}

async function buy(till: Till, goods: string, payment: Parameters<Till['pay']>[0]) {
  await till.name('Ben');
  await till.scan(goods);
  return Number(await till.pay(payment));
}

/** Ben buys a shirt, pays in some way, and does this and that; the next day somebody adds a remark to its sale. */
async function remark(till: Till, seed: number) {
  const { chance, int, pick } = seededRandom(seed);
  const told: string[] = [];
  for (const code of ['rofa_enable_verification', 'stored_pay_first']) {
    if (!chance(0.3)) continue;
    turnOn(till, code);
    told.push(code);
  }
  await till.logIn('manager');
  const deeds: Record<string, () => Promise<unknown>> = {
    'pays in': () => till.collect('Ben', pick([20, 60, 100])),
    recharges: () => recharge(till, pick([30, 500]), { name: 'Ben', gift: pick([0, 30]) }),
    'buys on credit': () => buy(till, 'belt', { money: 0 }),
    'buys with his own money': () => buy(till, 'trousers', { isOwn: true }),
  };
  const live = async (most: number) => {
    for (let left = int(0, most); left > 0; left -= 1) {
      const name = pick(Object.keys(deeds));
      told.push(name);
      await deeds[name]();
    }
  };
  await live(2);
  const payment = { money: pick([0, 40, 100]), isOwn: chance(0.4), on: pick(['现金', '银行卡']) };
  told.push(JSON.stringify(payment));
  const id = await till.yesterday(async () => {
    const sale = await buy(till, 'shirt', payment);
    await live(3);
    return sale;
  });
  await till.correct(id);
  till.remark('for his brother');
  const page = await till.openPayment();
  const saved = await page?.onPayingConfirm();
  page?.close();
  return { told, isSaved: Boolean(saved), changes: till.changes() };
}

test.each(Array.from({ length: LIVES }, (_one, index) => FROM + index))(
  'a remark on a sale changes nothing else, whatever its customer has done since: %i',
  (seed) =>
    visit(async (till) => {
      const done = await remark(till, seed);
      expect(done).toEqual({ ...done, isSaved: true, changes: {} });
    }),
);
