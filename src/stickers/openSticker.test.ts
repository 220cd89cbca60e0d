/*
 * Checks the ways to a sticker: opening it by its code, finding the code in what was scanned, and
 * following links from outside. The test shop is opened once for all tests, and `navigate` is
 * replaced by a spy, so its recorded calls tell where the user would be led.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openTestShop } from '../bill/testShop';
import { Toast } from '../components/popup/Toast';
import { AppConfig } from '../core/AppConfig';
import { EventBus } from '../core/events/EventBus';
import { loadAgain } from '../core/loading/loadAgain';
import { stores } from '../core/stores';
import { codeTarget } from '../home/tabBar/codeTarget';
import { navigationRef } from '../navigation/navigationRef';
import { KZError } from '../net/KZError';
import { NetClient } from '../net/NetClient';
import { NetErrorType } from '../net/NetErrorType';
import { openSticker } from './openSticker';
import { PasterEventTypes } from './PasterEventTypes';
import { StickerSvc } from './StickerSvc';
import { stickerAddress, stickerCodeIn } from './stickerAddress';
import { tagActionHandler } from './tagActions';

beforeAll(() => openTestShop());

/**
 * Does nothing but record, so no navigator has to be mounted.
 */
const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
// Forgets the recorded calls, while the replacement of `navigate` stays in force.
beforeEach(() => vi.clearAllMocks());

test('a new sticker leads to its binding above the list, a bound one to what customers find', async () => {
  // The calls are compared in order: the list must be opened before the binding that lies above
  // it.
  await openSticker('VT260101');
  expect(navigate.mock.calls).toEqual([
    ['TouchTickerStack'],
    ['TouchStickerBind', { code: 'VT260101' }],
  ]);
  // Otherwise the two calls above would count among those of the bound sticker.
  navigate.mockClear();
  await openSticker('VT250003');
  const url = `${AppConfig.amktweb}/vxtag/#/link?code=VT250003`;
  expect(navigate.mock.calls).toEqual([['WebScreen', { url }]]);
});

test('lists see a sticker whose binding was never answered', async () => {
  const heard = vi.fn();
  EventBus.on(PasterEventTypes.PASTER_REFRESH, heard);
  const lost = new KZError(NetErrorType.TimeOut, 'lost');
  // Only the next request fails.
  vi.spyOn(NetClient, 'post').mockRejectedValueOnce(lost);
  await expect(StickerSvc.bind({ code: 'VT260105', shopId: 11 })).rejects.toBe(lost);
  // After a timeout it is open whether the sticker was bound, so the failure alone announces
  // nothing; the event is expected with `loadAgain`.
  expect(heard).not.toHaveBeenCalled();
  await loadAgain();
  expect(heard).toHaveBeenCalledExactlyOnceWith({ code: 'VT260105' });
});

test('somebody else’s kind of sticker opens nothing', async () => {
  // With the flag 0 a sticker of the own kind would lead to its binding, so only the owner type
  // can stop this one.
  vi.spyOn(StickerSvc, 'get').mockResolvedValueOnce({ ownerType: 'other', flag: 0 } as never);
  await openSticker('X1');
  expect(navigate).not.toHaveBeenCalled();
});

// The first code contains `&` and `=` and must come back whole, the spaces around the second fall
// away, and an address that isn't a sticker's gives undefined.
test.each([
  ['its address', stickerAddress('1&x=2'), '1&x=2'],
  ['what is printed on it', ' VT260101 ', 'VT260101'],
  ['another address', 'https://example.com/a', undefined],
])('a sticker is known by %s', (_what, scanned, code) => expect(stickerCodeIn(scanned)).toBe(code));

test('home knows the address of a sticker, not one that only looks like it', () => {
  expect(codeTarget(stickerAddress('VT1'))).toEqual({ kind: 'sticker', code: 'VT1' });
  // Path and query are those of a sticker's address; the host is another.
  const strange = 'https://example.com/vxtag/#/link?code=VT1';
  expect(codeTarget(strange)).toEqual({ kind: 'strange', url: strange });
});

test('links of the chat application lead to the stickers or into the maker’s pages, and nowhere else', async () => {
  // The first question for the permission is denied and later ones are granted, so the same link
  // can be tried both ways.
  vi.spyOn(stores.commonStore, 'hasPermission').mockReturnValueOnce(false).mockReturnValue(true);
  const refused = vi.spyOn(Toast, 'show').mockReturnValue();
  tagActionHandler({ tagOne: 'bindPaster', from: 'wechat' });
  // The refusal is shown some time after the call, so the test has to wait for it.
  await vi.waitFor(() => expect(refused).toHaveBeenCalledOnce(), { timeout: 60_000 });
  // Neither may navigate: the first has an unknown tag, and the path of the second begins with a
  // dot, so joined straight to a host name it would make another host of it.
  for (const link of [
    { tagOne: 'other', from: 'wechat' },
    { tagOne: 'openH5', from: 'wechat', h5Path: '.example.com/a' },
  ]) {
    tagActionHandler(link);
  }
  expect(navigate).not.toHaveBeenCalled();
  tagActionHandler({ tagOne: 'bindPaster', from: 'wechat' });
  expect(navigate).toHaveBeenLastCalledWith('TouchTickerStack');
  tagActionHandler({ tagOne: 'openH5', from: 'wechat', h5Path: '/market/#/index?a=1' });
  const [screen, params] = navigate.mock.lastCall ?? [];
  expect(screen).toBe('WebScreen');
  // The page's own `a=1` stays in front, and the added parameters follow it with `&`.
  expect(params?.url).toMatch(
    /\/market\/#\/index\?a=1&theme=ff5500&hideNav=1&.*source=share_wechat/,
  );
});
