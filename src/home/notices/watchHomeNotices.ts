/*
 * Asks one check after another whether there is something to tell, and hands what they find to a
 * shared HomeNotices, which also gets the rule for when a notice may appear. A round starts after
 * the new features, on focus, when the app becomes active, after an answered invitation and when a
 * put-off request is due. Rounds do not overlap. What has been seen is remembered for one session
 * and forgotten when the session changes.
 */
import { reaction } from 'mobx';
import { AppState } from 'react-native';
import { findInvitation } from '../../chain/links/findInvitation';
import { PopupHost } from '../../components/popup/PopupHost';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { captureSession, sessionName } from '../../core/loading/captureSession';
import { stores } from '../../core/stores';
import { isAtHome } from '../../navigation/isAtHome';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { showNewFeatures } from '../features/showNewFeatures';
import { createPasswordCheck } from '../guides/createPasswordCheck';
import { createUpgradeCheck } from '../updates/createUpgradeCheck';
import { HomeNotices, type NoticeKind } from './HomeNotices';
import { findMessage } from './messages/findMessage';
import { prepareMessage } from './messages/prepareMessage';
import { findCampPoster } from './poster/findCampPoster';
import { ReportRequestModal } from './reports/ReportRequestModal';
import { fetchReportRequest } from './reports/ReportRequestStore';

/**
 * Undefined means nothing to tell; otherwise the function opens the window, and is called later if
 * at all.
 */
type Check = () => Promise<(() => void) | undefined>;

/** Shows what is to be told when the user comes home, one thing at a time. Gives the end of it. */
export function watchHomeNotices(navigation: ScreenProps['navigation']) {
  const notices = new HomeNotices(
    () =>
      navigation.isFocused() &&
      isAtHome() &&
      AppState.currentState !== 'background' &&
      !PopupHost.count().open,
  );
  /** The request that the owner has seen. */
  let shownRequest = '';
  // Set by the message check and read by the poster check, so a poster does not come on top of a
  // message.
  let mayShowPoster = true;

  async function findReportRequest() {
    if (!stores.userStore.isBoss()) return;
    const request = await fetchReportRequest();
    // Once it is answered, the same chain may ask again.
    if (!request) shownRequest = '';
    if (!request || shownRequest === request.chainUniCode) return;
    // The chain is remembered on showing, not on finding, so a request that was found but not
    // shown is found again in the next round.
    return () => {
      shownRequest = request.chainUniCode;
      const onLater = () =>
        notices.remindLater('report', () => {
          shownRequest = '';
          check();
        });
      ReportRequestModal.show({ request, onLater });
    };
  }

  // Undefined leaves the word on the poster as it was; null allows the poster, and a message
  // forbids it.
  async function findNews() {
    const message = await findMessage();
    if (message === undefined) return;
    mayShowPoster = !message;
    return message ? prepareMessage(message) : undefined;
  }

  // Asked in this order. The message must stay before the poster, which depends on its outcome.
  const checks: [NoticeKind, Check][] = [
    ['update', createUpgradeCheck()],
    ['password', createPasswordCheck()],
    ['report', findReportRequest],
    ['invite', findInvitation],
    ['message', findNews],
    ['poster', async () => (mayShowPoster ? findCampPoster() : undefined)],
  ];

  async function askAll() {
    const isSameSession = captureSession();
    for (const [kind, find] of checks) {
      // Looked at again before each check, as the user may have left home or changed the session
      // during the last one.
      if (!notices.mayShow() || !isSameSession()) return;
      try {
        const show = await find();
        // The session may also have ended during the question, and its answer must not reach the
        // next user.
        if (show && isSameSession()) notices.request(kind, show);
      } catch (error) {
        kzlog(`首页提醒检查(${kind})失败{${(error as Error).message}}`);
      }
    }
  }

  let isAsking = false;
  let isWanted = false;
  // Calls during a round just leave a wish: three of them lead to one more round, not three.
  async function check() {
    notices.refresh();
    isWanted = true;
    if (isAsking) return;
    isAsking = true;
    // What comes up meanwhile may belong to a question that was asked already.
    while (isWanted) {
      isWanted = false;
      await askAll();
    }
    isAsking = false;
  }

  EventBus.on(EventTypes.INVITATION_ANSWERED, check);
  const stopFocus = navigation.addListener('focus', check);
  const appState = AppState.addEventListener('change', (state) => state === 'active' && check());
  const stopWatching = reaction(sessionName, () => {
    notices.dispose();
    shownRequest = '';
    mayShowPoster = true;
  });
  // The first round waits for the new features, and follows even when showing them fails.
  showNewFeatures(navigation)
    .catch(() => undefined)
    .finally(check);
  return () => {
    EventBus.off(EventTypes.INVITATION_ANSWERED, check);
    stopFocus();
    appState.remove();
    stopWatching();
    notices.dispose();
  };
}
