import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormRadioCell } from '../../components/form/FormRadioCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';
import { DeductionType, GiftDeductionStore } from './GiftDeductionStore';

export const SetForDeductionOfStoredBalance = observer(function SetForDeductionOfStoredBalance({
  navigation,
  route,
}: ScreenProps) {
  const [store] = useState(() => new GiftDeductionStore());
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });
  const isRatio = store.deductionType === DeductionType.ratio;

  /** Without the rule both kinds of money pay together again, which isn't what "off" says. */
  async function toggle(isOn: boolean) {
    const message = t('giftDeductionOff');
    if (isOn || (await asyncConfirmAlert({ message, showCancelBtn: true }))) store.setEnabled(isOn);
  }

  async function save() {
    if (await saveSetting(store.save)) navigation.goBack();
  }

  return (
    <SettingPage title={t('setForDeductionStoredGift')} source={store} onSave={save} onBack={leave}>
      {() => (
        <>
          <FormSwitchCell
            title={t('enableGiftDeduction')}
            value={store.enableStoredGiftDeduction}
            onValueChange={toggle}
          />
          {store.enableStoredGiftDeduction ? (
            <>
              <FormRadioCell
                textBack
                title={t('type')}
                selectedItem={store.deductionType}
                options={[
                  { key: DeductionType.ratio, title: t('ratioDeduction') },
                  { key: DeductionType.fixed, title: t('fixedDeduction') },
                ]}
                onValueChanged={store.setType}
              />
              <FormEditorCell
                key={store.deductionType}
                required
                type="num"
                title={t(isRatio ? 'deductionShare' : 'deductionAmount')}
                value={store.deductionValue || ''}
                placeholder="0"
                valSubfix={isRatio ? '%' : stores.commonStore.curMoneyUnit}
                onValueChange={store.setValue}
              />
              {isRatio ? (
                <FormSwitchCell
                  title={t('roundShareDown')}
                  value={store.giftPayMoneyRoundMode === 'floor'}
                  onValueChange={(isOn) => store.setRounding(isOn ? 'floor' : 'none')}
                />
              ) : null}
            </>
          ) : null}
        </>
      )}
    </SettingPage>
  );
});
