import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { showError } from '../../components/popup/showError';
import type { ThemePreference } from '../../components/theme/ThemeKit';
import { ThemeModeSvc } from '../../core/ThemeModeSvc';
import { t } from '../../core/texts/i18n';
import { ChoiceRows } from '../ChoiceRows';
import { ChoiceStore } from '../ChoiceStore';
import { SettingPage } from '../SettingPage';

const read = async () => (await ThemeModeSvc.getLocalTheme()).key;

/** Light or dark, on this device. */
export const AppearanceScreen = observer(function AppearanceScreen() {
  const [store] = useState(
    () => new ChoiceStore<ThemePreference>(read, ThemeModeSvc.setLocalTheme),
  );
  const follow = { key: 'automatic' as const, title: t('followSys') };
  return (
    <SettingPage title={t('appearance')} source={store}>
      {() => (
        <ChoiceRows<ThemePreference>
          value={store.value}
          options={[
            ...(ThemeModeSvc.darkSupport() ? [follow] : []),
            { key: 'light', title: t('normalMode') },
            { key: 'dark', title: t('darkMode') },
          ]}
          onChange={(key) => store.choose(key).catch(showError)}
        />
      )}
    </SettingPage>
  );
});
