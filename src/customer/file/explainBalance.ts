import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { balanceLines } from './balanceLines';
import type { CustomerDetailsStore } from './CustomerDetailsStore';
import { showBreakdown } from './showBreakdown';

/** Shows of what a customer's balance consists, which is asked for again where it couldn't be read. */
export async function explainBalance(file: CustomerDetailsStore) {
  try {
    if (!file.custBSItem) await withLoading(file.readBalance);
    showBreakdown(
      t('balance'),
      balanceLines(file.custBSItem ?? {}, stores.commonStore.keepsDebtApart),
    );
  } catch (error) {
    showError(error);
  }
}
