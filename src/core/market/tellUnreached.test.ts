/*
 * Checks that a user hears why a service is out of reach before being led into anything that
 * depends on it. The real entry points for messages and online payment are called on a test shop,
 * while the alert and the navigation are spied on. The shop is opened once for all tests, so what
 * one changes in the stores is there for the next.
 */
import { runInAction } from 'mobx';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { showTask } from '../../components/guide/newbie/newbieTasks';
import { AppAlert } from '../../components/popup/AppAlert';
import { RemindView } from '../../components/reminder/RemindView';
import { remindOfBirthdays } from '../../customer/index/remindOfBirthdays';
import { openSmsPage } from '../../customer/operations/openSmsPage';
import { openOnlinePay, openOnlinePayDesc } from '../../finance/onlinePay/openOnlinePay';
import { SideMenu } from '../../home/drawer/SideMenu';
import { openBirthdayGreetings, openSmsMarketing } from '../../marketing/smsMarketing';
import { frontNavigation } from '../../navigation/frontNavigation';
import { navigationRef } from '../../navigation/navigationRef';
import { stores } from '../stores';

beforeAll(openTestShop);
afterEach(() => vi.restoreAllMocks());

/**
 * Call it before the action, so that the spies are in place, and the function it returns
 * afterwards. The comparison with the whole list of calls demands exactly one alert, with the
 * reason as its only argument.
 */
const says = (why: string) => {
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
  return () => {
    expect(alert.mock.calls).toEqual([[expect.stringContaining(why)]]);
    expect(navigate).not.toHaveBeenCalled();
  };
};

test.each<[string, () => unknown]>([
  ['writes to customers', () => openSmsMarketing(navigationRef)],
  ['has birthdays greeted', openBirthdayGreetings],
  ['buys messages', () => openSmsPage('recharge', () => undefined)],
])('who %s hears first that nothing will be sent', async (_what, open) => {
  const check = says('短信不会发出');
  await open();
  check();
});

test('nobody is led to messages that reach nobody', async () => {
  const show = vi.spyOn(RemindView, 'show').mockReturnValue();
  await remindOfBirthdays(() => true);
  expect(show).not.toHaveBeenCalled();
});

test.each<[string, () => unknown]>([
  ['applies', openOnlinePay],
  ['reads about it', openOnlinePayDesc],
  ['opens the wallet', () => new SideMenu(frontNavigation).onItemWalletClick()],
])('without a bank, who %s hears how to book what comes by his own code', async (_what, open) => {
  // Replaces the whole record, so only the bank is out of reach from here on. Restoring mocks
  // doesn't undo this.
  runInAction(() => {
    stores.commonStore.unreached = { bank: '收款方式请选“微信”' };
  });
  const check = says('“微信”');
  await open();
  check();
  // The same entry also closes scan pay and hides its newbie task.
  expect([stores.commonStore.scanPayClosed, showTask('useScanPay')]).toEqual([true, false]);
});
