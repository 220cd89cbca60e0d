import { observer } from 'mobx-react-lite';
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../../components/form/FormSwitchCell';
import { NewbieTaskManager } from '../../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../../components/guide/newbie/NewbieTaskWrapper';
import { SeparatorLine } from '../../../components/list/SeparatorLine';
import { t } from '../../../core/texts/i18n';
import type { PriceTypeState } from './PriceTypeState';

interface Props {
  store: PriceTypeState;
  onAutoCountChange: (isOn: boolean) => void;
}

/** What every price type has, however its prices are worked out. */
export const PriceTypeHead = observer(function PriceTypeHead({ store, onAutoCountChange }: Props) {
  function handleAutoCountChange(isOn: boolean) {
    onAutoCountChange(isOn);
    if (isOn) NewbieTaskManager.shared().report('setSalesPriceRatioAddRule');
  }

  return (
    <>
      <SeparatorLine height={10} transparent />
      <FormEditorCell
        required
        title={t('name')}
        value={store.name}
        placeholder={t('pleaseInput')}
        onValueChange={(name) => store.setName(name)}
        showSeparator
      />
      <FormSwitchCell
        title={t('isInUse')}
        value={store.isEnabled}
        onValueChange={(isOn) => store.setEnabled(isOn)}
      />
      <SeparatorLine />
      <FormSwitchCell
        title={t('defaultPriceType')}
        hintMessage={t('defaultPriceTypeTip')}
        value={store.isDefault}
        readOnly={store.isDefault}
        onValueChange={() => store.makeDefault()}
      />
      <SeparatorLine />
      <FormSwitchCell
        title={t('specialPriceType')}
        hintMessage={t('specialPriceTypeTip')}
        value={store.isSpecialPrice}
        onValueChange={() => store.makeSpecialPrice()}
      />
      <SeparatorLine height={10} transparent />
      <NewbieTaskWrapper taskStepKey="setSalesPriceRatioAddRule" autoDone={false}>
        <FormSwitchCell
          title={t('autoCountPrice')}
          hintMessage={t('autoCountPriceTip')}
          value={store.autoCountSalesPrice}
          onValueChange={handleAutoCountChange}
        />
      </NewbieTaskWrapper>
    </>
  );
});
