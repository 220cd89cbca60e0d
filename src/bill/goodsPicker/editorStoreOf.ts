import { stores } from '../../core/stores';
import { BillType } from '../BillType';
import type { PickerEditorStore } from './PickerEditorStore';

/** The long-lived store of the bill of a kind that is being edited. */
export function editorStoreOf(billType: BillType): PickerEditorStore {
  const { saleEditorStore, purchaseEditorStore, checkEditorStore, transfersEditorStore } = stores;
  const editors: Partial<Record<BillType, PickerEditorStore>> = {
    [BillType.SALE]: saleEditorStore,
    [BillType.PURCHASE]: purchaseEditorStore,
    [BillType.CHECK]: checkEditorStore,
    [BillType.TRANSFERS]: transfersEditorStore,
  };
  const editor = editors[billType];
  if (!editor) throw new Error(`No editor of "${billType}" bills is open`);
  return editor;
}
