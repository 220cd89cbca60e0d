import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { t } from '../../core/texts/i18n';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChoiceRows } from '../ChoiceRows';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';
import { ReturnDeadlineStore } from './ReturnDeadlineStore';

/** After how many days the shop no longer takes goods back, or only when somebody says so. */
export const ReturnDeadlineReminderScreen = observer(function ReturnDeadlineReminderScreen({
  navigation,
  route,
}: ScreenProps) {
  const [store] = useState(() => new ReturnDeadlineStore());
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });
  const bases = [t('fromBusinessDate'), t('fromEntryDate')];

  const chooseBasis = () =>
    ActionSheet.showActionSheetWithOptions(
      { title: t('selectedHintPrefix'), options: bases, cancelText: t('cancel') },
      (index) => {
        if (index >= 0) store.setBasis(index);
      },
    );

  async function save() {
    if (await saveSetting(() => store.save())) navigation.goBack();
  }

  return (
    <SettingPage title={t('returnDeadlineReminder')} source={store} onSave={save} onBack={leave}>
      {() => (
        <>
          <FormSwitchCell
            title={t('enableReturnDeadline')}
            value={store.enableReminder}
            onValueChange={store.setEnabled}
          />
          {store.enableReminder ? (
            <>
              <FormEditorCell
                required
                onlyInteger
                type="num"
                title={t('returnDeadlineDays')}
                placeholder={t('inputDays')}
                value={store.reminderDays || ''}
                onValueChange={(text) => store.setDays(Number(text))}
              />
              <FormEditorCell
                title={t('deadlineCountedFrom')}
                value={bases[store.expiredaysSalesProdateValue]}
                onPress={chooseBasis}
              />
              <ChoiceRows
                title={t('lateReturns')}
                value={store.level}
                options={[
                  { key: '1', title: t('askAtLateReturn'), note: t('askAtLateReturnNote') },
                  { key: '2', title: t('refuseLateReturn'), note: t('refuseLateReturnNote') },
                ]}
                onChange={store.setLevel}
              />
            </>
          ) : null}
        </>
      )}
    </SettingPage>
  );
});
