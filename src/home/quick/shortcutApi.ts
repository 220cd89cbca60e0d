import type { Params } from '../../net/NetClient';
import { RequestSvc } from '../../net/RequestSvc';

/** A favourite function as the server keeps it. */
export interface ShortcutRow {
  shortcutId: number;
  showOrder: number;
  name?: string;
}

const call =
  <Data>(apiKey: string) =>
  (params: Params = {}) =>
    RequestSvc.startRequest<Data>({ apiKey, ...params });

/** The functions that users keep within reach. */
export const shortcutApi = {
  fetchQuickFuncList: call<{ rows?: ShortcutRow[] }>('vx-config-func-shortcut-findByProduct'),
  fetchLoveQuickFuncList: call<{ rows?: ShortcutRow[] }>(
    'vx-config-func-shortcut-findByOwnerShortcuts',
  ),
  saveLoveQuickFuncList: call('vx-config-func-shortcut-updateOwnerShortcut'),
  checkHasTodo: call<{ val?: boolean }>('vx-rofa-hasTodo'),
};
