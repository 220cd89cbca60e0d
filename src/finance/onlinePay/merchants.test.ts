import '../../core/saving/watchChanges';
import { runInAction } from 'mobx';
import { beforeEach, expect, test, vi } from 'vitest';
import { decideOutside } from '../../../server/core/background/outsideWork';
import { savePicture } from '../../../server/core/documents/pictures';
import { sentCode } from '../../../server/core/people/smsCodes';
import { records } from '../../../server/core/records/record';
import { openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { stores } from '../../core/stores';
import { UploadSvc } from '../../net/UploadSvc';
import { AuthImageType, AuthInfoType, AuthSaveType, EPaymentStore } from './EPaymentStore';
import { MerchantShopStore } from './MerchantShopStore';
import { merchantApi } from './merchantApi';
import { PaymentMerchantStore } from './PaymentMerchantStore';
import { pageAddress } from './pageAddress';

beforeEach(async () => {
  vi.restoreAllMocks();
  await openTestShop();
  runInAction(() => {
    stores.commonStore.docURL = 'http://shop.test/';
  });
  vi.spyOn(UploadSvc, 'uploadFile').mockImplementation(async (uri) =>
    savePicture('image/jpeg', Buffer.from(uri)),
  );
});

const cardIs = (data: object | null) =>
  vi.spyOn(merchantApi, 'identifyIDCard').mockResolvedValue({ code: 0, data } as never);
const idOf = ({ ownerName, ownerIdCard, ownerIdCardValid }: EPaymentStore['subMchData']) =>
  [ownerName, ownerIdCard, ownerIdCardValid].join();

test('three steps, a code and the check make a merchant; what is unsaved survives each save', async () => {
  const store = new EPaymentStore();
  await expect(store.saveShopInfo(AuthSaveType.BANK)).rejects.toThrow();
  await store.fetchShopInfo();
  store.setAuthValue('13800000001', AuthInfoType.PHONE);

  cardIs({ name: '李木子', id: '330100199001010017', validDate: '2018.03.12-2038.03.12' });
  await store.uploadImage('people', AuthImageType.IDCARD_PEOPLE);
  expect(merchantApi.identifyIDCard).not.toHaveBeenCalled();
  await store.uploadImage('emblem', AuthImageType.IDCARD_EMBLEM);
  await vi.waitFor(() => expect(idOf(store.subMchData)).toBe('李木子,330100199001010017,20380312'));
  await store.saveShopInfo(AuthSaveType.ID);
  expect(store.applyFlowData.map(({ isDone }) => isDone)).toEqual([true, false, false]);
  expect(store.subMchData.ownerPhone).toBe('13800000001');

  expect(store.faultOf(AuthSaveType.SHOP)).toBe('checkRequire');
  await store.uploadImage('front', AuthImageType.SHOP_IMG);
  await store.uploadImage('inside', AuthImageType.SHOP_INSIDE_IMG);
  store.enter({
    provCode: '33',
    cityCode: '3301',
    areaCode: '330106',
    addrDetail: '万象城',
    subMchAddress: '杭州万象城',
  });
  await store.saveShopInfo(AuthSaveType.SHOP);
  vi.spyOn(merchantApi, 'identifyBankCard').mockResolvedValue({
    code: 0,
    data: { cardNo: '6225880000001234', cardBank: '招商银行(储蓄卡)' },
  } as never);
  await store.uploadImage('bank', AuthImageType.BANK_CARD);
  await vi.waitFor(() => expect(store.subMchData.bankName).toBe('招商银行'));
  await store.saveShopInfo(AuthSaveType.BANK);
  expect([store.isReady, store.hasChanges]).toEqual([true, false]);

  // A field that was only looked at is reported as well.
  store.setAuthValue('13800000001', AuthInfoType.PHONE);
  expect([store.isReady, store.hasChanges]).toEqual([true, false]);
  store.setAuthValue('13800000002', AuthInfoType.PHONE);
  expect([store.isReady, store.hasChanges]).toEqual([false, true]);
  expect(store.applyFlowData.map(({ isDone }) => isDone)).toEqual([true, false, true]);
  store.setAuthValue('13800000001', AuthInfoType.PHONE);

  await store.requestSMS();
  await expect(store.submitEPayment('0')).rejects.toThrow('验证码错误');
  await store.submitEPayment(String(sentCode('13800000001', 'merchant')));
  await store.fetchShopInfo();
  expect([store.isBeingChecked, store.isReady]).toEqual([true, false]);
  decideOutside(Number.POSITIVE_INFINITY);
  const merchants = new PaymentMerchantStore();
  await merchants.reload();
  expect(merchants.dataSource.map(({ state }) => state).sort()).toEqual([-1, 3, 3]);
});

test.each([
  ['valid', { name: '李', id: '1', validDate: '2018.01.01-2099.12.31' }, '李,1,20991231', ''],
  ['expired', { name: '李', id: '1', validDate: '2010.01.01-2020.01.01' }, ',,', 'idCardExpired'],
  ['without a period', { name: '李', id: '1' }, ',,', 'idCardUnreadable'],
  [
    'without a number',
    { name: '李', validDate: '2018.01.01-2099.12.31' },
    ',,',
    'idCardUnreadable',
  ],
  ['not recognised at all', null, ',,', 'idCardUnreadable'],
])('a card that is %s', async (_what, read, fields, error) => {
  const store = new EPaymentStore();
  cardIs(read);
  await store.readIdCard();
  expect([idOf(store.subMchData), store.idError]).toEqual([fields, error]);
});

test('the newest photo counts, and a failed reading says so', async () => {
  const store = new EPaymentStore();
  let answerFirst: (reply: never) => void = () => undefined;
  vi.spyOn(merchantApi, 'identifyBankCard')
    .mockImplementationOnce(
      () =>
        new Promise((resolve) => {
          answerFirst = resolve;
        }),
    )
    .mockResolvedValueOnce({ code: 0, data: { cardNo: '2', cardBank: '工商银行' } } as never)
    .mockRejectedValueOnce(new Error('offline'));
  const first = store.readBankCard();
  await store.readBankCard();
  answerFirst({ code: 0, data: { cardNo: '1', cardBank: '农业银行(卡)' } } as never);
  await first;
  expect(store.subMchData).toMatchObject({ bankAccountNo: '2', bankName: '' });

  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  await store.readBankCard();
  expect([store.bankError, alert.mock.calls.length]).toEqual(['bankCardUnreadable', 1]);
});

test('a merchant keeps his shops when they could not be loaded', async () => {
  const [{ id }] = records('merchant', { state: 3 }, { unitId: 1 } as never);
  const served = () => records('merchant', { id }, { unitId: 1 } as never)[0].shopIds;
  const store = new MerchantShopStore(id);
  vi.spyOn(merchantApi, 'listShops').mockRejectedValueOnce(new Error('offline'));
  await expect(store.getMerchantShopList()).rejects.toThrow('offline');
  await expect(store.saveUseShop()).rejects.toThrow();
  expect(served()).toEqual([11]);

  await store.getMerchantShopList();
  store.toggleChecked(11);
  expect(store.hasChanges).toBe(true);
  store.toggleChecked(11);
  expect(store.hasChanges).toBe(false);
  store.toggleChecked(12);
  await store.saveUseShop();
  expect([served(), store.hasChanges]).toEqual([[11, 12], false]);

  runInAction(() => {
    store.shopList = [
      { id: 11, name: '', useFlag: 2 },
      { id: 12, name: '' },
    ];
  });
  for (const shop of [11, 12]) store.toggleChecked(shop);
  expect(store.shopList.map(({ useFlag }) => useFlag)).toEqual([2, 1]);
});

test.each([
  ['7', 'token=a%26b%3D&bizLine=rofa&merchantId=7&bizId=1&permission='],
  [undefined, 'token=a%26b%3D&bizLine=rofa&bizId=1&callbackUrl=http%3A%2F%2Fx%2F&permission='],
])('the page of merchant %s gets its values whole', (merchantId, query) => {
  const page = { mockToken: 'a&b=', bizLine: 'rofa', bizId: '1', callbackUrl: 'http://x/' };
  const address = pageAddress({ ...page, merchantId });
  expect(address).toContain(`?${query}`);
  expect(JSON.parse(new URL(address).searchParams.get('qkExtParams') ?? '')).toEqual({ unitId: 1 });
});
