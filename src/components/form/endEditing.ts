import { afterPaint } from '../../platform/afterPaint';
import { keyboard } from '../../platform/keyboard';

let commit: (() => unknown) | undefined;
let taken: Promise<unknown> = Promise.resolve();

/** Counts the entries of which the field, in the end, didn't keep what was typed. */
export const entries = { refusals: 0 };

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

/** Whether a field is being typed in that hasn't handed over its text yet. */
export const isEditing = () => Boolean(commit);

/**
 * Takes over what was typed last, and runs the action when the page has been drawn with it: until then
 * its handlers know the old text. The action has to read them when it runs. With nothing typed it runs
 * at once.
 */
export function afterEditing(action: () => void) {
  if (!commit) {
    action();
    return;
  }
  endEditing();
  afterPaint(action);
}
