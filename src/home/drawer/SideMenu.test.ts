import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { Toast } from '../../components/popup/Toast';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { navigationRef } from '../../navigation/navigationRef';
import type { LoginRecord } from '../../net/LoginRecord';
import { NetClient } from '../../net/NetClient';
import { StaffStore } from '../../staff/StaffStore';
import { menuTargets } from './menuTargets';
import { SideMenu } from './SideMenu';

const navigation = {
  navigate: vi.fn(),
  dispatch: vi.fn(),
  isFocused: () => true,
  getState: () => undefined,
};

let boss: LoginRecord;

beforeAll(async () => {
  await openTestShop();
  stores.staffStore = new StaffStore();
  boss = stores.userStore.user as LoginRecord;
});

beforeEach(() => {
  vi.restoreAllMocks();
  vi.spyOn(Toast, 'show').mockReturnValue();
  vi.spyOn(Toast, 'loading').mockReturnValue();
  vi.spyOn(Toast, 'dismiss').mockImplementation((callback) => callback?.());
  vi.spyOn(navigationRef, 'navigate').mockReturnValue();
  navigation.navigate.mockClear();
  become(boss);
});

const become = (user: LoginRecord, ...features: string[]) =>
  runInAction(() => {
    stores.userStore.user = user;
    stores.commonStore.features = features.map((id) => ({ id }));
  });

const clerk = () => ({ ...boss, userId: 103, roleCodes: 'clerk' });

test('a screen opens for whoever may see it', () => {
  const menu = new SideMenu(navigation);
  menu.open(menuTargets.accounts);
  expect(navigation.navigate).toHaveBeenCalledExactlyOnceWith('MyAccountScreen', {
    shopId: 11,
    accountsUseType: 'detail',
  });
  become(clerk());
  menu.open(menuTargets.accounts);
  expect(navigation.navigate).toHaveBeenCalledOnce();
  expect(Toast.show).toHaveBeenCalledExactlyOnceWith('您没有查看资金账户的权限');
});

test('the top of the menu leads to the user’s own record', async () => {
  new SideMenu(navigation).topViewTap();
  await vi.waitFor(() => expect(navigation.navigate).toHaveBeenCalledOnce());
  const [[name, params]] = navigation.navigate.mock.calls;
  expect([name, params.item.userName]).toEqual(['StaffDetailScreen', '李木子']);
});

test('the wallet opens for whoever may see it', async () => {
  become(clerk(), Features.wallet.main);
  await new SideMenu(navigation).onItemWalletClick();
  expect(vi.mocked(navigationRef.navigate).mock.lastCall?.[0]).toBe('WalletManagerScreen');
});

test.each<[string, Record<string, number | string>, string]>([
  ['is nobody', { payFlowQry: 1, staffIds: '102' }, 'WebScreen'],
  ['may look up nothing', { payFlowQry: 0, staffIds: '102,103' }, 'WebScreen'],
  [
    'was chosen',
    { payFlowQry: 1, payFlowQryPreMinutes: 20, staffIds: '102,103' },
    'OnlinePayFlowScreen',
  ],
])('without the wallet a clerk who %s gets %j: %s', async (_who, config, screen) => {
  ask('vx-rofa-payNotifyConfig-save', config);
  become(clerk());
  await new SideMenu(navigation).onItemWalletClick();
  const [[name, params]] = navigation.navigate.mock.calls;
  expect(name).toBe(screen);
  if (name === 'WebScreen') expect(params.url).toContain('#/collectionSubCode?token=');
  else expect(params).toEqual({ payFlowQryPreMinutes: 20 });
});

test('without an answer a clerk may look up nothing', async () => {
  const request = vi.spyOn(NetClient, 'post');
  const menu = new SideMenu(navigation);
  become(clerk());
  request.mockRejectedValueOnce(new Error('网络未连接'));
  await menu.onItemWalletClick();
  expect(Toast.show).toHaveBeenCalledExactlyOnceWith('您没有查看钱包的权限');
});
