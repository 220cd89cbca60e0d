import { showError } from '../../components/popup/showError';
import { captureSession } from '../../core/captureSession';
import type { ScreenProps } from '../../navigation/ScreenProps';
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

const saving = new WeakSet<BillEditorStore>();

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
  if (saving.has(store)) return undefined;
  const isSameSession = captureSession();
  const { hashkey } = store;
  saving.add(store);
  try {
    const answer = await save();
    if (answer === undefined) return undefined;
    // Who waits for money after the save has emptied the editor before.
    if (isSameSession() && store.hashkey === hashkey) await store.startAfresh();
    const isOpen = () => navigation.getState().routes.some(({ key }) => key === route.key);
    return { answer, mayMoveOn: () => isSameSession() && isOpen() };
  } catch (error) {
    if (isSameSession()) showError(error);
    return undefined;
  } finally {
    saving.delete(store);
  }
}
