import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { captureSession } from '../../core/loading/captureSession';
import { t } from '../../core/texts/i18n';
import { refuseWhileTypedBeside } from '../../duo/DuoContextDraft';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { KZError } from '../../net/KZError';
import { billKind } from '../billKinds';
import { hasEnded } from '../saveRefusals';
import type { BillEditorStore } from './BillEditorStore';

/** The page that saves a bill: its editor or its payment. */
interface SavingPage extends Pick<ScreenProps, 'navigation' | 'route'> {
  store: BillEditorStore;
}

interface SavedBill<Answer> {
  answer: Answer;
  /** Asked before each step to another page: the user may have gone on during a wait. */
  mayMoveOn(): boolean;
}

/** The bill is done with: the user may go on with what he entered as a new one. */
export async function offerNewBill(store: BillEditorStore, reason: Error) {
  const isChosen = !reason.message;
  if (isChosen) await store.keepAdded();
  const isWanted =
    isChosen ||
    (await asyncConfirmAlert({
      message: `${reason.message}\n${t('canGoOnAsNewBill')}`,
      confirmBtnTxt: t('makeNewBill'),
      showCancelBtn: true,
    }));
  // Now he knows what became of it.
  store.sent = undefined;
  if (isWanted) Toast.show(await withLoading(() => store.goOnAsNew()));
}

/** The same on a page of the bill. A payment belongs to the bill as it was, and closes. */
export async function leaveEndedBill({ navigation, route, store }: SavingPage, reason: Error) {
  await offerNewBill(store, reason);
  const { editorRoute } = billKind(store.billType);
  if (editorRoute && editorRoute !== route.name) navigation.goBack();
}

/** The bill that a store is just saving. It makes the next one while money is awaited for the last. */
const saving = new WeakMap<BillEditorStore, string>();

/** What is added to it now would go with the editor's rows, though nobody has saved it. */
export const isBeingSaved = (store: BillEditorStore) => saving.get(store) === store.hashkey;

/**
 * The way in which every page saves a bill:
 *
 *     const saved = await saveOnce({ navigation, route, store }, () => store.save());
 *     if (saved?.mayMoveOn()) navigation.navigate('BillSuccessScreen', …);
 *
 * A second press is ignored while the first one is on its way. Once the server has the bill, its editor
 * is emptied, whatever became of the pages: a draft that stayed would be saved again. A failure is told
 * here. Gives nothing when the bill isn't saved; `save` may give nothing too, where the user gave up.
 */
export async function saveOnce<Answer>(
  { navigation, route, store }: SavingPage,
  save: () => Promise<Answer | undefined>,
): Promise<SavedBill<Answer> | undefined> {
  const { hashkey } = store;
  if (isBeingSaved(store)) return undefined;
  if (refuseWhileTypedBeside(navigation, route.key)) return undefined;
  const isSameSession = captureSession();
  saving.set(store, hashkey);
  try {
    const answer = await save();
    if (answer === undefined) return undefined;
    // Who waits for money after the save has emptied the editor before.
    if (isSameSession() && store.hashkey === hashkey) await store.startAfresh();
    const isOpen = () => navigation.getState().routes.some(({ key }) => key === route.key);
    return { answer, mayMoveOn: () => isSameSession() && isOpen() };
  } catch (error) {
    if (!isSameSession()) return undefined;
    if (!hasEnded(error as KZError)) showError(error);
    else await leaveEndedBill({ navigation, route, store }, error as KZError).catch(showError);
    return undefined;
  } finally {
    if (saving.get(store) === hashkey) saving.delete(store);
  }
}
