import { AppAlert } from '../../../components/popup/AppAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { userAlert } from '../../../components/popup/userAlert';
import { withLoading } from '../../../components/popup/withLoading';
import { DefaultScanAdaptor } from '../../../components/scan/ScanAdaptor';
import { ScanSvc } from '../../../components/scan/ScanSvc';
import { Features } from '../../../core/rights/Features';
import { mayUsePriceType } from '../../../core/rights/mayUsePriceType';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { captioned } from '../../../core/texts/punctuation';
import { OperationSounds } from '../../../devices/OperationSounds';
import { navigationRef } from '../../../navigation/navigationRef';
import type { BillCustomer } from '../../editor/BillCustomer';
import { priceTypeInUse } from '../../editor/salePriceType';
import type { SaleEditorStore } from '../SaleEditorStore';
import { priceTypeTitle } from './usablePriceTypes';

const PRICE_TYPES = 5;

/** Customers buy at prices of their own, which not every user may give. */
export async function onCheckCustomerEnableHandler(customer?: Pick<BillCustomer, 'priceType'>) {
  const type = Number(customer?.priceType) || 0;
  const hasOwnType = type >= 1 && type <= PRICE_TYPES;
  if (!stores.commonStore.enableMultiplePrice || !hasOwnType) return true;
  if (mayUsePriceType(priceTypeInUse(type))) return true;
  AppAlert.alert(t('reminder'), t('noRightForCustomerPrice', { name: priceTypeTitle(type) }));
  return false;
}

export const askForNewPrices = (question = t('reloadPriceWhenSel')) =>
  new Promise<boolean>((resolve) => {
    const buttons = [
      { text: t('hold'), onPress: () => resolve(false) },
      { text: t('reloadPrice'), onPress: () => resolve(true) },
    ];
    const onSuppressed = () => resolve(false);
    AppAlert.alert(t('hint'), question, buttons, { onSuppressed });
  });

/** Reports a change of the customer. */
async function change(store: SaleEditorStore, how: string, run: () => Promise<unknown>) {
  const former = store.customer?.id;
  await withLoading(run);
  const next = store.customer?.id;
  if (next !== former) store.tracking.trackSaleFeatureApply('customer', next ? how : 'clear');
  if (store.customer && store.customer.balance === undefined) Toast.show(t('customerMoneyUnknown'));
}

/** Puts a customer on the bill, or takes him off. Prices and money that don't load leave him there. */
export function chooseCustomer(store: SaleEditorStore, customer?: BillCustomer) {
  return change(store, 'list', () =>
    store.buyer.choose(customer, askForNewPrices, onCheckCustomerEnableHandler),
  ).catch(() => undefined);
}

/** The customer on the bill may have other terms by now: they are asked about as those of another one. */
export const renewCustomer = (store: SaleEditorStore) =>
  store.buyer
    .renew(() => askForNewPrices(t('customerTermsChanged')), onCheckCustomerEnableHandler)
    .catch(() => undefined);

/** Puts the holder of a card on the bill; answers false when nobody holds it. */
async function chooseHolder(
  store: SaleEditorStore,
  code: string,
  check = onCheckCustomerEnableHandler,
) {
  let isKnown = false;
  await change(store, 'scan', async () => {
    isKnown = await store.buyer.chooseByCard(code, askForNewPrices, check);
  });
  return isKnown;
}

/** Among the goods a card may be scanned, too. What nobody holds was meant for goods, and makes no customer. */
export async function takeScannedCard(
  store: SaleEditorStore,
  code: string,
  check?: typeof onCheckCustomerEnableHandler,
) {
  if (!(await chooseHolder(store, code, check).catch(() => false))) return false;
  OperationSounds.playSuccessSound();
  if (store.customer) Toast.showAtTop(captioned(t('customer'), store.customer.name));
  return true;
}

/** The customer shows his membership card. */
export async function dealVipCode(store: SaleEditorStore, code: string) {
  try {
    if (await chooseHolder(store, code)) return;
    if (!PermissionSvc.hasPermission(Features.customer.add)) {
      AppAlert.alert(t('cardWithoutCustomer'));
      return;
    }
    await userAlert({ message: t('createCustomerForCard'), confirmBtnTxt: t('create') });
    await change(store, 'scan', () => store.buyer.createForCard(code, askForNewPrices));
  } catch (error) {
    showError(error);
  }
}

export function onScanVipCard(store: SaleEditorStore) {
  store.tracking.trackSaleFeatureOpen('customer', 'scan');
  const adaptor = new DefaultScanAdaptor('qrcode');
  adaptor.setResultCb((code) => {
    navigationRef.pop();
    dealVipCode(store, code);
    return false;
  });
  return ScanSvc.shared().scan(adaptor);
}
