import type { SaleEditorStore } from '../SaleEditorStore';

/** Whoever corrects a bill that is paid fears to be asked for it again. */
export const onwardTitle = ({ type }: SaleEditorStore) =>
  type === 'edit' ? 'nextStep' : 'goPaying';
