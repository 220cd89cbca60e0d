import { observer } from 'mobx-react-lite';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { useRebateRulesStore } from './RebateRulesStoreProvider';
import type { RebateStep } from './rebateRule';

interface Props {
  index: number;
  field: keyof RebateStep;
  title: string;
  unit?: string;
}

/** A number of a step, with what is wrong with it below. */
export const StepField = observer(function StepField({ index, field, title, unit }: Props) {
  const { rebateMoneyStore: store } = useRebateRulesStore();
  const fault = store.faults[index]?.[field];
  return (
    <FormEditorCell
      showSeparator
      type="num"
      negativeEnable={false}
      title={title}
      value={store.steps[index]?.[field]}
      valSubfix={unit ?? stores.commonStore.curMoneyUnit}
      placeholder={t('pleaseInput')}
      fault={fault && t(fault)}
      onValueChange={(text) => store.typeStep(index, field, text)}
    />
  );
});
