import { openMessage } from './openMessage';
import type { PushMessage } from './pushMessageCenter';

/** Shows what came to be read at the top of the screen, for as long as it takes to notice it. */
export async function dealCustomMessage({ msgBean, metas }: PushMessage) {
  const { title, text, ...body } = msgBean?.body ?? {};
  if (!title) return;
  const { id, apnsCustomMsg } = msgBean ?? {};
  const message = { id, title, content: text, tagOne: metas?.tagOne, body, ...apnsCustomMsg };
  const { FlashNotice } = await import('../components/popup/FlashNotice');
  FlashNotice.info({ message: title, description: text, onPress: () => openMessage(message) });
}
