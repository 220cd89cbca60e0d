import { AppAlert } from '../components/popup/AppAlert';
import { showError } from '../components/popup/showError';
import { navigationRef } from '../navigation/navigationRef';
import type { Message } from './messageApi';
import { JumPages, QkH5Svc } from './QkH5Svc';

/** What a row, a banner or a tapped notification says. */
export type ReadMessage = Partial<Message>;

/** By its tag the page that a message leads to. What it is about stands in its `body`. */
const PAGES: Record<string, (message: ReadMessage) => unknown> = {
  3700: ({ body }) => navigationRef.navigate('TransfersDetailsScreen', transfer(body)),
  3800: ({ body }) => navigationRef.navigate('ChainTransfersDetailsScreen', transfer(body)),
  salesDaily: ({ title, content, body, ...custom }) =>
    QkH5Svc.getInstance().jumpTo(JumPages.DIARY_REPORT, navigationRef, custom),
  sellerAchieve: ({ proDate, staffId }) =>
    navigationRef.navigate('SellerDailyReportDetailScreen', { proDate, staffId }),
  ticketBrief: ({ body }) => navigationRef.navigate('ElectronDetail', body),
  viceScanPay: async () => (await import('./jumpToWallet')).jumpToWallet(),
};

const transfer = ({ billId, type }: ReadMessage['body'] = {}) => ({ id: billId, type });

/** Opens what a message is about; without a page of its own, its text. */
export async function openMessage(message: ReadMessage) {
  const open = PAGES[message.tagOne ?? ''];
  try {
    if (open) await open(message);
    else AppAlert.alert(message.title, message.content);
  } catch (error) {
    showError(error);
  }
}
