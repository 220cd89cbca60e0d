import { operation } from '../../net/operation';

/** A favourite function as the server keeps it. */
export interface ShortcutRow {
  shortcutId: number;
  showOrder: number;
  name?: string;
}

/** The functions that users keep within reach. */
export const shortcutApi = {
  fetchQuickFuncList: operation<{ rows?: ShortcutRow[] }>('vx-config-func-shortcut-findByProduct'),
  fetchLoveQuickFuncList: operation<{ rows?: ShortcutRow[] }>(
    'vx-config-func-shortcut-findByOwnerShortcuts',
  ),
  saveLoveQuickFuncList: operation('vx-config-func-shortcut-updateOwnerShortcut'),
  checkHasTodo: operation<{ val?: boolean }>('vx-rofa-hasTodo'),
};
