import { FormRadioCell } from '../../../components/form/FormRadioCell';
import { NoteLink } from '../../../components/form/NoteLink';
import { t } from '../../../core/texts/i18n';

interface Props {
  /** Another shop's rule is only read here. */
  editable: boolean;
  applicableAll: boolean;
  onChange: (isForAll: boolean) => void;
}

const OWN = 'own';
const ALL = 'all';

/** Whether a rule acts in all shops or only in this one. */
export function ApplicableShop({ editable, applicableAll, onChange }: Props) {
  return (
    <>
      <FormRadioCell
        title={t('applicableStores')}
        selectedItem={applicableAll ? ALL : OWN}
        options={[
          { key: ALL, title: t('allShops') },
          { key: OWN, title: t('onlyThisShop') },
        ]}
        disable={!editable}
        onValueChanged={(key) => onChange(key === ALL)}
      />
      {editable ? null : <NoteLink text={t('ruleOfAnotherShop')} />}
    </>
  );
}
