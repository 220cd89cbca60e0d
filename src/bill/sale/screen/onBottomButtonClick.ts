import { AppAlert } from '../../../components/popup/AppAlert';
import { showError } from '../../../components/popup/showError';
import { withLoading } from '../../../components/popup/withLoading';
import { t } from '../../../core/i18n';
import { stores } from '../../../core/stores';
import { TenantParamKeys } from '../../../core/TenantParamKeys';
import { jumpToRechargeV2 } from '../../../customer/jumpToRechargeV2';
import type { BillDetailItem } from '../../editor/BillDetailItem';
import type { SaleEditor } from './SaleEditor';
import { takePickedGoods } from './takePickedGoods';

const EDITING_ENDS_MS = 200;

function describe({ goodsItem }: BillDetailItem, codeTitle: string) {
  const { spec1, spec2 } = stores.commonStore;
  const { code, colorName = '', sizeName = '' } = goodsItem;
  return `${codeTitle}:${code},${spec1.name}:${colorName},${spec2.name}:${sizeName}`;
}

/** Without `next` the user can only take note. */
function warn(message: string, lines: string[], next?: () => void) {
  const buttons = next && [{ text: t('cancel') }, { text: t('continue'), onPress: next }];
  AppAlert.alert(t('hint'), [message, ...lines].join('\n'), buttons);
}

/** Goods that come back should not be more than what this customer bought. */
async function checkReturnedNum({ store }: SaleEditor, next: () => void) {
  const { salesCheckBackNum, salesBackMatExpireDaysAllowInput } = stores.commonStore;
  const hasReturns = store.detailItems.some(({ num }) => num < 0);
  const isChecked = salesCheckBackNum && store.customer && hasReturns;
  const lines = isChecked && (await withLoading(() => store.checkReturnGoodNum()));
  if (!lines) return next();
  const texts = lines.map(
    (line) =>
      `${describe(line, t('dress_code'))},${t('getGoodsNumber')}${line.goodsItem.soldNum ?? 0}`,
  );
  const canContinue = salesBackMatExpireDaysAllowInput;
  warn(t('checkBackNumThanGetNum'), texts, canContinue ? next : undefined);
}

/** Warns of goods that were sold again after they had come back. */
export function onHandleRepFlagReturnGoodCheck(
  lines: readonly BillDetailItem[],
  next?: () => void,
) {
  const texts = lines.map((line) => describe(line, t('replenishmentNo')));
  if (stores.commonStore.salesBackmatSecondsaleAllowinput) {
    warn(t('goodReplenishCannotReturnShouldContine'), texts, next);
  } else {
    warn(t('goodReplenishCannotReturn'), texts);
  }
}

async function checkSoldAgain({ store }: SaleEditor, next: () => void) {
  const isChecked = stores.commonStore.salesSecondsaleCheck;
  const lines = isChecked && (await withLoading(() => store.checkRepReturnGood()));
  if (lines) onHandleRepFlagReturnGoodCheck(lines, next);
  else next();
}

/** Checks the bill and goes on to its payment. */
export async function onBottomButtonClick(editor: SaleEditor) {
  const { store, scannerSvc, navigation } = editor;
  // A field that is left by this tap still takes over its text, and scanned goods reach the bill.
  await scannerSvc.betweenCodes(
    () => new Promise((resolve) => setTimeout(resolve, EDITING_ENDS_MS)),
  );
  if (!(await takePickedGoods(store))) return;
  if (!store.details.size && !store.giftDetails.size) {
    AppAlert.alert(t('goodsNotNull'));
    return;
  }
  const pay = () => {
    // The user may have left meanwhile.
    if (!navigation.isFocused()) return;
    store.tracking.trackSaleFeatureOpen('payment', 'button');
    editor.openPayment();
  };
  await checkReturnedNum(editor, () => checkSoldAgain(editor, pay).catch(showError)).catch(
    showError,
  );
}

/** An order ties up the customer's money: where the shop wants it, the user hears when it won't do. */
export function checkAvailableThenPay(editor: SaleEditor) {
  const { store } = editor;
  const { customer, billPageTotalMoney } = store;
  const { tenantParams, priceScale } = stores.commonStore;
  const isChecked = tenantParams[TenantParamKeys.rofa_balance_inc_order_rest_money] === '1';
  const available = Number(store.availableBalance) || 0;
  if (!isChecked || !customer || available >= billPageTotalMoney) {
    onBottomButtonClick(editor);
    return;
  }
  const figures = { available: available.toFixed(priceScale), total: billPageTotalMoney };
  AppAlert.alert(t('availableBalanceNotEnough'), t('availableBalanceNotEnoughTip', figures), [
    { text: t('cancel'), style: 'cancel' },
    {
      text: t('recharge'),
      onPress: () => jumpToRechargeV2(customer.id, () => store.loadCustExtInfo()),
    },
    { text: t('goPaying'), onPress: () => onBottomButtonClick(editor) },
  ]);
}
