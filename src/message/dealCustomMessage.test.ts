import { expect, test, vi } from 'vitest';
import type { FlashNoticeOptions } from '../components/popup/FlashNotice';
import { navigationRef } from '../navigation/navigationRef';
import { dealCustomMessage } from './dealCustomMessage';

const info = vi.hoisted(() => vi.fn<(options: FlashNoticeOptions) => void>());
vi.mock('../components/popup/FlashNotice', () => ({ FlashNotice: { info } }));

test('a summary that has come leads to its day; what has no words shows nothing', async () => {
  const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
  await dealCustomMessage({ msgBean: { bizType: 'message' } });
  expect(info).not.toHaveBeenCalled();
  const apnsCustomMsg = { proDate: '2026-05-04', staffId: 103 };
  const body = { title: '销售日报', text: '业绩260元' };
  await dealCustomMessage({ msgBean: { body, apnsCustomMsg }, metas: { tagOne: 'sellerAchieve' } });
  const [[notice]] = info.mock.calls;
  expect(notice).toMatchObject({ message: '销售日报', description: '业绩260元' });
  notice.onPress?.();
  expect(navigate).toHaveBeenCalledWith('SellerDailyReportDetailScreen', apnsCustomMsg);
});
