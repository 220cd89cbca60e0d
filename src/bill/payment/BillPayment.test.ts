import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { AppAlert } from '../../components/popup/AppAlert';
import { stores } from '../../core/stores';
import type { Account } from '../../finance/accountApi';
import { ask, openTestShop, stopElsewhere } from '../testShop';
import { BillPayment } from './BillPayment';
import { ScanPayGuard } from './ScanPayGuard';

beforeAll(() => openTestShop());

type Options = Omit<ConstructorParameters<typeof BillPayment>[0], 'bill'>;
const paying = (due: () => number, options: Options = {}) =>
  new BillPayment({ bill: () => ({ due: due(), isKnown: true }), ...options });

const IN_CASH = { typeId: 1, payFlag: 1, tallyType: 1 };

test('a changed bill that lost its answer is paid as it was sent, not as it was paid once', () => {
  const [first, second] = stores.accountsStore.availableAccounts;
  const saved = [{ ...IN_CASH, accountId: first.id, money: 100 }];
  const accounts = paying(() => 100);
  accounts.repeat([{ account: second, value: 100 }]);
  accounts.open(saved);
  expect([first, second].map((account) => accounts.amountOn(account))).toEqual([0, 100]);

  const untouched = paying(() => 100);
  untouched.open(saved);
  expect([first, second].map((account) => untouched.amountOn(account))).toEqual([100, 0]);
});

test('a part that is typed leaves the rest open, also where a bill that lost its answer is paid again', () => {
  const [usual, first, second] = stores.accountsStore.availableAccounts;
  const accounts = paying(() => 100, { preferred: () => String(usual.id) });
  accounts.repeat([{ account: first, value: 100 }]);
  accounts.open();
  accounts.tap(second.id);
  accounts.setAmount(second, 40);
  expect([usual, first, second].map((account) => accounts.amountOn(account))).toEqual([0, 0, 40]);
});

test('beside a part that somebody types the rest stays open until he chooses an account for it', () => {
  const [usual, first, second] = stores.accountsStore.availableAccounts;
  const accounts = paying(() => 100, { preferred: () => String(usual.id) });
  const amounts = () => [usual, first, second].map((account) => accounts.amountOn(account));
  accounts.open();
  expect(amounts()).toEqual([100, 0, 0]);
  accounts.setAmount(first, 4);
  accounts.setAmount(first, 40);
  expect(amounts()).toEqual([0, 40, 0]);
  accounts.tap(usual.id);
  accounts.setAmount(second, 25);
  expect(amounts()).toEqual([35, 40, 25]);
});

test('a tap on an empty amount brings what is due there; what is typed next is all that is paid', () => {
  const [usual, other] = stores.accountsStore.availableAccounts;
  const accounts = paying(() => 100, { preferred: () => String(usual.id) });
  const amounts = () => [usual, other].map((account) => accounts.amountOn(account));
  const tap = (account: Account) => accounts.touch(account.id);
  accounts.open();
  tap(other);
  expect(amounts()).toEqual([0, 100]);
  accounts.setAmount(other, 4);
  accounts.setAmount(other, 40);
  expect(amounts()).toEqual([0, 40]);
  accounts.tap(usual.id);
  tap(usual);
  expect(amounts()).toEqual([60, 40]);
});

test('whoever types all that is due in another place has moved it, and a part comes beside it', () => {
  const [usual, other] = stores.accountsStore.availableAccounts;
  const accounts = paying(() => 20, { preferred: () => String(usual.id) });
  const amounts = () => [usual, other].map((account) => accounts.amountOn(account));
  accounts.open();
  accounts.setAmount(other, 20);
  accounts.touch(usual.id);
  const typed = [2, 20, 200, 20].map((money) => {
    accounts.setAmount(usual, money);
    return amounts();
  });
  expect(typed).toEqual([
    [2, 20],
    [20, 0],
    [200, 0],
    [20, 0],
  ]);
});

test('what is typed where the money was before some taps leaves nothing where these had brought it', () => {
  const [usual, second, third] = stores.accountsStore.availableAccounts;
  const accounts = paying(() => 100, { preferred: () => String(usual.id) });
  accounts.open();
  accounts.setAmount(usual, 100);
  for (const account of [second, third, usual]) accounts.touch(account.id);
  accounts.setAmount(usual, 40);
  expect(accounts.filled).toMatchObject([{ account: { id: usual.id }, value: 40 }]);
});

test('what more a bill costs after a tap on an empty amount is asked for once', () => {
  const [usual, other] = stores.accountsStore.availableAccounts;
  let due = 100;
  const accounts = paying(() => due, { preferred: () => String(usual.id) });
  accounts.open([{ ...IN_CASH, accountId: usual.id, money: 100 }]);
  accounts.touch(other.id);
  due = 120;
  expect([usual, other].map((account) => accounts.amountOn(account))).toEqual([0, 120]);
});

test('a part that is typed after all was left for later leaves the rest there, whatever was tapped before', () => {
  const [usual, other] = stores.accountsStore.availableAccounts;
  const accounts = paying(() => 100, { preferred: () => String(usual.id) });
  accounts.open();
  accounts.touch(other.id);
  accounts.payNothing();
  accounts.setAmount(other, 30);
  expect([usual, other].map((account) => accounts.amountOn(account))).toEqual([0, 30]);
});

test('money on an account that nobody can choose any more stays where it is', () => {
  const [first] = stores.accountsStore.availableAccounts;
  let due = 100;
  const accounts = paying(() => due);
  const stopped = { ...IN_CASH, id: 3, accountId: -7, money: 60 };
  accounts.open([stopped, { ...IN_CASH, accountId: first.id, money: 40 }]);
  expect([accounts.total, accounts.otherWays]).toEqual([100, [stopped]]);
  due = 120;
  accounts.tap(first.id);
  expect([accounts.total, accounts.amountOn(first)]).toEqual([120, 60]);
  accounts.setAmount(first, 60);
  expect([accounts.total, accounts.payways.map(({ money }) => money)]).toEqual([120, [60, 60]]);
});

test('what came by phone and went back pays nothing of a changed bill', () => {
  const [first] = stores.accountsStore.availableAccounts;
  const wallet = stores.accountsStore.availableAccounts.find(ScanPayGuard.isScanPayAccount);
  const accounts = paying(() => 100);
  const back = { accountId: wallet?.id, money: 100, typeId: 16640, payFlag: 2, tallyType: 2 };
  accounts.open([{ ...IN_CASH, accountId: first.id, money: 100 }, back]);
  expect([accounts.total, accounts.payways.map(({ money }) => money)]).toEqual([100, [100]]);
});

test.each([0, -1, -2, 2])(
  'money in state %i, to come or back with its customer, pays nothing from an account that was stopped',
  (payFlag) => {
    const [first] = stores.accountsStore.availableAccounts;
    const accounts = paying(() => 100);
    const way = { accountId: -7, money: 100, typeId: 16640, payFlag, tallyType: 2 };
    accounts.open([{ ...IN_CASH, accountId: first.id, money: 100 }, way]);
    expect([accounts.total, accounts.otherWays]).toEqual([100, []]);
  },
);

test('what no phone has paid yet gives way to what is typed elsewhere', () => {
  const [first, ...others] = stores.accountsStore.availableAccounts;
  const accounts = paying(() => 100);
  const accountId = others.find(ScanPayGuard.isScanPayAccount)?.id;
  accounts.open([{ accountId, money: 100, typeId: 16640, payFlag: 0, tallyType: 2 }]);
  accounts.setAmount(first, 100);
  expect([accounts.total, accounts.amountOn(first)]).toEqual([100, 100]);
});

test('what was paid by scanning isn’t asked for again', () => {
  const account = stores.accountsStore.availableAccounts.find(ScanPayGuard.isScanPayAccount);
  const accounts = paying(() => 50);
  const way = { id: 1, accountId: account?.id, money: 50, typeId: 65, payFlag: 1, tallyType: 2 };
  accounts.open([way]);
  expect([accounts.total, accounts.scanMoney]).toEqual([50, 0]);
  if (account) accounts.setAmount(account, 70);
  expect(accounts.scanMoney).toBe(70);
});

const payByHand = () =>
  stores.accountsStore.availableAccounts.filter((one) => !ScanPayGuard.isScanPayAccount(one));

test.each<[string, (accounts: BillPayment, first: Account, second: Account) => void, number[]]>([
  ['all of it, which nobody typed', (accounts) => accounts.open(), [270, 0]],
  [
    'a part that was typed',
    (accounts, first, second) => {
      accounts.open();
      accounts.setAmount(first, 200);
      accounts.setAmount(second, 70);
    },
    [200, 70],
  ],
  [
    'a part, while the rest comes later',
    (accounts, first) => {
      accounts.open();
      accounts.setAmount(first, 100);
    },
    [100, 0],
  ],
  [
    'the rest beside what was typed',
    (accounts, first, second) => {
      accounts.open();
      accounts.setAmount(second, 70);
      accounts.tap(first.id);
    },
    [200, 70],
  ],
  [
    'more than a changed bill has there',
    (accounts, first, second) => {
      accounts.open([{ ...IN_CASH, accountId: first.id, money: 60 }]);
      accounts.setAmount(first, 150);
      accounts.setAmount(second, 120);
    },
    [90, 120],
  ],
])(
  'money on an account that is stopped elsewhere waits for another one: %s',
  async (_what, pay, [waiting, onSecond]) => {
    const told = vi.spyOn(AppAlert, 'alert').mockReturnValue();
    onTestFinished(() => told.mockRestore());
    const [first, second, third] = payByHand();
    const accounts = paying(() => 270);
    pay(accounts, first, second);
    const { total } = accounts;
    onTestFinished(accounts.watchStopped());
    await stopElsewhere(first.id);
    const standing = () => [
      accounts.unplaced,
      ...[second, third].map((one) => accounts.amountOn(one)),
    ];
    expect([accounts.total, ...standing()]).toEqual([total, waiting, onSecond, 0]);
    expect(told.mock.calls.map(([, message]) => message)).toEqual([
      expect.stringContaining(`“${first.name}”已停用`),
    ]);
    accounts.setAmount(third, waiting);
    expect([accounts.total, ...standing()]).toEqual([total, 0, onSecond, waiting]);
    expect(accounts.stoppedNote).toBeUndefined();
  },
);

test.each([
  ['which nobody typed', 100, undefined],
  ['which nobody typed', 0, undefined],
  ['which was typed', 100, 200],
  ['which was typed', 0, 200],
])(
  'of what waits for another account, %s, %d can be paid there, and the rest stays open',
  async (_what, money, typed) => {
    const told = vi.spyOn(AppAlert, 'alert').mockReturnValue();
    onTestFinished(() => told.mockRestore());
    const [first, second] = payByHand();
    const accounts = paying(() => 270);
    accounts.open();
    if (typed) accounts.setAmount(first, typed);
    onTestFinished(accounts.watchStopped());
    await stopElsewhere(first.id);
    expect(accounts.unplaced).toBe(typed ?? 270);
    accounts.setAmount(second, money);
    expect([accounts.total, accounts.amountOn(second), accounts.unplaced]).toEqual([
      money,
      money,
      0,
    ]);
  },
);

test('money of a draft on an account that was stopped meanwhile waits for another one', async () => {
  const [first, second] = payByHand();
  await stopElsewhere(second.id);
  const accounts = paying(() => 270);
  accounts.takeUp(
    new Map([
      [first.id, 200],
      [second.id, 70],
    ]),
  );
  accounts.open();
  expect([accounts.amountOn(first), accounts.unplaced]).toEqual([200, 70]);
  expect(accounts.stoppedNote).toContain(second.name);
  // It waits on when the page is left and opened once more.
  const again = paying(() => 270);
  again.takeUp(accounts.entered);
  again.open();
  expect([again.amountOn(first), again.unplaced]).toEqual([200, 70]);
  accounts.setAmount(first, 270);
  expect([accounts.total, accounts.stoppedNote]).toEqual([270, undefined]);
});

test('money on an empty account that is stopped while nobody pays waits for another one, or comes later', async () => {
  const { val: id } = ask('vx-fin-simple-acct-save', { name: '小钱箱', acctType: 12, chanId: 0 });
  await stores.accountsStore.refresh();
  const [first] = payByHand();
  const left = paying(() => 270);
  left.open();
  left.setAmount(first, 200);
  left.setAmount(stores.accountsStore.getAccountInfo(id) as Account, 70);
  const draft = left.entered;
  await stopElsewhere(id);
  const restored = paying(() => 270);
  restored.takeUp(draft);
  for (const accounts of [left, restored]) {
    accounts.open();
    expect([accounts.amountOn(first), accounts.unplaced]).toEqual([200, 70]);
    expect(accounts.stoppedNote).toContain('待分配金额');
    // Whoever types the other amount once more leaves the rest open.
    accounts.setAmount(first, 200);
    expect([accounts.total, accounts.stoppedNote]).toEqual([200, undefined]);
  }
});

test('money that was moved to an account by a tap waits as well when that is stopped while nobody pays', async () => {
  const [, second] = payByHand();
  const accounts = paying(() => 270);
  accounts.open();
  accounts.tap(second.id);
  await stopElsewhere(second.id);
  accounts.open();
  expect([accounts.filled, accounts.unplaced]).toEqual([[], 270]);
  expect(accounts.stoppedNote).toContain(second.name);
});

test.each([
  ['where only other accounts pay', payByHand, 0],
  ['where scan pay would', () => stores.accountsStore.availableAccounts, 270],
])(
  'what has no usual account since scan pay closed is owed or waits for one: %s',
  (_where, offered, waiting) => {
    const { commonStore, accountsStore } = stores;
    const usual = accountsStore.availableAccounts.filter(({ defaultFlag }) => defaultFlag === 1);
    const set = (defaultFlag: number, rofa_close_scan_pay: string) => {
      for (const account of usual) account.defaultFlag = defaultFlag;
      Object.assign(commonStore.tenantParams, { rofa_close_scan_pay });
    };
    onTestFinished(() => set(1, '0'));
    set(0, '1');
    const accounts = paying(() => 270, { offers: (one) => offered().includes(one) });
    accounts.open();
    expect([accounts.total, accounts.unplaced]).toEqual([waiting, waiting]);
  },
);
