import { beforeAll, expect, test } from 'vitest';
import { stores } from '../../core/stores';
import { openTestShop } from '../testShop';
import { PayAccounts } from './PayAccounts';

beforeAll(() => openTestShop());

test('a changed bill that lost its answer is paid as it was sent, not as it was paid once', () => {
  const [first, second] = stores.accountsStore.availableAccounts;
  const saved = [{ accountId: first.id, money: 100 }];
  const accounts = new PayAccounts({ due: () => 100 });
  accounts.repeat([{ account: second, value: 100 }]);
  accounts.open(saved);
  expect([first, second].map((account) => accounts.amountOn(account))).toEqual([0, 100]);

  const untouched = new PayAccounts({ due: () => 100 });
  untouched.open(saved);
  expect([first, second].map((account) => untouched.amountOn(account))).toEqual([100, 0]);
});
