import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { playServices } from '../../server/core/outside';
import { openTestShop } from '../bill/testShop';
import { Toast } from '../components/popup/Toast';
import { stores } from '../core/stores';
import { navigationRef } from '../navigation/navigationRef';
import { openSmsMarketingPortal } from './smsMarketing';

playServices('sms');
beforeAll(openTestShop);

test.each([
  ['IndexTabScreen', '101', ['push']],
  ['WebScreen', '', ['pop', 'push']],
])('the portal opens from %s, in the name of "%s"', async (route, userId, expected) => {
  const steps: string[] = [];
  let url = '';
  vi.spyOn(Toast, 'loading').mockReturnValue();
  vi.spyOn(navigationRef, 'getCurrentRouteName').mockReturnValue(route);
  vi.spyOn(navigationRef, 'pop').mockImplementation(() => void steps.push('pop'));
  vi.spyOn(navigationRef, 'push').mockImplementation((_name, params) => {
    steps.push('push');
    url = params?.url;
  });
  const { user } = stores.userStore;
  runInAction(() => {
    if (user) stores.userStore.user = { ...user, userId: userId as never, userName: '张 三' };
  });
  await openSmsMarketingPortal();
  expect(steps).toEqual(expected);
  const [address, query] = url.split('?');
  expect(address).toMatch(/\/portal\/#\/jump$/);
  const names = query.split('&').map((pair) => pair.split('=')[0]);
  expect(names.includes('staffId')).toBe(userId !== '');
  expect(query).toContain('staffName=%E5%BC%A0%20%E4%B8%89&');
});
