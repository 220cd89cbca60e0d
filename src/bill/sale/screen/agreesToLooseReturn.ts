import { AppAlert } from '../../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { withLoading } from '../../../components/popup/withLoading';
import { t } from '../../../core/texts/i18n';
import type { SaleEditor } from './SaleEditor';

/**
 * Goods that are paid for without their sale could come back once more, with a receipt that turns up later. Where they may
 * be from a sale of these days, the cashier says whether they are, and is led there.
 */
export async function agreesToLooseReturn({ store, navigation }: SaleEditor): Promise<boolean> {
  const { lastSale } = store;
  // Where nobody can tell, they are paid for all the same.
  await withLoading(() => lastSale.read()).catch(() => undefined);
  const { sale, cameBackOn } = lastSale;
  if (cameBackOn) {
    return asyncConfirmAlert({
      message: t('cameBackOn', { billNo: cameBackOn }),
      confirmBtnTxt: t('continue'),
      showCancelBtn: true,
    });
  }
  if (!sale?.mayComeAgain || lastSale.isOther) return true;
  return new Promise((resolve) => {
    const takeBackThere = () => {
      lastSale.open(navigation);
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
    AppAlert.alert(t('hint'), t('maybeOfSale', { billNo: sale.billNo }), buttons, { onSuppressed });
  });
}
