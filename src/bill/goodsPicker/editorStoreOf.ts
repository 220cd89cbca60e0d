import { stores } from '../../core/stores';
import type { BillType } from '../BillType';
import { billKind } from '../billKinds';
import type { PickerEditorStore } from './PickerEditorStore';

/** The long-lived store of the bill of a kind that is being edited. */
export function editorStoreOf(billType: BillType): PickerEditorStore {
  const { editorStore } = billKind(billType);
  const editor = editorStore && stores[editorStore];
  if (!editor) throw new Error(`No editor of "${billType}" bills is open`);
  return editor as PickerEditorStore;
}
