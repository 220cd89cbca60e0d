// @vitest-environment jsdom
import { expect, vi } from 'vitest';
import { ParameterOwner } from '../core/parameters/parameters';
import { openStories, paid, type Till } from './openTill';

/**
 * A story takes a title, the deeds, the expected changes and, where needed, options naming
 * refusals or questions. The changes leave out what happened inside till.yesterday: a shirt sold
 * there for 100 and exchanged now counts as one shirt back, not as nothing.
 */
const story = openStories();

/**
 * Values go over as strings, switches and numbers alike, so '1' and not 1.
 */
const set = (till: Till, code: string, val: string) =>
  till.ask('vx-config-saveSystemParam', {
    ownerKind: ParameterOwner.shop,
    data: [{ code, val, domainKind: 'business', ownerId: 11 }],
  });

/** Somebody without a name has bought a shirt for 100; this week shirts are 30% off, and he comes with the receipt. */
async function comeWithReceipt(till: Till, returnPrices = '0') {
  // The shirt has to be sold before the discount is set. Its receipt then says 100, while the same
  // shirt would cost 70 today, and the stories can tell the two prices apart.
  const sale = await till.yesterday(async () => {
    await till.logIn('cashier');
    return till.sell('shirt');
  });
  set(till, 'rofa_return_price_mode', returnPrices);
  await till.logIn('cashier');
  till.discount('shirt', 30);
  // The bill stays open here: the stories add goods and a name to it and pay it themselves. The
  // number of the sale is handed back so that its receipt can be tried a second time.
  await till.exchange(sale);
  return sale;
}

// Both ways of pricing returns have to give the same result. Trousers cost 200 and the receipt
// brings 100, so 100 is left to pay; at today's 70 for the shirt it would be 130.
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
  'a receipt without a name pays as much for Anna, who is named last and gets 10% off',
  async (till) => {
    await comeWithReceipt(till);
    await till.scan('trousers');
    // The name comes after both lines are on the bill, so the 10% has to reach the trousers alone:
    // 180 - 100 = 80. If it also lowered what the returned shirt brings, to 90, she would pay 90.
    await till.name('Anna');
    await till.pay();
  },
  paid(80, { shirt: -1, trousers: 1 }),
  { asked: 1 },
);

story(
  'the same, put aside before it is paid, and with a remark afterwards',
  async (till) => {
    await comeWithReceipt(till);
    await till.name('Ben');
    // The shirt's 100 comes from the receipt and not from its card, so it has to survive being put
    // aside and taken up again.
    await till.putAside();
    await till.takeUp();
    await till.scan('trousers');
    const id = Number(await till.pay());
    await till.correct(id);
    // Nothing but the remark changes, so saving again must leave the money and the stock of the
    // first saving: 100 paid in once, one shirt back, one pair of trousers gone.
    till.remark('for his brother');
    await till.pay();
  },
  paid(100, { shirt: -1, trousers: 1 }),
);

story(
  'another size costs nothing',
  async (till) => {
    await comeWithReceipt(till);
    // A shirt costs 70 today, but the one brought back counts 100. Charging the new one at 70
    // would pay out 30, while the story expects that no money moves.
    await till.scan('shirt', { size: 'L' });
    await till.pay();
  },
  {},
);

story(
  'Ben has another size for a shirt that he got for 80, and is named last',
  async (till) => {
    await till.yesterday(async () => {
      await till.logIn('manager');
      await till.name('Ben');
      await till.scan('shirt');
      // The price is agreed by hand on the line, so 80 is found on Ben's sale and not on the card.
      await till.price('shirt', 80);
      await till.pay();
    });
    // No receipt is given here, and while both shirts are added the bill has no name. Ben's 80 can
    // come into play only when he is named, and both lines have to agree then.
    await till.takeBack('shirt');
    await till.scan('shirt', { size: 'L' });
    await till.name('Ben');
    // The total is checked before paying, too, so that the bill already shows nothing to pay when
    // the payment is opened.
    expect(till.store.totalMoney).toBe(0);
    await till.pay();
  },
  {},
);

story(
  'what is left is paid out by a colleague who may, and the receipt brings nothing more',
  async (till) => {
    const sale = await comeWithReceipt(till);
    // A belt costs 50, so of the shirt's 100 another 50 has to be paid out. The cashier leaves
    // that to the manager, who takes up the same bill.
    await till.scan('belt');
    await till.putAside();
    await till.logIn('manager');
    await till.takeUp();
    await till.pay();
    // The one shirt of this sale has come back by now, so its receipt is refused and the 50 stays
    // paid out once.
    await till.exchange(sale);
  },
  paid(-50, { shirt: -1, belt: 1 }),
  { isRefused: true },
);

story(
  'what was paid by card is proposed to go back there',
  async (till) => {
    const sale = await till.yesterday(async () => {
      await till.logIn('cashier');
      await till.scan('shirt');
      return Number(await till.pay({ on: '银行卡' }));
    });
    await till.logIn('manager');
    await till.exchange(sale);
    // The shirt's 100 less the belt's 50 leaves 50 to give back. The whole sale was paid by card,
    // so the card goes down by 50 and the drawer keeps its money.
    await till.scan('belt');
    await till.pay({ on: '' });
  },
  { ...paid(-50, { shirt: -1, belt: 1 }), drawer: 0, card: -50 },
);

story(
  'what was paid by card in part isn’t proposed to go back there whole',
  async (till) => {
    const sale = await till.yesterday(async () => {
      await till.logIn('cashier');
      await till.scan('shirt');
      // The payment page is opened by hand here because the money is split over two accounts.
      const page = await till.openPayment();
      const { items } = till.store.accounts;
      // The two amounts make up the shirt's 100. Accounts are matched by their names, and a name
      // without an account is passed over.
      for (const [name, money] of Object.entries({ 银行卡: 60, 现金: 40 })) {
        const item = items.find(({ account }) => account.name === name);
        if (item) page?.setAmount(item, money);
      }
      const saved = await page?.onPayingConfirm();
      page?.close();
      return Number(saved?.data.val);
    });
    await till.logIn('manager');
    await till.exchange(sale);
    // Just 60 of the 100 came by card, so the card can't be proposed for the whole sum, and the
    // expected changes name no card.
    await till.pay({ on: '' });
  },
  paid(-100, { shirt: -1 }),
);

story(
  'a receipt of two brings back one, and then the other one',
  async (till) => {
    await till.logIn('cashier');
    const sale = await till.yesterday(async () => {
      await till.scan('shirt', { num: 2 });
      return Number(await till.pay());
    });
    // Each round brings back one of the two shirts for trousers: 200 - 100 = 100 to pay, and 200
    // after both rounds.
    for (const _piece of [1, 2]) {
      await till.exchange(sale);
      await till.scan('trousers');
      await till.pay();
    }
    // Both pieces are back by now, so a third try with the same receipt has to be refused.
    await till.exchange(sale);
  },
  paid(200, { shirt: -2, trousers: 2 }),
  { isRefused: true },
);

story(
  'the last small belt comes back for a large one, and is scanned',
  async (till) => {
    set(till, 'invinout_checknum', '1');
    await till.logIn('cashier');
    await till.yesterday(async () => {
      // This sells the small belts out. With the stock check on, the small belt scanned today
      // can't be one from the shelf.
      await till.scan('belt', { num: 10 });
      await till.pay();
    });
    await till.scan('belt');
    await till.scan('belt', { size: 'L' });
    await till.pay();
  },
  {},
  { asked: 1 },
);

/** Ben has got 40 as cash back, and paid a part of a shirt with it. */
async function buyWithGiftMoney(till: Till) {
  const { id, flag } = till.ask('vx-act-billedCashPlan-get');
  // For 100 spent, 10 comes back, so a coat for 400 brings Ben the 40 that he uses for the shirt.
  const execVal = { execType: 31, execOther: [{ num: 100, value: 10 }] };
  till.ask('vx-act-billedCashPlan-save', { id, execVal, roundMode: -1, spuRange: 1 });
  // The plan is switched on only if it isn't on yet.
  if (flag !== 1) till.ask('vx-act-billedCashPlan-enable', { id });
  await till.logIn('cashier');
  return till.yesterday(async () => {
    // The coat has to be paid first, because its cash back is what pays a part of the shirt. The
    // shirt goes on a bill of its own, for which Ben is named again.
    await till.sell('coat', 'Ben');
    await till.name('Ben');
    await till.scan('shirt');
    // Of the shirt's 100, 40 is gift money and 60 is cash. Later stories rely on this split.
    return Number(await till.pay({ isOwn: true }));
  });
}

for (const [goods, right] of [
  ['shirt', {}],
  ['trousers', paid(100, { shirt: -1, trousers: 1 })],
] as const) {
  story(
    `somebody has ${goods} for a shirt that a customer may have paid with gift money`,
    async (till) => {
      await buyWithGiftMoney(till);
      // Neither a receipt nor a name ties this shirt to Ben's sale, so it counts its full 100:
      // nothing to pay for another shirt, and 200 - 100 = 100 for trousers.
      await till.takeBack('shirt');
      await till.scan(goods, { size: 'L' });
      await till.pay();
    },
    right,
  );
}

/** Anna has bought a shirt for 90, as a present, and its receipt comes with it. */
async function bringPresent(till: Till) {
  const sale = await till.yesterday(async () => {
    await till.logIn('manager');
    return till.sell('shirt', 'Anna');
  });
  set(till, 'rofa_return_price_mode', '0');
  // The exchange brings Anna's name along from the sale. Stories about somebody else have to
  // change the name or take it off.
  await till.exchange(sale);
  return sale;
}

for (const who of [undefined, 'Ben']) {
  story(
    `a present is worth what was paid for it, once, whoever brings it: ${who ?? 'somebody unknown'}`,
    async (till) => {
      const sale = await bringPresent(till);
      // Without a name this takes Anna's off the bill. The shirt stays worth the 90 she paid, and
      // the trousers cost their full 200, so 110 is due either way.
      await till.name(who);
      await till.scan('trousers');
      await till.pay();
      await till.exchange(sale);
    },
    paid(110, { shirt: -1, trousers: 1 }),
    { isRefused: true },
  );
}

story(
  'where nobody brings back more than he has, a receipt counts for whoever brings it, and no more for its customer',
  async (till) => {
    set(till, 'sales_check_backnum', '1');
    set(till, 'sales_backmat_expiredays_allowinput', '0');
    await bringPresent(till);
    await till.name('Ben');
    await till.scan('trousers');
    await till.pay();
    // Ben now has a shirt of his own, bought for 100. When he returns it, the two bills cancel out
    // and the 110 of the exchange remains.
    await till.sell('shirt', 'Ben');
    // Ben's return goes through, while Anna's is refused: her one shirt came back already when Ben
    // used the receipt.
    for (const name of ['Ben', 'Anna']) {
      await till.takeBack('shirt');
      await till.name(name);
      await till.pay();
    }
  },
  paid(110, { shirt: -1, trousers: 1 }),
  { isRefused: true },
);

story(
  'the same for money, and with another customer tapped by mistake',
  async (till) => {
    await bringPresent(till);
    // Ben would pay 100 for a shirt himself, but the receipt's 90 has to hold through both changes
    // of name.
    await till.name('Ben');
    await till.name('Anna');
    await till.pay();
  },
  paid(-90, { shirt: -1 }),
);

story(
  'a saved exchange gets another size and then its name, which makes nothing dearer',
  async (till) => {
    await bringPresent(till);
    // With Anna's name taken off, the trousers cost 200, and 200 - 90 = 110 is paid at first.
    await till.name();
    await till.scan('trousers');
    const id = Number(await till.pay());
    await till.correct(id);
    await till.size('trousers', 'L');
    // Anna's 10% makes the trousers 180, so 180 - 90 = 90 is due. Of the 110 already paid, 20 goes
    // to her balance and not back out of the drawer.
    await till.name('Anna');
    await till.pay();
  },
  // What she has paid too much is hers.
  { ...paid(90, { shirt: -1, trousers: 1 }), drawer: 110, 'Anna’s balance': 20 },
  { asked: 1 },
);

story(
  'of two that Anna had bought somebody else exchanges one, and she brings back the other one on the page of its sale',
  async (till) => {
    const sale = await till.yesterday(async () => {
      await till.logIn('manager');
      await till.name('Anna');
      await till.scan('shirt', { num: 2 });
      return Number(await till.pay());
    });
    await till.exchange(sale);
    await till.name();
    await till.scan('trousers');
    await till.pay();
    // One of the two shirts is already back, so the page of the sale may refund just the other
    // one. The exchange brought in 200 - 90 = 110, and 110 - 90 = 20 stays.
    await till.refund(sale);
  },
  paid(20, { shirt: -2, trousers: 1 }),
);

story(
  'what the shop kept for Ben, or what he still owes, is paid out to nobody else',
  async (till) => {
    const sale = await till.yesterday(async () => {
      await till.logIn('manager');
      await till.name('Ben');
      await till.scan('shirt');
      // Ben pays 40 of the 100 and owes 60.
      return Number(await till.pay({ money: 40 }));
    });
    await till.exchange(sale);
    // Anna's try is refused, since the unpaid 60 is Ben's affair. Under his own name he gets his
    // 40 back and his debt of 60 goes, while the sales drop by the full 100.
    await till.name('Anna');
    await till.pay();
    await till.name('Ben');
    await till.pay();
  },
  { ...paid(-40, { shirt: -1 }), sales: -100, performance: -100, 'Ben’s balance': 60 },
  { isRefused: true, asked: 1 },
);

story(
  'nor does it pay for what somebody else takes, who could bring that back for money',
  async (till) => {
    const sale = await buyWithGiftMoney(till);
    await till.logIn('manager');
    await till.exchange(sale);
    await till.name('Anna');
    // Anna could bring these trousers back later for cash, and Ben's gift money would have become
    // money. The bill is refused, and nothing changes.
    await till.scan('trousers');
    await till.pay();
  },
  {},
  { isRefused: true },
);

story(
  'nor is what Ben got for it somebody else’s afterwards',
  async (till) => {
    const sale = await buyWithGiftMoney(till);
    await till.logIn('manager');
    await till.exchange(sale);
    await till.scan('trousers');
    // The exchange is saved under Ben's name first: he pays 200 - 100 = 100 and gets 10 as gift
    // money for it. Taking his name off afterwards is refused, so that first saving stands.
    await till.correct(Number(await till.pay()));
    await till.name();
    await till.pay();
  },
  { ...paid(100, { shirt: -1, trousers: 1 }), 'Ben’s gift money': 10 },
  { isRefused: true, asked: 1 },
);

story(
  'what somebody else had for it can be corrected, though Ben’s payment turns out to be none',
  async (till) => {
    const sale = await till.yesterday(async () => {
      await till.logIn('manager');
      await till.name('Ben');
      await till.scan('shirt');
      const id = Number(await till.pay({ money: 40 }));
      // The remaining 60 is collected before the exchange, so the shirt is fully paid when
      // somebody else brings it.
      await till.collect('Ben', 60);
      return id;
    });
    // Ben's payment of 60 is read before the exchange is saved, because that would add a bill of
    // its own to the list.
    const [payment] = till.ask('vx-rofa-sales-bill-list', { pageSize: 1 }).rows;
    await till.exchange(sale);
    await till.name();
    await till.scan('trousers');
    const id = Number(await till.pay());
    // Cancelling the payment takes 60 out of the drawer and makes Ben owe it again: 100 - 60 = 40.
    // The exchange was right when it was saved, so a new remark on it still has to go through.
    till.ask('vx-rofa-cancellationBill', { id: payment.id });
    await till.correct(id);
    till.remark('for his brother');
    await till.pay();
  },
  { ...paid(100, { shirt: -1, trousers: 1 }), drawer: 40, 'Ben’s balance': -60 },
);

story(
  'whoever brings a shirt without its receipt for something dearer is asked about that, too',
  async (till) => {
    await till.yesterday(async () => {
      await till.logIn('manager');
      await till.sell('shirt');
    });
    till.answers = [];
    await till.takeBack('shirt');
    await till.scan('trousers');
    // The payment is opened but not confirmed, because the question about the original sale comes
    // up on the way there. So nothing changes in the end.
    await till.openPayment();
    expect(till.asked).toEqual([expect.stringContaining('按原单退')]);
    // The question has been checked just above and is taken off the list, as the story names no
    // questions in its options.
    till.asked.length = 0;
  },
  {},
);

story(
  'goods that gift money had paid in part take along what they had brought, and no more',
  async (till) => {
    const sale = await buyWithGiftMoney(till);
    await till.logIn('manager');
    await till.exchange(sale);
    // The split into 60 cash and 40 gift money has to survive being put aside as well.
    await till.putAside();
    await till.takeUp();
    await till.pay();
  },
  { ...paid(-60, { shirt: -1 }), sales: -100, 'Ben’s gift money': 40 },
  { asked: 1 },
);

story(
  'goods that gift money had paid in part bring so much also without their receipt',
  async (till) => {
    await buyWithGiftMoney(till);
    await till.logIn('manager');
    await till.takeBack('shirt');
    // His name leads to the sale even without the receipt, so the 100 is split as he paid it: 60
    // in cash and 40 as gift money.
    await till.name('Ben');
    await till.pay();
  },
  { ...paid(-60, { shirt: -1 }), sales: -100, 'Ben’s gift money': 40 },
  { asked: 1 },
);

story(
  'another size costs nothing either where the shirt becomes cheaper meanwhile, and nobody says that it does',
  async (till) => {
    await till.logIn('cashier');
    const sale = await till.yesterday(() => till.sell('shirt'));
    await till.exchange(sale);
    await till.scan('shirt', { size: 'L' });
    await till.markDown('shirt', 60);
    // The new price reaches the open bill only after a while. Paying before that would test the
    // old price; paying after it must not give out the 40 between 100 and 60.
    await vi.waitFor(() => expect(till.store.detailItems[0].price).toBe(60));
    await till.pay();
  },
  {},
);
