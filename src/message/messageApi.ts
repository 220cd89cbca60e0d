import type { Params } from '../net/NetClient';
import { RequestSvc } from '../net/RequestSvc';

/** The kinds of messages that a user reads in the message centre. */
export const SUM_TAG_ONES = [
  ...[-1, 1112, 2087, 3700, 3800, 3900, 6300, 7100],
  ...['AITicket', 'AILabel', 'ticketBrief', 'sellerAchieve', 'salesDaily', 'invWarning'],
  ...['viceScanPay', 'aiTryOn', 'chainSpuPriceChanged', 'chainSuppBind'],
  ...['joinChainAuditCompleted', 'chainPurDist', 'chainAskBill', 'chainMoveBill'],
  ...['chainMoveInAskCreated', 'chainMoveOutAskCreated', 'chainSettBill', 'chainReplenProposal'],
  ...['chainDistTakeSpu', 'chainDistSett', 'chainLinkSuccess', 'chainLinkUnbind'],
  ...['chainLinkDistBill', 'chainLinkAskBill', 'chainDresSpecialChanged'],
  ...['chainDresFlagValidChanged', 'chainDresFlagInvalidChanged', 'chainDresPurPriceChanged'],
  ...['chainDresSalesPriceChanged', 'chainLinkEditDistBill'],
];

export const messageApi = {
  uploadCid: (params: Params) =>
    RequestSvc.startRequest({ apiKey: 'vx-mdm-user-registerMessageCid', ...params }),
  fetchUnreadMessageCount: (params: Params) =>
    RequestSvc.startRequest<{ val?: number }>({
      apiKey: 'vx-rofa-message-getUnreadMsgCount',
      ...params,
    }),
};
