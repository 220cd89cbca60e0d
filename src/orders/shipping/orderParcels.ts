/*
 * Takes the chosen bills from order to printed waybill. The shop's address and mobile are checked
 * first, then the store submits, and the ids of the ordered bills go through print, whose failed
 * ids decide whether the page is left or another try is offered. A partial refusal arrives as a
 * thrown error that carries the ids that did succeed, so those are printed from the catch branch.
 * The user may leave during these waits, so isOpen is asked before the result dialogs.
 */
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import type { LogisShippingStore } from './LogisShippingStore';
import {
  buildMissingShopAddressDialogConfig,
  buildPartialSubmitResultDialogConfig,
  buildPartialSubmitResultMessage,
  buildSubmitErrorDialogConfig,
} from './shippingErrors';

export interface ShippingPage {
  store: LogisShippingStore;
  /** Shows the shop's own page, where its address is. */
  openShop: () => void;
  /** The page is still in front. */
  isOpen: () => boolean;
  /** The bills that have a parcel now. */
  onDone: (billIds: number[]) => void;
  leave: () => void;
}

interface AutoPrint {
  okBillIds: number[];
  onDone?: () => void;
  printAll: (billIds: number[]) => Promise<void>;
  getFailedBillIds?: () => number[];
  showPrinting?: () => void;
  dismissPrinting?: () => void;
}

/** Prints the waybills of what was ordered. */
export async function runPartialSubmitResultAutoPrint(options: AutoPrint) {
  const { okBillIds, onDone, printAll, getFailedBillIds, showPrinting, dismissPrinting } = options;
  // Told before printing starts, so the page knows of the parcels even when the printer fails.
  onDone?.();
  showPrinting?.();
  try {
    await printAll(okBillIds);
  } finally {
    // Runs also when printAll throws, so the loading toast doesn't stay; the error still goes on
    // to the caller.
    dismissPrinting?.();
  }
  return { failedBillIds: getFailedBillIds?.() ?? [] };
}

function askForShop(message: string, page: ShippingPage, confirmText = t('goToMaintain')) {
  AppAlert.alert(t('hint'), message, [
    { text: t('cancel') },
    {
      text: confirmText,
      onPress() {
        page.store.sender.forget();
        page.openShop();
      },
    },
  ]);
}

function print(okBillIds: number[], { store, onDone }: ShippingPage) {
  // Bills that share a parcel share a waybill: two bills in one parcel give one id to print, while
  // onDone still gets both.
  const waybills = store.waybillsOf(okBillIds);
  return runPartialSubmitResultAutoPrint({
    okBillIds: waybills,
    onDone: () => onDone(okBillIds),
    printAll: (ids) => store.printAll(ids),
    getFailedBillIds: () => store.printProgress?.failedBillIds ?? [],
    showPrinting: () => Toast.loading(t('waybillsPrinting', { done: 0, total: waybills.length })),
    dismissPrinting: () => Toast.dismiss(),
  });
}

const failedText = (failed: number[], { store }: ShippingPage) =>
  failed.length ? captioned(t('waybillsFailed', { num: failed.length }), store.printDiag) : '';

/** Offers what couldn't be printed once more, until it is or nobody wants it. */
function endShipping(failed: number[], page: ShippingPage) {
  if (!page.isOpen()) return;
  if (!failed.length) {
    page.leave();
    return;
  }
  AppAlert.alert(t('hint'), `${t('parcelsAllOrdered')}\n${failedText(failed, page)}`, [
    { text: t('back'), onPress: page.leave },
    {
      text: t('printAgain'),
      async onPress() {
        // Each retry ends in endShipping again with the ids that still fail; once there are none,
        // the page is left.
        await page.store.retryFailed();
        endShipping(page.store.printProgress?.failedBillIds ?? [], page);
      },
    },
  ]);
}

/** Orders the parcels and prints the waybills; what can't be done is told once. */
export async function orderParcels(page: ShippingPage) {
  const { store } = page;
  if (store.submitting) return;
  if (store.missing) {
    Toast.show(t(store.missing));
    return;
  }
  try {
    if (!(await store.sender.hasAddress())) {
      return askForShop(buildMissingShopAddressDialogConfig().message, page);
    }
    if (!(await store.sender.hasMobile()))
      return askForShop(t('shopPhoneRequiredForExpress'), page);
    const ordered = await store.submit();
    endShipping((await print(ordered, page)).failedBillIds, page);
  } catch (error) {
    // Only an error with a non-empty okBillIds counts as partial; any other gets undefined here
    // and is told below as a plain refusal.
    const partial = buildPartialSubmitResultDialogConfig(error);
    if (partial) {
      const { failedBillIds } = await print(partial.okBillIds, page);
      const message = buildPartialSubmitResultMessage({
        message: partial.message,
        failedBillIds,
        printFailedMessage: failedText(failedBillIds, page),
      });
      // The waybills were printed even if the page was left meanwhile; only the dialog is held
      // back.
      if (page.isOpen()) AppAlert.alert(t('hint'), message, [{ text: partial.confirmText }]);
      return;
    }
    if (!page.isOpen()) return;
    const { message, isSenderAddressDetail, confirmText } = buildSubmitErrorDialogConfig(error);
    if (isSenderAddressDetail) askForShop(message, page, confirmText);
    else showError(new Error(message));
  }
}
