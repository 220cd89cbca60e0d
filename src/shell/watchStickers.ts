import { reaction, when } from 'mobx';
import { DeviceEventEmitter } from 'react-native';
import { showError } from '../components/popup/showError';
import { StickerLinks } from '../core/StickerLinks';
import { stores } from '../core/stores';

const isInShop = () => stores.commonStore.screenInit;

/** Hears of the stickers that were opened in the application; one that started it waits for the login. */
export function watchStickers() {
  const links = StickerLinks.getInstance();
  let stopListening = () => {};
  const open = async ({ code }: { code: string }) => {
    const { openSticker } = await import('../stickers/openSticker');
    await openSticker(code).catch(showError);
  };
  const stopWatching = reaction(isInShop, (isOpen) => {
    stopListening();
    if (isOpen) stopListening = links.observe(open);
  });
  return () => {
    stopWatching();
    stopListening();
  };
}

/** Under this name the device tells with what the chat application has opened this one. */
const WX_EVENT_NAME = 'WX_EXTINFO_NOTIFICATION';

/** Does what a link in the chat application asks for, once the user is in a shop. */
export function watchTagActions() {
  let stopWaiting = () => {};
  const subscription = DeviceEventEmitter.addListener(WX_EVENT_NAME, (payload) => {
    stopWaiting();
    stopWaiting = when(isInShop, async () => {
      const { tagActionHandler } = await import('../stickers/tagActions');
      tagActionHandler(payload);
    });
  });
  return () => {
    subscription.remove();
    stopWaiting();
  };
}
