/*
 * Runs the apply store against the test server's own records, from the first draft to approval,
 * and through failures on the way. Before each test a fresh shop and store are set up in unit 2,
 * and fill() writes a complete application without a licence. The tests then check both what the
 * store says and how many records the server kept, since a repeated submit must not leave a second
 * one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { decideOutside } from '../../../server/core/background/outsideWork';
import { savePicture } from '../../../server/core/documents/pictures';
import { records } from '../../../server/core/records/record';
import { ask, openTestShop } from '../../bill/testShop';
import { getRegion } from '../../core/parameters/systemLoaders';
import { stores } from '../../core/stores';
import type { LoginRecord } from '../../net/LoginRecord';
import { OnlinePayApplyStore } from './OnlinePayApplyStore';
import { payApplyApi } from './payApplyApi';

let store: OnlinePayApplyStore;
/**
 * Never set back, so each picture has bytes of its own: "photo 1", "photo 2" and so on. The
 * refusal below depends on two photos being the same, so the others must differ.
 */
let photos = 0;

function photo() {
  photos += 1;
  return savePicture('image/jpeg', Buffer.from(`photo ${photos}`));
}

/** A unit that takes no online payments yet. */
beforeEach(async () => {
  // Takes the spies of the test before off payApplyApi, which all tests share.
  vi.restoreAllMocks();
  await openTestShop();
  const user = ask('vx-mdm-rofa-change-unit', { unitId: 2, shopId: 21 }) as LoginRecord;
  await stores.userStore.saveUser(user);
  stores.commonStore.setUnitId(2);
  // The regions are loaded first because submit() turns the names of the area into codes.
  await Promise.all([getRegion(), stores.commonStore.onlinePay.load()]);
  store = new OnlinePayApplyStore();
});

function fill() {
  store.startEditing();
  store.change({
    hasBusinessLicense: 0,
    owner: '李木子',
    IDCard: '330100199001010017',
    IDCardValidDate: '2038-03-12',
    phone: '13800000001',
    addr: '解放街25号',
    areaStrings: ['浙江省', '杭州市', '西湖区'],
    bankCard: '6225880000001234',
    bankWebsite: '招商银行西湖区支行',
    bankCode: '108330106001',
  });
  // Comes after change(), because the list of photos to take is derived from the application.
  for (const { paramKeys } of store.credentialsItems) {
    for (const key of paramKeys) store.setPhoto(key, photo());
  }
}

const kept = () => records('payApplication', { flag: 1 }, { unitId: 2 } as never);

test('refused, corrected in one photo and approved, customers can pay', async () => {
  expect(stores.commonStore.onlinePay.isOpen).toBe(false);
  expect(await store.fetchApplyState()).toBeUndefined();
  fill();
  const front = store.application.photos.identityFront;
  // Both sides of the identity card now carry one photo, which is what gets this application
  // refused.
  store.setPhoto('identityBack', front);
  await store.submit();
  decideOutside(Number.POSITIVE_INFINITY);
  // Read explicitly after the decision: submit() reads in the background, without waiting, and may
  // have met the earlier state.
  await store.fetchOnlinePayApplyRecord();
  expect([store.applyState, store.applyStateDesc]).toEqual([-1, '审核未通过']);
  expect(store.applyDetail?.reason).toContain('同一张照片');

  // The submit cleared isChanged, so the draft is taken anew from the refused record.
  store.startEditing();
  expect(store.application).toMatchObject({ hasBusinessLicense: 0, owner: '李木子' });
  // Whoever has a licence by now writes its number, and not that of his identity card.
  expect(store.application).toMatchObject({ businessLicenseName: '', businessLicenseCode: '' });
  store.setPhoto('identityBack', photo());
  await store.submit();
  decideOutside(Number.POSITIVE_INFINITY);
  await stores.commonStore.onlinePay.load();
  expect(stores.commonStore.onlinePay.isOpen).toBe(true);
  // The correction went over the refused application instead of adding one.
  expect(kept()).toHaveLength(1);
});

test('a step that was done is not done again, unless something was changed', async () => {
  fill();
  const create = vi.spyOn(payApplyApi, 'submitApply');
  // Just the first call fails; the second goes through to the real one. By then the form has been
  // sent and remembered, so the next submit finds the same content and skips that step.
  vi.spyOn(payApplyApi, 'applyForPay').mockRejectedValueOnce(new Error('busy'));
  await expect(store.submit()).rejects.toThrow('busy');
  await store.submit();
  expect(create).toHaveBeenCalledTimes(1);
  expect(kept()).toHaveLength(1);
});

test('after a lost answer the changed application goes over the first one', async () => {
  fill();
  const { submitApply } = payApplyApi;
  // The server keeps the record, but the store hears of an error and so remembers nothing as sent.
  vi.spyOn(payApplyApi, 'submitApply').mockImplementationOnce(async (params) => {
    await submitApply(params);
    throw new Error('lost');
  });
  await expect(store.submit()).rejects.toThrow('lost');
  store.change({ addr: '解放街26号' });
  await store.submit();
  // One record with the new address, and status 0, so the bank was asked to look at it.
  expect(kept()).toEqual([expect.objectContaining({ addr: '解放街26号', status: 0 })]);
});

test('what is missing or unknown is named, and nothing is sent', async () => {
  fill();
  const create = vi.spyOn(payApplyApi, 'submitApply');
  store.change({ areaStrings: ['浙江省', '杭州市', ''] });
  await expect(store.submit()).rejects.toThrow('未匹配到区:,或该地区不可用');
  // The area is still empty, yet the photo is named: photos are checked before regions.
  store.setPhoto('bankCard', '');
  await expect(store.submit()).rejects.toThrow('证件照片未上传完整');
  expect(create).not.toHaveBeenCalled();
});

test('the next user sees nothing of what was written or read', async () => {
  fill();
  store.endSession();
  // Were it still true, startEditing() would keep the blank draft instead of taking up the next
  // unit's application.
  expect(store.isChanged).toBe(false);
  expect(store.application).toMatchObject({ owner: '', IDCard: '', bankCard: '', photos: {} });
  expect(store.applyDetail).toBeUndefined();
});
