/*
 * Sells, collects, recharges, corrects and cancels in a story shop, and reads the list of unpaid
 * sales after each deed. Because owedSales remembers its results until a mark changes, reading
 * again every time shows whether a deed made it work them out anew.
 */
import { expect, test } from 'vitest';
import { saveParam } from '../core/params';
import { bringBack, cancel, collect, correct, recharge, sell } from '../stories/deeds';
import { planShop } from '../stories/openStory';
import { ask, HERE } from '../stories/people';

const open = planShop();
const coat = { coat: 1 };
const OWNER = { id: '', unitId: 1, shopId: HERE, userId: 101, isBoss: true, origin: '' };

const listed = () =>
  ask('vx-rofa-sales-bill-list', { verifyFlag: 0, orderBy: 'id' }).rows.map(
    ({ id }: { id: number }) => id,
  );

test('the list of what is owed follows the sales and all that pays them', () => {
  open();
  expect(listed()).toEqual([]);
  const annas = sell({ goods: coat, pay: {} });
  const bens = sell({ goods: coat, to: 'Ben', pay: { cash: 100 } });
  // The steps build on each other. The first sale needs the 100 and then the 300 to be covered;
  // Ben's lacks 300, and once it is Cleo's, Ben's own 300 no longer pay it.
  const steps: [deed: () => unknown, owed: number[]][] = [
    [() => sell({ goods: coat }), [annas.id, bens.id]],
    [() => collect({ cash: 100 }), [annas.id, bens.id]],
    [() => recharge({ cash: 300 }), [bens.id]],
    [() => correct(bens, { to: 'Cleo' }), [bens.id]],
    [() => collect({ to: 'Ben', cash: 300 }), [bens.id]],
    [() => collect({ to: 'Cleo', cash: 300 }), []],
  ];
  for (const [deed, owed] of steps) {
    deed();
    expect(listed()).toEqual(owed);
  }

  const [first, second] = [1, 2].map(() => sell({ goods: coat, pay: {} }));
  expect(listed()).toEqual([first.id, second.id]);
  bringBack(first);
  expect(listed()).toEqual([second.id]);
  cancel(second);
  expect(listed()).toEqual([]);
});

test('it follows the shop that lets recharged money pay debts by now', () => {
  open();
  const keepDebtsApart = (isApart: boolean) =>
    saveParam('shop', HERE, 'rofa_enable_verification', isApart ? '1' : '0', OWNER);
  keepDebtsApart(true);
  const { id } = sell({ goods: coat, pay: {} });
  recharge({ cash: 400 });
  expect(listed()).toEqual([id]);
  // No bill or purse changes between the two lists, so the marks stay the same: the sale leaves
  // the list only if owedSales forgets what it knew when the parameter is written.
  keepDebtsApart(false);
  expect(listed()).toEqual([]);
});
