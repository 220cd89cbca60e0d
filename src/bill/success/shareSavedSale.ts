import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { BillApiSvc } from '../editor/BillApiSvc';
import type { SuccessPage } from './SuccessPage';
import { shareSale } from './shareSale';
import { trackSavedSale } from './trackSavedSale';

/** Brings the sale that was just saved to its customer. */
export async function shareSavedSale(page: SuccessPage) {
  trackSavedSale(page, 'open', 'share', 'mini_program');
  try {
    const jsonParam = { isPend: 0, id: page.store.data.val };
    const { data } = await withLoading(() => BillApiSvc.fetchBill({ wrapper: true, jsonParam }));
    await shareSale(data.main);
    trackSavedSale(page, 'apply', 'share', 'mini_program');
  } catch (error) {
    showError(error);
  }
}
