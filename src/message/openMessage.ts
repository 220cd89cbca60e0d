import { headOf, type SuggestionKind, suggestionKinds } from '../ai/operations/suggestionKinds';
import { TransfersTypes } from '../bill/history/transfers/TransfersTypes';
import { AppAlert } from '../components/popup/AppAlert';
import { showError } from '../components/popup/showError';
import { withLoading } from '../components/popup/withLoading';
import { AppMarketConfig } from '../core/market/AppMarketConfig';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { track } from '../core/usage/track';
import { ownedNavigation } from '../duo/ownedNavigation';
import { withMarketFields } from '../marketing/openMarketPage';
import { navigationRef } from '../navigation/navigationRef';
import { chainPages } from './chainPages';
import type { Message } from './messageApi';
import { fileAddress, openTask } from './openTask';
import type { PushMessage } from './pushMessageCenter';
import { JumPages, QkH5Svc } from './QkH5Svc';

/** What a row, a banner or a tapped notification says. */
export type ReadMessage = Partial<Message>;

/** Gives `false` where there is nothing to open, so that the text itself is shown. */
type Open = (message: ReadMessage) => unknown;

const navigate = (name: string, params?: object) => navigationRef.navigate(name, params);
/** For pages that something has to be loaded for. */
const later = () => ownedNavigation(navigationRef as never);

const { transferIn, transferOut } = Features;

const openTransfer: Open = ({ body }) => {
  const isIncoming = body?.type === TransfersTypes.IN;
  const right = (isIncoming ? transferIn : transferOut).query;
  if (!PermissionSvc.hasPermissionAndShowMessage(right)) return;
  navigate('TransfersDetailsScreen', { id: body?.billId, type: body?.type });
};

const openRequisition: Open = ({ body }) => {
  if (!body?.askBillId) return false;
  if (!PermissionSvc.hasPermissionAndShowMessage(Features.apply.receiveCheck)) return;
  navigate('ApplyGoodsDetailsScreen', { id: body.askBillId });
};

const openReceipt: Open = ({ body }) => {
  if (!PermissionSvc.hasPermissionAndShowMessage(Features.purchase.query)) return;
  navigate('ElectronDetail', body);
};

const openChainTransfer: Open = ({ body }) => {
  if (!PermissionSvc.hasPermissionAndShowMessage(transferIn.chainTransferTab)) return;
  navigate('ChainTransfersDetailsScreen', { id: body?.billId, type: body?.type });
};

/** An order of the shop's mall lies with the app market. */
const openMallOrder =
  (kind: 'points' | 'brand'): Open =>
  ({ body }) =>
    withLoading(async () => {
      const navigation = later();
      await AppMarketConfig.loadVipShopUrl();
      const { shopId, userId } = stores.commonStore;
      const isBrand = kind === 'brand';
      const fields = { shopId, staffId: userId, orderFlag: isBrand ? 2 : '' };
      const query = Object.entries(fields).flatMap(([name, value]) =>
        value ? `${name}=${value}` : [],
      );
      const order = `${body?.billId}/${isBrand ? 1 : 0}/order-detail?${query.join('&')}`;
      const url = `${AppMarketConfig.vipShopUrl}/integral_mall_app_h5/#/mall/order/${order}`;
      navigation.navigate('VipShopWebScreen', { url });
    });

const openLink: Open = ({ linkUrl, isMkt, umKey }) => {
  if (!linkUrl) return false;
  const navigation = later();
  track('UA_ALERT', { action: `message-${umKey}` });
  return withLoading(async () => {
    const address = fileAddress(linkUrl);
    const url = isMkt ? await withMarketFields(address) : address;
    navigation.navigate('WebScreen', { url });
  });
};

/** Several goods can have run low at once. */
const openGoods: Open = ({ body }) => {
  const goods = body?.goods ?? [];
  const open = (index: number) =>
    navigate('GoodsDetailsScreen', { type: 'check', goodsId: goods[index].id });
  if (goods.length < 2) return goods.length ? open(0) : false;
  navigate('MenuScreen', { options: goods.map(({ name }) => name), onSelect: open });
};

/** Those that somebody has priced meanwhile are left out. */
const openUnpriced: Open = ({ body }) => {
  if (!PermissionSvc.hasPermissionAndShowMessage(Features.goods.query)) return;
  const tenantSpuIds = (body?.goods ?? []).map(({ id }) => id).join();
  navigate('GoodsIndexScreen', { filter: { tenantSpuIds, stdpriceLte: 0 } });
};

const openPurchase: Open = ({ body }) => {
  if (!PermissionSvc.hasPermissionAndShowMessage(Features.purchase.query)) return;
  navigate('PurchaseDetailsScreen', { billId: body?.billId });
};

/** A head office has changed goods that the shop has too. */
const CHANGED_IN_CHAIN = [
  'chainSpuPriceChanged',
  'chainDresPurPriceChanged',
  'chainDresSalesPriceChanged',
  'chainDresSpecialChanged',
  'chainDresFlagValidChanged',
  'chainDresFlagInvalidChanged',
];

const openCentre: Open = () =>
  navigationRef.getCurrentRouteName() === 'MessageCenterScreen'
    ? false
    : navigate('MessageCenterScreen');

const openSuggestion: Open = ({ tagOne: subType }) => {
  if (!PermissionSvc.hasPermissionAndShowMessage(Features.customer.operations)) return;
  const params = { type: headOf(subType as SuggestionKind), subType };
  navigate('OperationsAssistant', { screen: 'OADetailScreen', params });
};

/** By its tag the page that a message leads to. What it is about stands in its `body`. */
const PAGES: Record<string, Open> = {
  '-1': openLink,
  1112: openMallOrder('brand'),
  3700: openTransfer,
  3800: openChainTransfer,
  3900: openRequisition,
  6300: openMallOrder('points'),
  7100: openCentre,
  asyncTask: ({ body }) => openTask(body as Parameters<typeof openTask>[0]),
  invWarning: openGoods,
  goodsRestored: openGoods,
  goodsUnpriced: openUnpriced,
  purchaseUncosted: openPurchase,
  missed: () => navigate('MessageCenterScreen'),
  AILabel: () => navigationRef.navigate('TaskListScreen'),
  aiTryOn: () => navigate('AiTryOnScreen', { screen: 'AiTryOnRecordScreen' }),
  AITicket: () => navigationRef.navigate('AITicketScreen'),
  salesDaily: ({ title, content, body, ...custom }) =>
    QkH5Svc.getInstance().jumpTo(JumPages.DIARY_REPORT, later(), custom),
  sellerAchieve: ({ proDate, staffId }) =>
    navigate('SellerDailyReportDetailScreen', { proDate, staffId }),
  ticketBrief: openReceipt,
  viceScanPay: async () => (await import('./jumpToWallet')).jumpToWallet(),
  ...chainPages,
  ...Object.fromEntries(CHANGED_IN_CHAIN.map((kind) => [kind, openGoods])),
  ...Object.fromEntries(suggestionKinds.map((kind) => [kind, openSuggestion])),
};

/** What a pushed message says, in the words of the list. */
export function readMessage({ msgBean, metas }: PushMessage): ReadMessage {
  const { title, text, ...body } = msgBean?.body ?? {};
  const { id, apnsCustomMsg } = msgBean ?? {};
  return { id, title, content: text, tagOne: metas?.tagOne, body, ...apnsCustomMsg };
}

/** Opens what a message is about, or its link; without either, its text. */
export async function openMessage(message: ReadMessage) {
  const { tagOne = '' } = message;
  const open = Object.hasOwn(PAGES, tagOne) ? PAGES[tagOne] : openLink;
  try {
    if ((await open(message)) === false) AppAlert.alert(message.title, message.content);
  } catch (error) {
    showError(error);
  }
}
