/*
 * Sends the customer to recharge and, after it, offers the bill a better discount. The buyer is
 * loaded again first, because the usual discount is worked out from the customer's renewed data.
 */
import { StackActions } from '@react-navigation/native';
import { showError } from '../../../components/popup/showError';
import { userAlert } from '../../../components/popup/userAlert';
import { t } from '../../../core/texts/i18n';
import { jumpToRecharge } from '../../../customer/jumpToRecharge';
import { takePickedGoods } from '../../editorPage/takePickedGoods';
import { followsCustomer, usualDiscount } from '../usualDiscount';
import type { SaleEditor } from './SaleEditor';

/** Closes what lies above the editor. */
function returnToEditor({ navigation, routeKey }: SaleEditor) {
  const { routes, key } = navigation.getState();
  // With four routes and the editor at index 1, above is 4 - 1 - 1 = 2, so two pages are popped.
  // At 0 the editor is already on top and nothing is dispatched.
  const above = routes.length - 1 - routes.findIndex((route) => route.key === routeKey);
  if (above > 0)
    navigation.dispatch({ ...StackActions.pop(above), source: undefined, target: key });
}

/** Money paid in may bring the customer a better discount, which the bill can take over. */
export function rechargeCustomer(editor: SaleEditor) {
  const { store } = editor;
  if (!store.customer) return;
  jumpToRecharge(store.customer.id, async () => {
    try {
      await store.buyer.load();
      store.buyer.noteTerms();
      const discount = usualDiscount(store.customer);
      // A smaller factor is the better one: 0.8 replaces 0.9, while an equal or larger one leaves
      // the bill as it is.
      if (!followsCustomer() || discount >= store.discount) return;
      await userAlert({ message: t('billDiscountChangedConfirm') });
      store.buyer.takeDiscount(discount);
      if (await takePickedGoods(store)) returnToEditor(editor);
    } catch (error) {
      showError(error);
    }
  });
}
