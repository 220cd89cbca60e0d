import { t } from '../../core/texts/i18n';
import { afterPaint } from '../../platform/afterPaint';
import { afterPress } from '../../platform/afterPress';
import { keyboard } from '../../platform/keyboard';
import { Toast } from '../popup/Toast';

let commit: (() => unknown) | undefined;
let taken: Promise<unknown> = Promise.resolve();

export const entries = {
  /** Counts those of which the field, in the end, didn't keep what was typed. */
  refusals: 0,
  /** Counts the numbers that are being typed and have no digit yet. */
  begun: 0,
};

/** Says so where the field that is being typed in holds only the sign or the point of a number. */
export function refuseBegunNumber() {
  if (entries.begun) Toast.show(t('pleaseInputNumber'));
  return entries.begun > 0;
}

/** The field being edited says how to take over its text; returns the function that withdraws it. */
export function editingWith(commitEdit: () => unknown): () => void {
  commit = commitEdit;
  return () => {
    if (commit === commitEdit) commit = undefined;
  };
}

/**
 * Takes over what was typed last. On a phone a tap on a button doesn't take the focus from a
 * field, so whatever saves, pays or leaves calls this first.
 * It settles when the entry is taken over, or refused.
 */
export function endEditing(): Promise<unknown> {
  if (commit) {
    taken = Promise.resolve(commit());
    keyboard.dismiss();
  }
  return taken;
}

/** What the user is being asked about his last entry. */
let question: Promise<boolean> | undefined;

/** The entry is taken over only if the user says that it is meant. */
export function askAboutEntry(ask: () => Promise<boolean>): Promise<boolean> {
  const asked = new Promise<boolean>((resolve) => afterPress(() => resolve(ask())));
  question = asked;
  asked.then(() => {
    if (question === asked) question = undefined;
  });
  return asked;
}

/** Whether a field is being typed in that hasn't handed over its text yet. */
export const isEditing = () => Boolean(commit);

/**
 * Takes over what was typed last, and runs the action when the page has been drawn with it: until then
 * its handlers know the old text. The action has to read them when it runs. With nothing typed it runs
 * at once, and where the user is asked about his entry, after his yes.
 */
export function afterEditing(action: () => void) {
  const isEntry = isEditing();
  if (isEntry) endEditing();
  if (question) question.then((isMeant) => isMeant && afterPaint(action));
  else if (isEntry) afterPaint(action);
  else action();
}

let refusalsBefore: number | undefined;

/** For buttons that save: a press on them begins before the field that is being typed in loses the focus. */
export const savePress = {
  delayPressIn: 0,
  onPressIn() {
    refusalsBefore = entries.refusals;
  },
};

/**
 * A press that ends an entry which is refused does only that. The page would save what stood there before, and
 * close over the reason.
 */
export function unlessRefused(save: () => void, tell?: () => void) {
  const before = refusalsBefore ?? entries.refusals;
  refusalsBefore = undefined;
  // On a phone, and above keys of a page's own, a press leaves the field its focus.
  if (before === entries.refusals && !refuseBegunNumber()) save();
  else tell?.();
}
