import { FormEditorCell } from '../components/form/FormEditorCell';
import { t } from '../core/texts/i18n';

/** Who adds a customer in the middle of a bill may hold her money already: it isn't from before, but a recharge. */
export const RechargeLaterCell = () => (
  <FormEditorCell readOnly title={t('recharge')} value={t('rechargeOnceSaved')} />
);
