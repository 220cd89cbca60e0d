import type { ShopBillLine } from '../../bill/history/transfers/ShopBill';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { plus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';

const DELETED = -1;

/** The labels that the goods of a bill need: as many as there are pieces, none for goods that are gone. */
function labelsOf(lines: readonly ShopBillLine[]) {
  const details: Record<string, number> = {};
  const styles = new Set<number>();
  for (const { tenantSpuId, colorId, sizeId, commitNum, shopSpuFlag } of lines) {
    const num = Math.abs(Number(commitNum) || 0);
    if (!num || shopSpuFlag === DELETED) continue;
    const key = [tenantSpuId, colorId, sizeId].join('_');
    details[key] = plus(details[key] ?? 0, num);
    styles.add(tenantSpuId);
  }
  return { SPUID: [...styles].join(), details };
}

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
  if (isAgreed) navigation.navigate('PrintBarcodeScreen', labelsOf(lines));
}
