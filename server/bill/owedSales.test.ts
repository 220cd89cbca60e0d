import { expect, test } from 'vitest';
import { bringBack, cancel, collect, correct, recharge, sell } from '../stories/deeds';
import { planShop } from '../stories/openStory';
import { ask } from '../stories/people';

const open = planShop();
const coat = { coat: 1 };

test('the list of what is owed follows the sales and all that pays them', () => {
  open();
  const listed = () =>
    ask('vx-rofa-sales-bill-list', { verifyFlag: 0, orderBy: 'id' }).rows.map(
      ({ id }: { id: number }) => id,
    );
  expect(listed()).toEqual([]);
  const annas = sell({ goods: coat, pay: {} });
  const bens = sell({ goods: coat, to: 'Ben', pay: { cash: 100 } });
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
