// @vitest-environment jsdom
import { expect } from 'vitest';
import type { PayItem } from '../bill/payment/payItems';
import { ParameterOwner } from '../core/parameters/parameters';
import { recharge } from './membership';
import { openStories, paid, type Till } from './openTill';

const story = openStories();

/** Whether the money comes today, or was noted wrongly then. */
const isPaidToday = { asked: 1 };

/** A shirt was sold yesterday, to Ben unless it says otherwise; its sale is opened again. */
async function openYesterdays(till: Till, customer: string | undefined = 'Ben') {
  const id = await till.yesterday(async () => {
    await till.logIn('manager');
    return till.sell('shirt', customer);
  });
  await till.correct(id);
  return id;
}

for (const customer of ['Ben', undefined]) {
  const whose = customer ? 'Ben’s' : 'somebody’s';
  story(
    `a belt comes to ${whose} sale of yesterday, and is paid`,
    async (till) => {
      await openYesterdays(till, customer);
      await till.scan('belt');
      await till.pay();
    },
    paid(50, { belt: 1 }),
    isPaidToday,
  );
  story(
    `${whose} shirt of yesterday is sent for 20`,
    async (till) => {
      await openYesterdays(till, customer);
      await till.pay({ postage: 20 });
    },
    paid(20),
    isPaidToday,
  );
}

for (const typed of [undefined, 50]) {
  story(
    `a shirt was paid by card, and a belt comes to it in cash${typed ? ', which is typed' : ''}`,
    async (till) => {
      const id = await till.yesterday(async () => {
        await till.logIn('manager');
        await till.scan('shirt');
        return Number(await till.pay({ on: '银行卡' }));
      });
      await till.correct(id);
      await till.scan('belt');
      const page = await till.openPayment({});
      const cash = till.store.accounts.items.find(({ account }) => account.name === '现金');
      if (cash) page?.tapAmount(cash);
      if (cash && typed) page?.setAmount(cash, typed);
      await page?.onPayingConfirm();
    },
    paid(50, { belt: 1 }),
    isPaidToday,
  );
}

story(
  'a belt comes to a sale that Ben has paid since',
  async (till) => {
    const id = await till.yesterday(async () => {
      await till.logIn('manager');
      await till.name('Ben');
      await till.scan('shirt');
      const sale = Number(await till.pay({ money: 0 }));
      await till.collect('Ben', 100);
      return sale;
    });
    await till.correct(id);
    await till.scan('belt');
    await till.pay({ postage: 20 });
  },
  paid(70, { belt: 1 }),
  isPaidToday,
);

story(
  'a remark on a sale of which Ben had left the change with the shop gives him nothing back',
  async (till) => {
    const id = await till.yesterday(async () => {
      await till.logIn('manager');
      await till.name('Ben');
      await till.scan('shirt');
      till.answers = ['存入余额'];
      return Number(await till.pay({ money: 150 }));
    });
    await till.correct(id);
    till.remark('for his brother');
    await till.pay();
  },
  {},
);

story(
  'a belt comes to a sale of yesterday, and is paid from what Ben has left with the shop since',
  async (till) => {
    const id = await till.yesterday(async () => {
      await till.logIn('manager');
      const sale = await till.sell('shirt', 'Ben');
      await till.collect('Ben', 100);
      return sale;
    });
    await till.correct(id);
    await till.scan('belt');
    await till.pay({ isOwn: true });
  },
  { ...paid(50, { belt: 1 }), drawer: 0, performance: 0, 'Ben’s balance': -50 },
  isPaidToday,
);

/** Ben has paid of his shirt at once what is said, and the rest later; a belt he owes still. */
async function openPaidLater(till: Till, atOnce: number) {
  const id = await till.yesterday(async () => {
    await till.logIn('manager');
    await till.name('Ben');
    await till.scan('shirt');
    const sale = Number(await till.pay({ money: atOnce }));
    await till.collect('Ben', 100 - atOnce);
    await till.name('Ben');
    await till.scan('belt');
    await till.pay({ money: 0 });
    return sale;
  });
  await till.correct(id);
}

/** Taps the card on the page of the payment, if it says so, and then its button. */
async function payTapping(till: Till, tapped?: string) {
  const page = await till.openPayment();
  const card = till.store.accounts.items.find(({ account }) => account.name === tapped);
  if (card) page?.moveTo(card);
  await page?.onPayingConfirm();
}

story(
  'a tap on the card takes nothing for a sale that Ben has paid since',
  async (till) => {
    await openPaidLater(till, 0);
    await payTapping(till, '银行卡');
  },
  {},
);

interface PaidSince {
  /** So much of his own money had paid as well. */
  own?: number;
  since?: number;
  gift?: number;
}

/** The same of a shirt, and after that Ben has recharged 500. */
async function openRecharged(
  till: Till,
  atOnce: number,
  { own = 0, since = 100 - atOnce - own, gift }: PaidSince = {},
) {
  const id = await till.yesterday(async () => {
    await till.logIn('manager');
    if (own) await till.collect('Ben', own);
    await till.name('Ben');
    await till.scan('shirt');
    const sale = Number(await till.pay({ money: atOnce, isOwn: own > 0 }));
    await till.collect('Ben', since);
    await recharge(till, 500, { name: 'Ben', gift });
    return sale;
  });
  await till.correct(id);
  return id;
}

for (const [what, atOnce, more] of [
  ['nothing at once', 0],
  ['40 at once', 40],
  ['40 at once, and has a gift,', 40, { gift: 30 }],
  ['40 at once and 20 since', 40, { since: 20 }],
  ['40 at once and 30 from his balance', 40, { own: 30 }],
] as const)
  story(
    `a remark on a sale of which Ben has paid ${what} leaves him what he has recharged since`,
    async (till) => {
      const id = await openRecharged(till, atOnce, more);
      till.remark('for his brother');
      await payTapping(till);
      expect(till.ask('vx-rofa-getBillFull', { id }).main.rem).toBe('for his brother');
    },
    {},
  );

story(
  'what Ben had paid in cash is typed there once more, and his credit stays',
  async (till) => {
    await openRecharged(till, 40);
    const page = await till.openPayment();
    const cash = till.store.accounts.items.find(({ account }) => account.name === '现金');
    for (const typed of [4, 40]) page?.setAmount(cash as PayItem, typed);
    await page?.onPayingConfirm();
  },
  {},
);

for (const atOnce of [0, 40])
  story(
    `a belt comes to a sale of which Ben has paid ${atOnce} at once, and his credit pays that`,
    async (till) => {
      await openRecharged(till, atOnce);
      await till.scan('belt');
      await payTapping(till);
    },
    { ...paid(50, { belt: 1 }), drawer: 0, performance: 0, 'Ben’s balance': -50 },
    isPaidToday,
  );

story(
  'a belt comes to a sale that Ben has paid since, and a tap on the card pays it in place of his credit',
  async (till) => {
    await openRecharged(till, 0);
    await till.scan('belt');
    await payTapping(till, '银行卡');
  },
  { ...paid(50, { belt: 1 }), drawer: 0, card: 50 },
  isPaidToday,
);

story(
  'a tap on the card moves what Ben had paid in cash, and his credit pays the belt that comes',
  async (till) => {
    await openRecharged(till, 40);
    await till.scan('belt');
    await payTapping(till, '银行卡');
  },
  { ...paid(50, { belt: 1 }), drawer: -40, card: 40, performance: 0, 'Ben’s balance': -50 },
  isPaidToday,
);

story(
  'another belt comes to a sale that Ben has paid since, and is paid by card alone',
  async (till) => {
    await openPaidLater(till, 40);
    await till.scan('belt');
    await payTapping(till, '银行卡');
  },
  { ...paid(50, { belt: 1 }), drawer: 0, card: 50 },
  isPaidToday,
);

story(
  'what Ben has paid too much of a sale since goes back to him, as with any other',
  async (till) => {
    await openPaidLater(till, 40);
    await till.price('shirt', 80);
    till.answers = ['确认退款 ¥20.00（现金）'];
    await payTapping(till);
  },
  paid(-20),
  { asked: 2 },
);

story(
  'of what Ben has paid too much, as much goes back as he had paid at once',
  async (till) => {
    await openPaidLater(till, 40);
    await till.price('shirt', 20);
    till.answers = ['确认退款 ¥40.00（现金）'];
    await payTapping(till);
  },
  { ...paid(-80), drawer: -40, 'Ben’s balance': 40 },
  { asked: 2 },
);

story(
  'after a tap has given back all that Ben had paid at once, nobody offers him the rest again',
  async (till) => {
    await openPaidLater(till, 40);
    await till.price('shirt', 20);
    till.answers = ['确认退款 ¥40.00（银行卡）'];
    await payTapping(till, '银行卡');
  },
  { ...paid(-80), drawer: 0, card: -40, 'Ben’s balance': 40 },
  { asked: 2 },
);

story(
  'what Ben has paid in two ways goes back in both',
  async (till) => {
    const id = await till.yesterday(async () => {
      await till.logIn('manager');
      await till.name('Ben');
      await till.scan('shirt');
      const page = await till.openPayment();
      const ways = till.store.accounts.items.filter(({ account }) =>
        ['现金', '银行卡'].includes(account.name),
      );
      for (const way of ways) page?.setAmount(way, 50);
      return Number((await page?.onPayingConfirm())?.data.val);
    });
    await till.correct(id);
    await till.price('shirt', 20);
    till.answers = ['确认退款 ¥80.00（现金、银行卡）'];
    await payTapping(till);
  },
  { ...paid(-80), drawer: -50, card: -30 },
  { asked: 2 },
);

story(
  'a tap gives back what Ben had paid at once, and the rest stays on his balance',
  async (till) => {
    await openPaidLater(till, 15);
    await till.price('shirt', 80);
    await payTapping(till, '现金');
  },
  { ...paid(-20), drawer: -15, 'Ben’s balance': 5 },
  { asked: 2 },
);

for (const [atOnce, back] of [
  [40, 20],
  [15, 15],
])
  story(
    `where customers have no balance any more, what Ben has paid too much since goes back as far as ${atOnce} can`,
    async (till) => {
      const id = await till.yesterday(async () => {
        await till.logIn('manager');
        await till.name('Ben');
        await till.scan('shirt');
        const sale = Number(await till.pay({ money: atOnce }));
        await till.collect('Ben', 100 - atOnce);
        return sale;
      });
      till.ask('vx-config-saveSystemParam', {
        ownerKind: ParameterOwner.unit,
        data: [{ ownerId: 1, code: 'sales_bill_allow_balance', val: '0', domainKind: 'business' }],
      });
      await till.logIn('manager');
      await till.correct(id);
      await till.price('shirt', 80);
      await payTapping(till);
    },
    { ...paid(-20), drawer: -back, 'Ben’s balance': 20 - back },
    { asked: 2 },
  );

/** Ben has paid his shirt with so much of his own money, and the rest in cash. */
async function openPaidFromBalance(till: Till, own: number) {
  const id = await till.yesterday(async () => {
    await till.logIn('manager');
    await till.collect('Ben', own);
    await till.name('Ben');
    await till.scan('shirt');
    return Number(await till.pay({ isOwn: true }));
  });
  await till.correct(id);
}

story(
  'a tap on the card takes nothing for a shirt that Ben had paid from his balance, and that costs less by now',
  async (till) => {
    await openPaidFromBalance(till, 100);
    await till.price('shirt', 80);
    await payTapping(till, '银行卡');
  },
  { ...paid(-20), drawer: 0, 'Ben’s balance': 20 },
);

story(
  'what Ben had paid in cash goes back by card, and the rest to his balance',
  async (till) => {
    await openPaidFromBalance(till, 40);
    await till.price('shirt', 20);
    await payTapping(till, '银行卡');
  },
  { ...paid(-80), drawer: 0, card: -60, 'Ben’s balance': 20 },
  { asked: 1 },
);

story(
  'a belt comes to a sale that Ben still owes, and he owes it, too',
  async (till) => {
    const id = await till.yesterday(async () => {
      await till.logIn('manager');
      await till.name('Ben');
      await till.scan('shirt');
      return Number(await till.pay({ money: 0 }));
    });
    await till.correct(id);
    await till.scan('belt');
    await till.pay();
  },
  { ...paid(50, { belt: 1 }), drawer: 0, 'Ben’s balance': -50 },
);

story(
  'a belt comes to an exchange that has paid money out, and is paid',
  async (till) => {
    const id = await till.yesterday(async () => {
      await till.logIn('manager');
      await till.sell('coat', 'Ben');
      await till.name('Ben');
      await till.takeBack('coat');
      await till.scan('trousers');
      return Number(await till.pay());
    });
    await till.correct(id);
    await till.scan('belt');
    await till.pay();
  },
  paid(50, { belt: 1 }),
  isPaidToday,
);

story(
  'Ben pays the postage, and a belt later',
  async (till) => {
    await openYesterdays(till);
    await till.scan('belt');
    const page = await till.openPayment({});
    const cash = till.store.accounts.items.find(({ account }) => account.name === '现金');
    page?.changeOtherCost('10');
    if (page && cash) page.setAmount(cash, 110);
    await page?.onPayingConfirm();
  },
  { ...paid(60, { belt: 1 }), drawer: 10, 'Ben’s balance': -50 },
  isPaidToday,
);

story(
  'a remark on what Ben’s credit has paid needs no code from his phone',
  async (till) => {
    const id = await till.yesterday(async () => {
      await till.logIn('manager');
      await till.collect('Ben', 100);
      await till.name('Ben');
      await till.scan('shirt');
      return Number(await till.pay({ isOwn: true }));
    });
    till.ask('vx-config-saveSystemParam', {
      ownerKind: ParameterOwner.shop,
      data: [{ ownerId: 11, code: 'sales_pay_stored_value_need_verify', val: '1' }],
    });
    await till.logIn('manager');
    await till.correct(id);
    till.remark('for his brother');
    await till.pay();
    expect(till.ask('vx-rofa-getBillFull', { id }).main.rem).toBe('for his brother');
  },
  {},
);

story(
  'a shirt was noted as paid by card: whoever types all of it at the cash has it there alone',
  async (till) => {
    await till.logIn('manager');
    await till.scan('shirt');
    const id = Number(await till.pay({ on: '银行卡' }));
    till.begin();
    await till.correct(id);
    const page = await till.openPayment();
    const cash = () => till.store.accounts.items.find(({ account }) => account.name === '现金');
    page?.tapAmount(cash() as PayItem);
    for (const typed of [1, 10, 100]) page?.setAmount(cash() as PayItem, typed);
    await page?.onPayingConfirm();
    page?.close();
  },
  { drawer: 100, card: -100 },
);
