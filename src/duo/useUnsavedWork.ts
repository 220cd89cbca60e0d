import { type NavigationAction, StackActions } from '@react-navigation/native';
import { reaction } from 'mobx';
import { useCallback, useEffect, useRef } from 'react';
import { afterEditing, endEditing, isEditing } from '../components/form/endEditing';
import { askToLeave } from '../components/popup/askToLeave';
import { Toast } from '../components/popup/Toast';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { captureSession } from '../core/loading/captureSession';
import type { FormDraft } from '../core/saving/FormDraft';
import { t } from '../core/texts/i18n';
import type { ScreenProps } from '../navigation/ScreenProps';
import { notifyDuoContextDraftChange, registerUnsavedPage } from './DuoContextDraft';
import { isDuoNavigatorCapableAtLaunch } from './isDuoNavigatorCapableAtLaunch';
import { refusalReason } from './refusalReason';

interface UnsavedWork extends Pick<ScreenProps, 'navigation' | 'route'> {
  /**
   * Asked at the moment when the page is about to close. After a save it must say no at once, before
   * the page goes back by itself.
   */
  hasChanges(): boolean;
  /**
   * In place of the usual question; true lets the page go. `isAgreed` says that the user has just let
   * go of what lies over the page, to close both: he needn't be asked for the same again.
   */
  ask?(isAgreed: boolean): boolean | Promise<boolean>;
  /**
   * Asked first where something else would close the page, which is refused otherwise: puts what was
   * typed where it belongs, and true lets the page go. Gives nothing where there is no such place.
   */
  giveWay?(action: NavigationAction): Promise<boolean> | undefined;
  /** Brings back what was typed when the application ended. */
  draft?: Pick<FormDraft<unknown>, 'open' | 'close' | 'isKept'>;
  /** The page brings it back by itself, as bills do. */
  keepsWork?: boolean;
}

const backActions = ['GO_BACK', 'POP', 'POP_TO_TOP'];

/** On an action that a page let through after its question. */
const AGREED = Symbol('agreed');

/**
 * Keeps what was typed from vanishing unasked, whatever would close the page: its back button, the
 * back key, a swipe, another page. Logout and shop switch are refused meanwhile; a session that has
 * ended takes the page along. Gives the handler for the header's back button.
 *
 *     const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });
 */
export function useUnsavedWork(work: UnsavedWork): () => void {
  const { navigation, route, hasChanges, ask, giveWay, draft, keepsWork = false } = work;
  const { key, name } = route;
  const isKept = () => keepsWork || Boolean(draft?.isKept());
  const latest = useRef({ hasChanges, ask, giveWay, isKept });
  latest.current = { hasChanges, ask, giveWay, isKept };

  const isLeaving = useRef(false);
  useEffect(() => {
    draft?.open().then((isThere) => isThere && Toast.show(t('workRestored')));
    return () => draft?.close(isLeaving.current);
  }, [draft]);

  const isUnclear = useRef(false);
  useEffect(() => {
    const note = (isNow: boolean) => {
      if (navigation.isFocused()) isUnclear.current = isNow;
    };
    return EventBus.on(EventTypes.SAVE_UNCLEAR, note);
  }, [navigation]);

  useEffect(() => {
    const isSameSession = captureSession();
    const isUnsaved = () => latest.current.hasChanges();
    const isThere = () => navigation.getState().routes.some((route) => route.key === key);
    const leaveBy = (action: NavigationAction) =>
      isThere() && navigation.dispatch({ source: undefined, ...action });
    /** Whether the page has to stay for now. Where it may go after all, it closes by itself. */
    const holds = (action: NavigationAction) => {
      const isOwn = action.source === key;
      const isForeign = !isOwn && !backActions.includes(action.type);
      isLeaving.current = isSameSession();
      const givingWay = isForeign && isSameSession() && latest.current.giveWay?.(action);
      if (givingWay) {
        givingWay.then((mayGo) => mayGo && leaveBy(action));
        return true;
      }
      if (!isUnsaved() || !isSameSession()) return false;
      isLeaving.current = false;
      // Beside other pages one may be closed by what happens there, which nobody meant.
      if (isDuoNavigatorCapableAtLaunch && isForeign) {
        Toast.show(refusalReason(name));
        if (!navigation.isFocused()) uncover(navigation, key);
        return true;
      }
      const usual = () => {
        // Several pages that close together have the same question, and each of them wants an answer.
        const options = { dedupeScope: key, belongsTo: 'page', askedWhile: isUnsaved } as const;
        return askToLeave(options, isUnclear.current ? t('leaveUnclearSave') : undefined);
      };
      const question = latest.current.ask ?? usual;
      Promise.resolve(question(AGREED in action)).then((mayLeave) => {
        // A save may have closed the page before the answer: that mustn't close the one beneath.
        if (!mayLeave || !isThere()) return;
        isLeaving.current = true;
        leaveBy({ ...action, [AGREED]: true } as never);
      });
      return true;
    };
    const stopAsking = navigation.addListener('beforeRemove', (event) => {
      const { action } = event.data;
      if (!isEditing() || !isSameSession() || action.type === 'REPLACE') {
        endEditing();
        if (holds(action)) event.preventDefault();
        return;
      }
      // Only the page drawn with what was typed last knows that there are changes.
      event.preventDefault();
      afterEditing(() => holds(action) || leaveBy(action));
    });
    const unregister = registerUnsavedPage({
      route: { key, name },
      hasChanges: isUnsaved,
      isKept: () => latest.current.isKept(),
    });
    const stopWatching = reaction(isUnsaved, notifyDuoContextDraftChange);
    return () => {
      stopAsking();
      stopWatching();
      unregister();
    };
  }, [navigation, key, name]);

  return useCallback(() => navigation.goBack(), [navigation]);
}

/** Who is told to finish something has to see it. */
function uncover(navigation: ScreenProps['navigation'], routeKey: string) {
  const { key: target, routes } = navigation.getState();
  const above = routes[routes.findIndex(({ key }) => key === routeKey) + 1];
  if (above) navigation.dispatch({ ...StackActions.pop(), source: above.key, target });
}
