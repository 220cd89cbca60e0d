import type { Params } from '../net/NetClient';
import { operation, type Rows } from '../net/operation';
import type { ReceiptParams } from '../purchase/ticket/ElectronDetailStore';

/** The tags of what the message centre shows. A number is a kind of bill, except for notices of the maker: -1 and 2087. */
export const MESSAGE_CENTRE_TAGS = [
  -1,
  1112,
  2087,
  3700,
  3800,
  3900,
  6300,
  7100,
  // What the user has begun himself.
  'asyncTask',
  'AITicket',
  'AILabel',
  'ticketBrief',
  'sellerAchieve',
  'salesDaily',
  'invWarning',
  'viceScanPay',
  'aiTryOn',
  'chainSpuPriceChanged',
  'chainSuppBind',
  'joinChainAuditCompleted',
  'chainPurDist',
  'chainAskBill',
  'chainMoveBill',
  'chainMoveInAskCreated',
  'chainMoveOutAskCreated',
  'chainSettBill',
  'chainReplenProposal',
  'chainDistTakeSpu',
  'chainDistSett',
  'chainLinkSuccess',
  'chainLinkUnbind',
  'chainLinkDistBill',
  'chainLinkAskBill',
  'chainDresSpecialChanged',
  'chainDresFlagValidChanged',
  'chainDresFlagInvalidChanged',
  'chainDresPurPriceChanged',
  'chainDresSalesPriceChanged',
  'chainLinkEditDistBill',
  // What only our own server tells.
  'chainLinkOrderEnded',
  'chainLinkReturn',
  'chainAsked',
  'supplierPaidBefore',
  'supplierPaidOrder',
  'goodsRestored',
  'goodsUnpriced',
  'purchaseUncosted',
  'sellerChanged',
];

/** What a message is about; each kind says some of it. */
export interface MessageBody extends Omit<ReceiptParams, 'type'> {
  askBillId?: number;
  /** For which of the reader's shops a delivery is. */
  shopId?: number | string;
  /** The purchase that was made of a delivery which its sender has taken back. */
  purBillId?: number;
  compId?: number;
  chainUniCode?: string;
  /** Of a bill or a link; of a transfer whether it comes or goes. */
  type?: number | string;
  flag?: number;
  isWr?: boolean;
  /** Goods that run low, that a head office has changed, or that nobody has priced. */
  goods?: { id: number; name: string }[];
  /** Of a task that the server has done. */
  jobType?: string;
  state?: number;
  name?: string;
  /** How many goods or customers a suggestion is about. */
  num?: number;
}

/** Something to read. */
export interface Message {
  id: number;
  /** "5000" for what the operations assistant suggests. */
  bizType?: string;
  title: string;
  content: string;
  createdDate: string;
  /** 0 once it was read. */
  unread: number;
  tagOne: string;
  /** What it is about, such as `billId` or `spuId`. */
  body?: MessageBody;
  /** Whose day a summary is about. */
  staffId?: number;
  proDate?: string;
  /** Lets its reader into the day's report. */
  token?: string;
  /** Where a message of the maker leads; with `isMkt` to a page of the app market. */
  linkUrl?: string;
  isMkt?: number;
  /** What the statistics of use call it. */
  umKey?: string;
}

/** A row of the task list. */
export interface AsyncTask {
  id: number;
  title: string;
  jobType: string;
  state: number;
  /** Per cent. */
  progress?: number;
  fileUrl?: string;
  startDate?: string;
  endDate?: string;
}

/** The names under which the server pushes messages to the user and to this device. */
export interface UserGuides {
  userEmbGuid?: string | number;
  deviceEmbGuid?: string | number;
}

const asyncTasks = operation<Rows<AsyncTask>>('vx-job-vxOnceJobInfoDubbo-listV1', {
  needEncryption: true,
});

export const messageApi = {
  registerForPush: operation<UserGuides>('vx-mdm-user-registerMessageCid'),
  fetchUnreadMessageCount: operation<{ val?: number }>('vx-rofa-message-getUnreadMsgCount'),
  fetchMessageList: operation<Rows<Message>>('vx-rofa-message-findMsgList'),
  fetchMessageDetail: operation<Message>('vx-rofa-message-getMessageById'),
  /** One message by its `msgIds`, or all. */
  updateUnreadMessageState: operation<{ othersRead?: boolean } | undefined>(
    'vx-rofa-message-makeMsg2Read',
  ),
  /** Several are read at once where the server knows `otherIds`, and one by one elsewhere. */
  async markRead([msgIds, ...others]: number[]) {
    const { data } = await messageApi.updateUnreadMessageState({
      msgIds,
      otherIds: others.join(),
    });
    if (data?.othersRead) return;
    for (const id of others) await messageApi.updateUnreadMessageState({ msgIds: id });
  },
  /** What the server does, or has done, without anybody waiting; `bizTypes` "EXPORT" are files. */
  fetchAsyncTaskList(params: Params) {
    return asyncTasks({ wrapper: true, ...params });
  },
};
