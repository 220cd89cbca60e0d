import { openMessage } from './openMessage';
import type { PushMessage } from './pushMessageCenter';

/** Shows what came to be read at the top of the screen, for as long as it takes to notice it. */
export async function dealCustomMessage({ msgBean, metas }: PushMessage) {
  const { title, text } = msgBean?.body ?? {};
  if (!title) return;
  const message = { tagOne: metas?.tagOne, ...msgBean?.apnsCustomMsg };
  const { FlashNotice } = await import('../components/popup/FlashNotice');
  FlashNotice.info({ message: title, description: text, onPress: () => openMessage(message) });
}
