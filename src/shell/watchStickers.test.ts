// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { DeviceEventEmitter, Linking } from 'react-native';
import { expect, test, vi } from 'vitest';
import { openTestShop } from '../bill/testShop';
import { stores } from '../core/stores';
import { navigationRef } from '../navigation/navigationRef';
import { stickerAddress } from '../stickers/stickerAddress';
import { watchStickers, watchTagActions } from './watchStickers';

test('a sticker or a link that started the application is followed after the login', async () => {
  vi.spyOn(Linking, 'getInitialURL').mockResolvedValue(stickerAddress('VT260101'));
  const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
  await openTestShop();
  const ends = [watchStickers(), watchTagActions()];
  DeviceEventEmitter.emit('WX_EXTINFO_NOTIFICATION', { tagOne: 'openH5', h5Path: '/a', from: '' });
  await Promise.resolve();
  expect(navigate).not.toHaveBeenCalled();
  runInAction(() => {
    stores.commonStore.screenInit = true;
  });
  await vi.waitFor(() => expect(navigate).toHaveBeenCalledTimes(3));
  const screens = navigate.mock.calls.map(([name]) => name);
  expect(screens.sort()).toEqual(['TouchStickerBind', 'TouchTickerStack', 'WebScreen']);
  for (const end of ends) end();
});
