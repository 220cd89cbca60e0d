import { AppAlert } from '../../../components/popup/AppAlert';
import { showError } from '../../../components/popup/showError';
import { withLoading } from '../../../components/popup/withLoading';
import { t } from '../../../core/texts/i18n';
import { captioned } from '../../../core/texts/punctuation';
import type { SaleEditor } from './SaleEditor';

/**
 * Goods that are paid for without their sale could come back once more, with a receipt that turns up later. Where they may
 * be from a sale of these days, the cashier says whether they are, and is led there.
 */
export async function agreesToLooseReturn({ store, navigation }: SaleEditor): Promise<boolean> {
  const { lastSale, totalNum } = store;
  // Where nobody can tell, they are paid for all the same.
  await withLoading(() => lastSale.follow()).catch(() => undefined);
  // Some have come back with their sale meanwhile: it is another sum.
  if (store.totalNum !== totalNum) return false;
  const { sale, isOther } = lastSale;
  if (!sale?.mayComeAgain || isOther) return true;
  const question = [t('maybeOfSale', { billNo: sale.billNo })];
  if (sale.customer) question.push(captioned(t('customer'), sale.customer));
  return new Promise((resolve) => {
    const takeBackThere = () => {
      lastSale.open(navigation).catch(showError);
      resolve(false);
    };
    const goOn = () => {
      lastSale.deny();
      resolve(true);
    };
    const buttons = [
      { text: t('otherPiece'), onPress: goOn },
      { text: t('returnOnSale'), onPress: takeBackThere },
    ];
    // Nobody has said that they are others where nobody could answer.
    const onSuppressed = () => resolve(false);
    AppAlert.alert(t('hint'), question.join('\n'), buttons, { onSuppressed });
  });
}
