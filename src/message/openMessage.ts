import { navigationRef } from '../navigation/navigationRef';
import type { Message } from './messageApi';

const PAGES: Record<string, (message: Partial<Message>) => unknown> = {
  sellerAchieve: ({ proDate, staffId }) =>
    navigationRef.navigate('SellerDailyReportDetailScreen', { proDate, staffId }),
  viceScanPay: async () => (await import('./jumpToWallet')).jumpToWallet(),
};

/** Opens what a message is about; most say all there is to say. */
export const openMessage = (message: Partial<Message>) => PAGES[message.tagOne ?? '']?.(message);
