import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FormRadioCell } from '../../components/form/FormRadioCell';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AutoRulePage } from './AutoRulePage';
import { EditAutoIssueBirPointRuleStore } from './EditAutoIssueBirPointRuleStore';

/** Changes by how much a birthday multiplies points, and for how long. */
const EditAutoIssueBirPointRuleScreen = observer(function EditAutoIssueBirPointRuleScreen(
  props: ScreenProps,
) {
  const [store] = useState(() => new EditAutoIssueBirPointRuleStore());
  return (
    <AutoRulePage {...props} store={store} title={t('setScoreRule')} canEnable>
      <FormRadioCell
        title={t('termOfValidity')}
        options={store.effectDayTypes}
        selectedItem={store.effectDayType}
        disable={!store.editable}
        onValueChanged={(type) => store.setEffectDayType(type)}
      />
    </AutoRulePage>
  );
});

export default EditAutoIssueBirPointRuleScreen;
