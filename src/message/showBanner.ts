import { AppState } from 'react-native';
import { AppAlert } from '../components/popup/AppAlert';
import { showError } from '../components/popup/showError';
import { captureSession } from '../core/loading/captureSession';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import type { ReceiptParams } from '../purchase/ticket/ElectronDetailStore';
import { noteHeard } from './heardMessages';
import { openMessage, type ReadMessage } from './openMessage';

/** In the middle of something else a glance can be enough. */
const glance = async ({ content = '', body }: ReadMessage) =>
  (await import('./showNewReceipt'))
    .showNewReceipt(content, body as ReceiptParams)
    .catch(showError);

function open(message: ReadMessage) {
  const { id, tagOne } = message;
  if (id) stores.messageCenterStore.updateUnreadMessageState(id).catch(() => undefined);
  return tagOne === 'ticketBrief' ? glance(message) : openMessage(message);
}

/** Whoever reads the shop's report leaves what he is at. */
const askFirst = (message: ReadMessage) =>
  AppAlert.alert(t('hint'), t('jumpAndDontSaveData'), [
    { text: t('cancel') },
    { text: t('continue'), onPress: () => open(message) },
  ]);

let hide = () => {};
/** What came while nobody looked. */
let unseen: ReadMessage[] = [];

/** The user looks at another window or application. */
export const isAway = () => AppState.currentState === 'background';

AppState.addEventListener('change', () => {
  if (isAway()) return;
  const messages = unseen;
  unseen = [];
  showBanners(messages);
});

/** Nobody reads what was meant for who was here before. */
export function dropBanner() {
  unseen = [];
  hide();
}

/** The user has read it elsewhere. */
export function forgetBanner({ id }: ReadMessage) {
  unseen = unseen.filter((message) => message.id !== id);
}

/** Whoever missed more reads "20+". */
export const MOST_COUNTED = 20;

/** They wait for him; a new connection can tell of them once more. */
function keepUnseen(messages: ReadMessage[]) {
  for (const message of messages) if (message.id) forgetBanner(message);
  unseen.push(...messages);
}

/** Several at once are one banner with their number. */
export function showBanners(messages: ReadMessage[]) {
  const { length } = messages;
  const num = length < MOST_COUNTED ? length : `${MOST_COUNTED}+`;
  if (isAway()) keepUnseen(messages);
  else if (length > 1) {
    showBanner({ title: t('missedMessages', { num }), tagOne: 'missed' }, messages);
  } else if (length) showBanner(messages[0]);
}

/**
 * Shows what came to be read over the page, for as long as it takes to notice it. It can stand for several.
 */
export async function showBanner(message: ReadMessage, told = [message]) {
  const { title, content, tagOne } = message;
  if (!title) return;
  if (isAway()) {
    keepUnseen(told);
    return;
  }
  const isSameSession = captureSession();
  const { FlashNotice } = await import('../components/popup/FlashNotice');
  if (!isSameSession()) return;
  hide = FlashNotice.hide;
  const onPress = () => (tagOne === 'salesDaily' ? askFirst : open)(message);
  FlashNotice.info({ message: title, description: content, onPress });
  // Who closes the page before he has looked is told at the next start.
  noteHeard(told.flatMap(({ id }) => id ?? [])).catch(() => undefined);
}
