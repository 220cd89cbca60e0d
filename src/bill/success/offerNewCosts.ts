import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { captureSession } from '../../core/loading/captureSession';
import { t } from '../../core/texts/i18n';
import type { BillResult } from '../editor/BillResult';
import { findNewCosts, newCostsText, takeOverCosts } from './newCosts';

/** Asks whether goods cost from now on what they came at, where no page follows the save that could say so. */
export async function offerNewCosts(saved: Pick<BillResult, 'val'>) {
  const costs = await findNewCosts(saved, captureSession());
  if (!costs.length) return;
  const takeOver = () => takeOverCosts(costs).catch(showError);
  AppAlert.alert(t('hint'), [newCostsText(costs), t('newCostForAll')].join('\n'), [
    { text: t('cancel') },
    { text: t(costs.length > 1 ? 'useNewCosts' : 'useNewCost'), onPress: takeOver },
  ]);
}
