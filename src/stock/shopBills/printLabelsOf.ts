import type { ShopBillLine } from '../../bill/history/transfers/ShopBill';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { t } from '../../core/texts/i18n';
import { labelsOf } from '../../goods/list/labelsOf';
import type { ScreenProps } from '../../navigation/ScreenProps';

const DELETED = -1;

/** Leads to the labels, and says before that some goods can't have any. */
export async function printLabelsOf(
  lines: readonly ShopBillLine[],
  navigation: ScreenProps['navigation'],
) {
  const gone = lines.filter(({ shopSpuFlag }) => shopSpuFlag === DELETED);
  if (gone.length === lines.length) {
    AppAlert.alert(t('hint'), t('cantPrintInvalidGoods'));
    return;
  }
  const isAgreed =
    !gone.length ||
    (await asyncConfirmAlert({
      message: t('cantPrintInvalidGoodsDetail'),
      confirmBtnTxt: t('continue'),
      showCancelBtn: true,
    }));
  if (!isAgreed) return;
  const counted = lines
    .filter(({ shopSpuFlag }) => shopSpuFlag !== DELETED)
    .map((line) => ({ ...line, num: Math.abs(Number(line.commitNum) || 0) }));
  navigation.navigate('PrintBarcodeScreen', labelsOf(counted));
}
