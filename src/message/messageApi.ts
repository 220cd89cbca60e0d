import type { Json } from '../core/Json';
import { operation, type Rows } from '../net/operation';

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

/** Something to read. */
export interface Message {
  id: number;
  title: string;
  content: string;
  createdDate: string;
  /** 0 once it was read. */
  unread: number;
  tagOne: string;
  /** What it is about, such as `billId` or `spuId`. */
  body?: Json;
  /** Whose day a summary is about. */
  staffId?: number;
  proDate?: string;
  /** By which the shop's report knows its reader. */
  token?: string;
}

/** Under which the server addresses the user and this device. */
export interface UserGuids {
  userEmbGuid?: string | number;
  deviceEmbGuid?: string | number;
}

export const messageApi = {
  uploadCid: operation<UserGuids>('vx-mdm-user-registerMessageCid'),
  fetchUnreadMessageCount: operation<{ val?: number }>('vx-rofa-message-getUnreadMsgCount'),
  fetchMessageList: operation<Rows<Message>>('vx-rofa-message-findMsgList'),
  /** One message by its `msgIds`, or all. */
  updateUnreadMessageState: operation('vx-rofa-message-makeMsg2Read'),
};
