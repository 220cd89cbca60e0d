import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openTestShop } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { Toast } from '../components/popup/Toast';
import { AppConfig } from '../core/AppConfig';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { navigationRef } from '../navigation/navigationRef';
import { chainPages } from './chainPages';
import { MESSAGE_CENTRE_TAGS } from './messageApi';
import { openMessage, type ReadMessage, readMessage } from './openMessage';

beforeAll(() => openTestShop());

const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
beforeEach(() => vi.clearAllMocks());

const day = { proDate: '2026-05-04', staffId: 103 };
const receipt = { sn: 'A1', epid: 3, billId: 8, type: '1' };
const order = 'integral_mall_app_h5/#/mall/order';

test.each<[string, ReadMessage, string, object]>([
  ['a seller’s day', { tagOne: 'sellerAchieve', ...day }, 'SellerDailyReportDetailScreen', day],
  [
    'a transfer',
    { tagOne: '3700', body: { billId: 5, type: 2 } },
    'TransfersDetailsScreen',
    { id: 5, type: 2 },
  ],
  [
    'goods that another shop wants',
    { tagOne: '3900', body: { askBillId: 6 } },
    'ApplyGoodsDetailsScreen',
    { id: 6 },
  ],
  ['a receipt', { tagOne: 'ticketBrief', body: receipt }, 'ElectronDetail', receipt],
  [
    'goods that ran low',
    { tagOne: 'invWarning', body: { goods: [{ id: 4, name: '衬衫' }] } },
    'GoodsDetailsScreen',
    { type: 'check', goodsId: 4 },
  ],
  [
    'goods that nobody has priced',
    { tagOne: 'goodsUnpriced', body: { goods: [{ id: 4, name: '衬衫' }] } },
    'GoodsIndexScreen',
    { filter: { tenantSpuIds: '4', stdpriceLte: 0 } },
  ],
  [
    'a purchase without costs',
    { tagOne: 'purchaseUncosted', body: { billId: 7 } },
    'PurchaseDetailsScreen',
    { billId: 7 },
  ],
  [
    'a batch',
    { tagOne: 'asyncTask', body: { jobType: 'batchDeleteSpu', name: '批量删除货品' } },
    'GoodsBatchDelRecordScreen',
    undefined as never,
  ],
  ['what was tried on', { tagOne: 'aiTryOn' }, 'AiTryOnScreen', { screen: 'AiTryOnRecordScreen' }],
  ['what was missed', { tagOne: 'missed' }, 'MessageCenterScreen', undefined as never],
  [
    'the shop’s report',
    { tagOne: 'salesDaily', title: '日报', token: 't', proDate: '2026-05-04' },
    'WebScreen',
    {
      url: expect.stringMatching(
        /\/web\/qkh5\/#\/diaryReport\?extParams=%7B.*%22token%22%3A%22t%22/,
      ),
    },
  ],
  [
    'an order of the brand mall',
    { tagOne: '1112', body: { billId: 88 } },
    'VipShopWebScreen',
    {
      url: expect.stringContaining(`${order}/88/1/order-detail?shopId=11&staffId=101&orderFlag=2`),
    },
  ],
  [
    'an order of the points mall',
    { tagOne: '6300', body: { billId: 88 } },
    'VipShopWebScreen',
    { url: expect.stringMatching(/order\/88\/0\/order-detail\?shopId=11&staffId=101$/) },
  ],
  [
    'a link with a token that ends in "=="',
    { tagOne: '-1', linkUrl: 'https://shop.test/a?k=YQ==#b' },
    'WebScreen',
    { url: 'https://shop.test/a?k=YQ==#b' },
  ],
  [
    'the link of a notice that has no page',
    { tagOne: '2087', linkUrl: 'https://shop.test/news' },
    'WebScreen',
    { url: 'https://shop.test/news' },
  ],
  [
    'a page of the app market',
    { tagOne: '-1', isMkt: 1, linkUrl: `${AppConfig.amktweb}/p?theme=1&k=YQ==#b` },
    'WebScreen',
    { url: expect.stringMatching(/\/p\?theme=ff5500&k=YQ==&mktToken=.+&appName=qkrv&ts=\d+#b$/) },
  ],
  [
    'what the operations assistant suggests',
    { tagOne: 'activeCust' },
    'OperationsAssistant',
    { params: { type: 'CUST', subType: 'activeCust' } },
  ],
])('%s is opened', async (_what, message, screen, params) => {
  await openMessage(message);
  expect(alert).not.toHaveBeenCalled();
  expect(navigate).toHaveBeenCalledOnce();
  const [name, given] = navigate.mock.calls[0];
  expect(name).toBe(screen);
  if (params) expect(given).toMatchObject(params);
});

test.each([
  ['chainLinkDistBill', {}, 'ChainGoodsStockInScreen', { isWr: true }],
  ['chainLinkDistBill', { billId: 5, purBillId: 7 }, 'PurchaseDetailsScreen', { billId: 7 }],
  ['chainMoveOutAskCreated', {}, 'ChainTransfersTabScreen', { topModeIndex: 1, isIncoming: true }],
  ['joinChainAuditCompleted', { chainUniCode: 'Q' }, 'ChainSetDetailScreen', { chainUniCode: 'Q' }],
])('what an upstream did (%s) leads to its page', async (tagOne, body, screen, params) => {
  const message = { tagOne, title: '连锁', content: '内容', body };
  await openMessage(message);
  expect(navigate).toHaveBeenCalledExactlyOnceWith(screen, params);
});

test.each([
  ['3700', Features.transferIn.query],
  ['asyncTask', Object.values(Features.goods)],
  ['3800', Features.transferIn.chainTransferTab],
  ['chainMoveOutAskCreated', Features.transferIn.chainAskGoodsTab],
  ['ticketBrief', Features.purchase.query],
])('who may not see what a message is about isn’t led there (%s)', async (tagOne, rights) => {
  const may = vi
    .spyOn(PermissionSvc, 'hasPermission')
    .mockImplementation((one) => ![rights].flat().includes(one));
  const toast = vi.spyOn(Toast, 'show').mockReturnValue();
  await openMessage({ tagOne, body: { billId: 5, type: 2, jobType: 'batchDeleteSpu' } });
  // Which right it takes is read first.
  await vi.waitFor(() => expect(toast).toHaveBeenCalledOnce(), { timeout: 60_000 });
  expect(navigate).not.toHaveBeenCalled();
  may.mockRestore();
});

test('what was delivered to another shop of the reader sends him there', async () => {
  const toast = vi.spyOn(Toast, 'show').mockReturnValue();
  const open = (shopId: number | string) =>
    openMessage({ tagOne: 'chainLinkDistBill', body: { shopId } });
  await open(12);
  expect(navigate).not.toHaveBeenCalled();
  expect([...toast.mock.calls, ...alert.mock.calls].flat()).toContain('请切换到对应门店后再操作');
  await open(11);
  await open('11');
  expect(navigate).toHaveBeenCalledTimes(2);
});

test('several goods that ran low are chosen from', async () => {
  const goods = [
    { id: 4, name: '衬衫' },
    { id: 9, name: '长裤' },
  ];
  await openMessage({ tagOne: 'invWarning', body: { goods } });
  const [[menu, params]] = navigate.mock.calls;
  expect([menu, params?.options]).toEqual(['MenuScreen', ['衬衫', '长裤']]);
  params?.onSelect(1);
  expect(navigate).toHaveBeenLastCalledWith('GoodsDetailsScreen', { type: 'check', goodsId: 9 });
});

test.each([
  ['no page', { tagOne: '2087' }],
  ['a link that is missing', { tagOne: '-1' }],
  ['a name that every object has', { tagOne: 'constructor' }],
])('a message with %s shows its text', async (_what, message) => {
  await openMessage(
    readMessage({ msgBean: { body: { title: '通知', text: '内容' } }, metas: message }),
  );
  expect(navigate).not.toHaveBeenCalled();
  expect(alert).toHaveBeenCalledExactlyOnceWith('通知', '内容');
});

test('what other businesses tell stands in the message centre, too', () => {
  const listed = MESSAGE_CENTRE_TAGS.map(String);
  expect(Object.keys(chainPages).filter((tag) => !listed.includes(tag))).toEqual([]);
});
