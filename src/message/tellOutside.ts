import { sessionName } from '../core/loading/captureSession';
import { LocalEventKeys, LocalSettings } from '../core/parameters/LocalSettings';
import { push } from '../platform/push';
import { systemNotices } from '../platform/systemNotices';
import type { ReadMessage } from './openMessage';
import { forgetBanner, isAway } from './showBanner';

/** Who works in another window hears of a message by his computer, where he wants that. */
export function tellOutside(message: ReadMessage, payloadMsg: string) {
  const { id, title, content } = message;
  const isWanted = LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.SYSTEM_NOTICES) === '1';
  if (!title || !isWanted || !isAway()) return;
  const reader = sessionName();
  const onPress = () => {
    forgetBanner(message);
    push.click({ msgId: id, payloadMsg, reader });
  };
  systemNotices.show({ title, text: content, onPress });
}
