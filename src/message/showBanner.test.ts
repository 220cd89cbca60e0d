import { beforeEach, expect, test, vi } from 'vitest';
import { AppAlert } from '../components/popup/AppAlert';
import type { FlashNoticeOptions } from '../components/popup/FlashNotice';
import { CommonStore } from '../core/CommonStore';
import { stores } from '../core/stores';
import { navigationRef } from '../navigation/navigationRef';
import { UserStore } from '../net/UserStore';
import { MessageCenterStore } from './MessageCenterStore';
import { showBanner } from './showBanner';

const info = vi.hoisted(() => vi.fn<(options: FlashNoticeOptions) => void>());
vi.mock('../components/popup/FlashNotice', () => ({ FlashNotice: { info } }));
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
