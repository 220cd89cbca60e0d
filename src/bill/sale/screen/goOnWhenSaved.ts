import { withLoading } from '../../../components/popup/withLoading';
import { findAnswer } from '../../editor/SentBill';
import { openPayment } from './onBottomButtonClick';
import type { SaleEditor } from './SaleEditor';

/**
 * A bill whose last save nobody answered may be on the server. Then the cashier goes on from there:
 * its payment page leads to the end of the sale. Answers whether it was so.
 */
export async function goOnWhenSaved(editor: SaleEditor) {
  const { sent } = editor.store;
  if (!sent || !(await withLoading(() => findAnswer(sent)))) return false;
  openPayment(editor);
  return true;
}
