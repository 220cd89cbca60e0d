import { keyboard } from '../../platform/keyboard';

let commit: (() => void) | undefined;

/** The field being edited says how to take over its text; returns the function that withdraws it. */
export function editingWith(commitEdit: () => void): () => void {
  commit = commitEdit;
  return () => {
    if (commit === commitEdit) commit = undefined;
  };
}

/**
 * Takes over what was typed last. On a phone a tap on a button doesn't take the focus from a
 * field, so whatever saves, pays or leaves calls this first.
 */
export function endEditing() {
  if (!commit) return;
  commit();
  keyboard.dismiss();
}
