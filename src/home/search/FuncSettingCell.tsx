/*
 * Shows one found setting as a row; a tap saves the term to the history and then opens the
 * setting. The keyword comes from the parent, which thereby decides which term is highlighted.
 */
import { t } from '../../core/texts/i18n';
import { navigationRef } from '../../navigation/navigationRef';
import { openSetting } from '../../settings/openSetting';
import type { SettingsConfigItem } from '../../settings/settingsConfigs';
import { EntryRow } from './EntryRow';
import { useGlobalSearchStore } from './GlobalSearchContext';

interface Props {
  item: SettingsConfigItem;
  highlightKeyword: string;
}

export function FuncSettingCell({ item, highlightKeyword }: Props) {
  const store = useGlobalSearchStore();

  function open() {
    store.saveHistory();
    openSetting(navigationRef, item, 'global_search');
  }

  return <EntryRow title={t(item.title)} keyword={highlightKeyword} onPress={open} />;
}
