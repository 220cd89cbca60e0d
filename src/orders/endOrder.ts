import { BillCancellationModal } from '../bill/refund/BillCancellationModal';
import { userAlert } from '../components/popup/userAlert';
import { t } from '../core/texts/i18n';
import { moneyText } from '../core/texts/moneyText';
import { changeOrder, voidOrder } from './delivery/changeOrder';
import { restoreGoods } from './restoreGoods';
import type { SaleOrderDetailsStore } from './SaleOrderDetailsStore';

/** What becomes of an order's coupons. */
interface Choices {
  returnUsedCoupons?: boolean;
  deleteGrantCoupons?: boolean;
}

/** Nothing more of the order goes out. */
export async function finishOrder(store: SaleOrderDetailsStore) {
  const { moneyBack, seen } = store;
  const question = moneyBack
    ? t('stopBillPaysBack', { money: moneyText(moneyBack) })
    : t(store.hasGrantCoupon ? 'stopBillCantRollBack' : 'confirmStopBill');
  await userAlert({ message: store.questionToEnd(question), confirmBtnTxt: t('orderDone') });
  await changeOrder(store, () => store.orderDone(seen));
}

function askWhatEnds({ hasGrantCoupon, usedCoupon, cancelQuestion }: SaleOrderDetailsStore) {
  return new Promise<Choices>((resolve) => {
    BillCancellationModal.show({
      item: { hasGrantCoupon, usedCoupon },
      title: cancelQuestion,
      onConfirmCb: ({ returnChecked, invalidChecked }) =>
        resolve({ returnUsedCoupons: returnChecked, deleteGrantCoupons: invalidChecked }),
    });
  });
}

/** Takes an order out of force of which nothing went out yet. */
export async function cancelOrder(store: SaleOrderDetailsStore) {
  if (store.hasDeletedGoods) return restoreGoods(store);
  const { seen } = store;
  let choices: Choices = {};
  if (store.hasGrantCoupon || store.usedCoupon) choices = await askWhatEnds(store);
  else await userAlert({ message: store.cancelQuestion, confirmBtnTxt: t('voidBill') });
  await voidOrder(store, seen, choices);
}
