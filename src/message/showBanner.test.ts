import { beforeEach, expect, test, vi } from 'vitest';
import { AppAlert } from '../components/popup/AppAlert';
import type { FlashNoticeOptions } from '../components/popup/FlashNotice';
import { CommonStore } from '../core/CommonStore';
import { stores } from '../core/stores';
import { navigationRef } from '../navigation/navigationRef';
import { UserStore } from '../net/UserStore';
import { newestHeard, noteHeard } from './heardMessages';
import { MessageCenterStore } from './MessageCenterStore';
import { messageApi } from './messageApi';
import { tellMissed } from './missedMessages';
import { dropBanner, forgetBanner, showBanner, showBanners } from './showBanner';

const info = vi.hoisted(() => vi.fn<(options: FlashNoticeOptions) => void>());
vi.mock('../components/popup/FlashNotice', () => ({ FlashNotice: { info, hide: () => {} } }));
/** Those who look at another window, until they come back. */
const { away, comeBack } = vi.hoisted(() => {
  const listeners: (() => void)[] = [];
  const user = { isAway: false, listeners };
  return {
    away: user,
    comeBack() {
      user.isAway = false;
      for (const listener of listeners) listener();
    },
  };
});
vi.mock('react-native', async (original) => ({
  ...(await original<object>()),
  AppState: {
    get currentState() {
      return away.isAway ? 'background' : 'active';
    },
    addEventListener: (_event: string, listener: () => void) => away.listeners.push(listener),
  },
}));
const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();

beforeEach(() => {
  vi.clearAllMocks();
  stores.commonStore = new CommonStore();
  stores.userStore = new UserStore();
  stores.messageCenterStore = new MessageCenterStore();
});

test('a summary that has come leads to its day and counts as read; what has no words shows nothing', async () => {
  const read = vi.spyOn(stores.messageCenterStore, 'updateUnreadMessageState').mockResolvedValue();
  await showBanner({});
  expect(info).not.toHaveBeenCalled();
  const day = { proDate: '2026-05-04', staffId: 103 };
  const words = { title: '销售日报', content: '业绩260元' };
  await showBanner({ id: 7, ...words, ...day, tagOne: 'sellerAchieve' });
  const [[notice]] = info.mock.calls;
  expect(notice).toMatchObject({ message: '销售日报', description: '业绩260元' });
  notice.onPress?.();
  expect(navigate).toHaveBeenCalledWith('SellerDailyReportDetailScreen', day);
  expect(read).toHaveBeenCalledExactlyOnceWith(7);
});

test('who wants to read the shop’s report is asked first', async () => {
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  await showBanner({ title: '日报', tagOne: 'salesDaily' });
  info.mock.calls[0][0].onPress?.();
  expect(alert.mock.calls[0][2]).toHaveLength(2);
  expect(navigate).not.toHaveBeenCalled();
});

test('the next user sees nothing of what was on its way', async () => {
  const shown = showBanner({ title: '收款到账' });
  stores.commonStore = Object.assign(new CommonStore(), { unitId: 2 });
  await shown;
  expect(info).not.toHaveBeenCalled();
});

const shown = () => info.mock.calls.map(([{ message }]) => message);

test('what comes while nobody looks waits, and several are one', async () => {
  away.isAway = true;
  await showBanner({ id: 1, title: '收款到账' });
  expect(shown()).toEqual([]);
  comeBack();
  await vi.waitFor(() => expect(shown()).toEqual(['收款到账']));
  comeBack();

  away.isAway = true;
  await showBanner({ id: 2, title: '收款到账' });
  // The connection was lost, too.
  showBanners([3, 4].map((id) => ({ id, title: '收款到账' })));
  forgetBanner({ id: 3 });
  comeBack();
  await vi.waitFor(() => expect(shown()).toEqual(['收款到账', '您有2条新消息']));

  away.isAway = true;
  await showBanner({ id: 5, title: '给上一位' });
  dropBanner();
  comeBack();
  away.isAway = false;
  await showBanner({ id: 6, title: '给下一位' });
  expect(shown().slice(2)).toEqual(['给下一位']);
});

test('who closes the page before he looks is told at the next start, and only once', async () => {
  const rows = [{ id: 11, title: '收款到账', unread: 1 }];
  vi.spyOn(messageApi, 'fetchMessageList').mockResolvedValue({ data: { rows } } as never);
  await noteHeard([10]);
  away.isAway = true;
  await showBanner(rows[0]);
  // The connection was lost meanwhile.
  await tellMissed();
  dropBanner();
  away.isAway = false;
  await tellMissed();
  await vi.waitFor(() => expect(shown()).toEqual(['收款到账']));
  await vi.waitFor(async () => expect(await newestHeard()).toBe(11));
  await tellMissed();
  expect(shown()).toEqual(['收款到账']);
});
