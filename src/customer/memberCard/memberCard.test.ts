/*
 * Checks the membership card from its first save to its rules for names, reviews, reminders and
 * sizes. The store tests run against one test shop, opened once, so a card saved by the first test
 * is still there for those that follow, though each makes its own store. Failures are staged by
 * spies on the API that refuse one call or are restored afterwards. The rule tests are pure tables
 * and need no store.
 */
import '../../core/saving/watchChanges';
import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { amktApi } from '../../core/market/amktApi';
import { ParameterSvc } from '../../core/parameters/ParameterSvc';
import { stores } from '../../core/stores';
import { memberCardApi } from '../card/memberCardApi';
import { CardModel } from './CardModel';
import { getVipCardNameLockTip, remindsOfFailure, reviewTips, shownOnCard } from './cardRules';
import { getDuoVipCardGeometry } from './duoCardGeometry';
import { leaveCardEditing } from './leaveCardEditing';
import { VIPCardStore } from './VIPCardStore';
import { resolveWechatAppName, shouldBlockWechatAppSave } from './wechatApps';

beforeAll(() => openTestShop());

test('a shop without a card begins with its name; saved once, it is there although a step fails', async () => {
  const store = new VIPCardStore();
  await store.loadTemplateData();
  expect([store.isEdit, store.templateDataSource.length]).toEqual([true, 4]);
  const { defaultTemplate: card } = store;
  expect(card.shopName).toBeTruthy();
  // The logo is set by its id, so no picture has to be uploaded before the save.
  card.change({ logoDocId: 'goods-dress-aa3355' });
  await store.saveTemplate(card);
  // The card is already saved when this later step is refused. Saving again must then update that
  // card and not add a second one, hence the list of length 1.
  const change = vi.spyOn(memberCardApi, 'changeCard').mockRejectedValueOnce(new Error('网络'));
  await expect(store.changeCard(Number(card.id))).rejects.toThrow('网络');
  change.mockRestore();
  await store.saveTemplate(card);
  expect(await store.loadCardList()).toHaveLength(1);
  card.change({ shopName: 'Lotus Garden Clothing' });
  await store.saveTemplate(card);
  // These are 14 Chinese characters, and the limit is 12. The name before has 21 characters and
  // passes, so Latin letters don't each count as a full one.
  card.change({ shopName: '十三个汉字的名称就已经太长了' });
  await expect(store.saveTemplate(card)).rejects.toThrow('最多12个字');
  await store.changeCard(Number(card.id));
  expect(await stores.commonStore.getShopCardId()).toBe(card.id);

  // Puts the card on another background, so there is an unsaved change to ask about.
  store.setTemplate(store.defaultTemplate.on(store.templateDataSource[2]));
  const { defaultTemplate: changed } = store;
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  // Answers one question by pressing the button at the given place: 0 stays in the editor, 1
  // leaves it.
  const answer = (place: number) =>
    alert.mockImplementationOnce((_title, _message, buttons) => buttons?.[place].onPress?.());
  answer(0);
  leaveCardEditing(store);
  // leaveCardEditing returns nothing to wait for, so a tick has to pass before the state is
  // compared. The same template object must still be there.
  await new Promise(process.nextTick);
  expect([store.isEdit, store.defaultTemplate]).toEqual([true, changed]);
  answer(1);
  leaveCardEditing(store);
  await vi.waitFor(() => expect([store.isEdit, store.hasChanges]).toEqual([false, false]));
  // One question for each of the two attempts to leave.
  expect(alert).toHaveBeenCalledTimes(2);
  alert.mockRestore();
});

test.each<[string, (store: VIPCardStore) => Promise<unknown>]>([
  ['after a save', (store) => store.renew()],
  ['after it went to WeChat', (store) => store.loadDefaultTemplate()],
  ['after another page has changed it', (store) => store.loadTemplateData()],
])('what somebody types while the card is read again %s stays', async (_when, read) => {
  const store = new VIPCardStore();
  await store.loadTemplateData();
  store.setEditStatus(true);
  // Deliberately not awaited: the name is typed while the read is under way, and the answer that
  // arrives later must not replace it.
  const renewed = read(store);
  store.defaultTemplate.change({ shopName: '新名字' });
  await renewed;
  expect(store.defaultTemplate.shopName).toBe('新名字');
});

test('a saved card stays as it was saved, also where it can’t be read again at once', async () => {
  const store = new VIPCardStore();
  await store.loadTemplateData();
  store.setEditStatus(true);
  store.defaultTemplate.change({ shopName: '存过的名字' });
  await store.saveTemplate(store.defaultTemplate);
  // The save has succeeded and only reading it again fails. renew() must not reject then, nor
  // leave the card marked as changed.
  vi.spyOn(memberCardApi, 'fetchDefaultCardTemplate').mockRejectedValueOnce(new Error('网络'));
  await store.renew();
  expect(store.hasChanges).toBe(false);
  // Leaving the editor goes back to the last saved state, which has to be the new name and not the
  // one loaded at the beginning.
  store.leaveEditing();
  expect(store.defaultTemplate.shopName).toBe('存过的名字');
});

test.each([
  ['an open mall', 2, true],
  ['no mall', 0, false],
])('the card leads to the shop’s mall: %s', async (_name, val, isOpen) => {
  AppMarketConfig.endSession();
  const ask = vi
    .spyOn(amktApi, 'getVipIntegralOpenFlag')
    .mockResolvedValue({ data: { val } } as never);
  expect(await AppMarketConfig.isMallOpen()).toBe(isOpen);
  ask.mockRestore();
});

test('parameters that weren’t read aren’t saved, and the page hears of it', async () => {
  const store = new VIPCardStore();
  // Nothing has been read yet. The error is thrown on the call itself and not by a rejected
  // promise, so the call is wrapped in a function.
  expect(() => store.saveVipCardParams()).toThrow();
  const read = vi.spyOn(ParameterSvc, 'ofShop').mockRejectedValue(new Error('网络'));
  await expect(store.getCusVipCardParams()).rejects.toThrow('网络');
  read.mockRestore();
});

// The second row shows that a review under way goes before WeChat's approval. With -9 and an
// approval by WeChat the name is locked, yet the headline still offers the upgrade, since
// reviewTips looks at WeChat's flag only when the merchant's is 1.
test.each([
  [{ subMchAuditFlag: 0 }, '申请过程中', 'alreadySubmitMerchantAuth'],
  [{ subMchAuditFlag: 3, wxAuditFlag: 2 }, '申请过程中', 'alreadySubmitMerchantAuth'],
  [{ subMchAuditFlag: 1, wxAuditFlag: 1 }, '申请已通过', 'wechatCardUnderReview'],
  [{ subMchAuditFlag: 1, wxAuditFlag: -1 }, '申请已通过', 'wechatCardReviewFail'],
  [{ subMchAuditFlag: 1, wxAuditFlag: 2 }, '申请已通过', 'successUpgradedWechatCard'],
  [{ subMchAuditFlag: -9, wxAuditFlag: 2 }, '申请已通过', 'upgradeExclusiveCard'],
  [{ subMchAuditFlag: -1 }, '', 'merchantAuthFail'],
  [{}, '', 'upgradeExclusiveCard'],
])('a card in the state %o', (card, lock, headline) => {
  expect(getVipCardNameLockTip(card)).toContain(lock);
  // Every text contains the empty string, so the line above proves nothing for the rows without a
  // lock; this one does.
  expect(Boolean(getVipCardNameLockTip(card))).toBe(Boolean(lock));
  expect(reviewTips(card)[0]).toBe(headline);
});

/**
 * Now is fixed at 1000. Quiet since 1000 - 72 hours is exactly the limit and still silent; one
 * millisecond earlier the failure is mentioned again. A 0 counts as never silenced.
 */
const HOUR = 3_600_000;
test.each([
  [-1, undefined, true],
  [-1, 0, true],
  [-1, 1000, false],
  [-1, 1000 - 72 * HOUR, false],
  [-1, 999 - 72 * HOUR, true],
  [1, undefined, false],
])('with the state %s and quiet since %s a failure is mentioned: %s', (flag, since, isShown) => {
  expect(remindsOfFailure(flag, since, 1000)).toBe(isShown);
});

test('a card hides only what the shop has hidden, also where a server names no settings', () => {
  expect(Object.values(shownOnCard())).toEqual([1, 1, 1, 1, 1]);
  expect(shownOnCard({ showBal: 0 })).toMatchObject({ showBal: 0, showScore: 1 });
});

test('a card stands between margins on a narrow page, and grows no further on a wide one', () => {
  // A quarter of 100 is 25, less than the usual margin of 35; that leaves 100 - 2 * 25 = 50 for
  // the card, and 50 * 190 / 315 for its height. At 1000 the width stops at 315, and a width that
  // isn't a number counts as 0.
  expect(getDuoVipCardGeometry(100, true)).toEqual({ margin: 25, width: 50, height: 9500 / 315 });
  expect(getDuoVipCardGeometry(1000, true)).toMatchObject({ margin: 35, width: 315 });
  expect(getDuoVipCardGeometry(Number.NaN, true).width).toBe(0);
  expect(getDuoVipCardGeometry(1000, false)).toEqual({});
});

test('a shop with WeChat applications says which of them its card is for, and reads its name', () => {
  const apps = [{ appId: '7', name: '公众号' }];
  expect(shouldBlockWechatAppSave(true, apps, undefined)).toBe(true);
  expect(shouldBlockWechatAppSave(false, apps, undefined)).toBe(false);
  expect(shouldBlockWechatAppSave(true, [], undefined)).toBe(false);
  // The id is text in the list and a number on the card; both are compared as text.
  expect(resolveWechatAppName(apps, undefined, 7)).toBe('公众号');
});

test('a template that belongs to a business is none of the ready-made ones', () => {
  expect(new CardModel({ unitId: 5 }).isBuiltInTemplate).toBe(false);
});
