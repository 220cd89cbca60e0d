import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { jumpToConsumer } from '../customer/jumpHelper';
import { navigationRef } from '../navigation/navigationRef';
import type { MessageBody } from './messageApi';

const { purchase, sale, apply, transferIn, diary, funcSetting } = Features;

interface Page {
  screen: string;
  /** What its page asks for as well. */
  right?: string;
  params?: (body: MessageBody) => object;
}

const chain = ({ chainUniCode }: MessageBody) => ({ chainUniCode });
const ofLink = ({ flag }: MessageBody) => ({ isWr: true, flag });
const transfer = ({ billId, type }: MessageBody) => ({ id: billId, type });

const storage: Page = {
  screen: 'ChainGoodsStockInScreen',
  right: purchase.chainSaleGoods,
  params: ({ flag }) => ({ flag }),
};
const takenIn: Page = {
  screen: 'PurchaseDetailsScreen',
  right: purchase.query,
  params: ({ purBillId }) => ({ billId: purBillId }),
};
const asked: Page = {
  screen: 'ChainAskGoodsDetailsScreen',
  right: apply.add,
  params: ({ billId }) => ({ id: billId }),
};
const link: Page = { screen: 'WrAssociateUpstreamScreen', right: funcSetting.setting };
const request: Page = {
  screen: 'ChainTransfersTabScreen',
  right: transferIn.chainAskGoodsTab,
  params: () => ({ topModeIndex: 1 }),
};

const deliveryTags = ['chainPurDist', 'chainLinkDistBill', 'chainLinkEditDistBill'];

/** Whoever has the shop's deliveries before him sees them as they are by now. */
export function followDeliveries(tagOne?: string) {
  if (tagOne && deliveryTags.includes(tagOne)) EventBus.emit(EventTypes.SYNC_CHAIN_BILL);
}

/** By the tag of a message what a head office or a wholesaler has done, and where it is read. */
const CHAIN_PAGES: Record<string, Page> = {
  joinChainAuditCompleted: { screen: 'ChainSetDetailScreen', params: chain },
  chainSuppBind: {
    screen: 'ChainBindUpstreamScreen',
    right: funcSetting.setting,
    params: chain,
  },
  chainPurDist: storage,
  chainLinkDistBill: { ...storage, params: ofLink },
  chainLinkEditDistBill: { ...storage, params: ofLink },
  chainLinkOrderEnded: {
    screen: 'PurchaseOrderDetailsScreen',
    right: purchase.query,
    params: ({ billId }) => ({ key: billId }),
  },
  supplierPaidBefore: {
    screen: 'PurchaseDetailsScreen',
    right: purchase.query,
    params: ({ billId }) => ({ billId }),
  },
  supplierPaidOrder: {
    screen: 'PurchaseOrderDetailsScreen',
    right: purchase.query,
    params: ({ billId }) => ({ key: billId }),
  },
  chainLinkReturn: {
    screen: 'SaleBillDetailsV2Screen',
    right: sale.query,
    params: ({ billId }) => ({ billId }),
  },
  chainAskBill: asked,
  chainLinkAskBill: asked,
  chainReplenProposal: {
    screen: 'ChainReplenishScreen',
    right: apply.add,
    params: ({ isWr }) => ({ isWr }),
  },
  chainMoveBill: {
    screen: 'ChainTransfersDetailsScreen',
    right: transferIn.chainTransferTab,
    params: transfer,
  },
  chainMoveInAskCreated: request,
  chainMoveOutAskCreated: {
    ...request,
    params: () => ({ topModeIndex: 1, isIncoming: true }),
  },
  chainSettBill: { screen: 'ChainCheckBalanceNoteScreen', right: diary.chainCheckBalanceNote },
  chainDistTakeSpu: { screen: 'PickupDetailScreen', right: diary.distributionCenter },
  chainDistSett: {
    screen: 'DistributionReconciliationScreen',
    right: diary.distributionCenter,
  },
  chainLinkSuccess: link,
  chainLinkUnbind: link,
};

function open({ screen, right, params }: Page, body: MessageBody = {}) {
  if (right && !PermissionSvc.hasPermissionAndShowMessage(right)) return;
  const { shopId } = stores.commonStore;
  if (body.shopId && String(body.shopId) !== String(shopId)) throw new Error(t('changeToItsShop'));
  navigationRef.navigate(screen, params?.(body));
}

export const chainPages = Object.fromEntries(
  Object.entries(CHAIN_PAGES).map(([tag, page]) => {
    // A wholesaler reads of somebody whom he supplies, and has him among his customers.
    const read = ({ body }: { body?: MessageBody }) =>
      body?.compId ? jumpToConsumer(body.compId) : open(body?.purBillId ? takenIn : page, body);
    return [tag, read];
  }),
);
