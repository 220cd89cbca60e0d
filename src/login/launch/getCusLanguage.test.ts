/*
 * Takes a test shop through changes of user, chosen language and network failure, and checks after
 * each the translator's locale and the language set for requests. The steps build on each other:
 * later ones rely on what earlier ones left at the server and on the device.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { i18n } from '../../core/texts/i18n';
import { NetClient } from '../../net/NetClient';
import { getCusLanguage } from './getCusLanguage';

beforeAll(() => openTestShop());

const choose = (ownerId: number, val: string) =>
  ask('vx-config-saveSystemParam', {
    ownerKind: '13',
    data: [{ code: 'user_language', domainKind: 'personal', ownerId, val }],
  });

test('each user has the language that was chosen last, who never chose has the device’s', async () => {
  const common = vi.spyOn(NetClient, 'setCommonParams');
  const { userStore } = stores;
  const boss = userStore.user;
  const shown = async () => {
    await getCusLanguage();
    return [i18n.locale, common.mock.lastCall?.[0].language];
  };
  choose(stores.commonStore.userId, 'en');
  expect(await shown()).toEqual(['en', 'en']);
  userStore.saveUser({ ...boss, userId: 102 } as typeof boss);
  expect(await shown()).toEqual(['zh-Hans-CN', 'zh-cn']);

  userStore.saveUser(boss);
  choose(101, 'zh-tw');
  expect(await shown()).toEqual(['zh-Hant-CN', 'zh-tw']);
  const post = vi.spyOn(NetClient, 'post');
  // Fails once, so the language that the step before saved on the device has to come back.
  post.mockRejectedValueOnce(new Error('down'));
  expect(await shown()).toEqual(['zh-Hant-CN', 'zh-tw']);
  // Nothing was saved for user 103, so a failed request leads to the device's language.
  userStore.saveUser({ ...boss, userId: 103 } as typeof boss);
  post.mockRejectedValueOnce(new Error('down'));
  expect(await shown()).toEqual(['zh-Hans-CN', 'zh-cn']);
  vi.spyOn(navigator, 'languages', 'get').mockReturnValue(['en-GB']);
  expect(await shown()).toEqual(['en', 'en']);
});
