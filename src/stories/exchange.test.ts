// @vitest-environment jsdom
import { set } from './openDay';
import { openStories, paid, type Till } from './openTill';

const story = openStories();

/** Somebody without a name has bought a shirt for 100; this week shirts are 30% off, and he comes with the receipt. */
async function comeWithReceipt(till: Till, returnPrices = '0') {
  const sale = await till.yesterday(async () => {
    await till.logIn('cashier');
    return till.sell('shirt');
  });
  await set(till, { rofa_return_price_mode: returnPrices });
  await till.logIn('cashier');
  till.discount('shirt', 30);
  await till.exchange(sale);
  return sale;
}

for (const mode of ['0', '1']) {
  story(
    `a receipt pays what was paid for its shirt, whatever that costs now: returns priced by ${mode}`,
    async (till) => {
      await comeWithReceipt(till, mode);
      await till.scan('trousers');
      await till.pay();
    },
    paid(100, { shirt: -1, trousers: 1 }),
  );
}

story(
  'another size costs nothing',
  async (till) => {
    await comeWithReceipt(till);
    await till.scan('shirt', { size: 'L' });
    await till.pay();
  },
  {},
);

story(
  'what is left is paid out by a colleague who may, and the receipt brings nothing more',
  async (till) => {
    const sale = await comeWithReceipt(till);
    await till.scan('belt');
    await till.putAside();
    await till.logIn('manager');
    await till.takeUp();
    await till.pay();
    await till.exchange(sale);
  },
  paid(-50, { shirt: -1, belt: 1 }),
  { isRefused: true },
);

story(
  'a receipt of two brings back one, and then the other one',
  async (till) => {
    await till.logIn('cashier');
    const sale = await till.yesterday(async () => {
      await till.scan('shirt', { num: 2 });
      return Number(await till.pay());
    });
    for (const _piece of [1, 2]) {
      await till.exchange(sale);
      await till.scan('trousers');
      await till.pay();
    }
    await till.exchange(sale);
  },
  paid(200, { shirt: -2, trousers: 2 }),
  { isRefused: true },
);
