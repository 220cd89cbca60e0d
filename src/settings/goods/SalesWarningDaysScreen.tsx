import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { fieldTexts } from '../../core/saving/SharedRecord';
import { t } from '../../core/texts/i18n';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ParameterStore } from '../ParameterStore';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';
import { warningDaysFault } from './warningDaysFault';

const CODE = 'rofa_dres_sales_warning_days';

/** The shortest time that goods are planned to be on sale. */
export const SalesWarningDaysScreen = observer(function SalesWarningDaysScreen(props: ScreenProps) {
  const { navigation, route } = props;
  const [store] = useState(
    () => new ParameterStore([CODE], fieldTexts({ [CODE]: 'salesWarningDays' })),
  );
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  async function save() {
    if (await saveSetting(() => store.saveChanges())) navigation.goBack();
  }

  return (
    <SettingPage title={t('salesWarningDays')} source={store} onSave={save} onBack={leave}>
      {() => (
        <FormEditorCell
          type="num"
          title={t('salesWarningDays')}
          placeholder={t('inputSalesWarningDays')}
          value={store.value(CODE)}
          onValueChangeCheck={warningDaysFault}
          onValueChange={(text) => store.change(CODE, text ? NumberUtl.toFixed(text, 0) : 0)}
        />
      )}
    </SettingPage>
  );
});
