import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { openScannedBill } from '../../devices/openScannedBill';
import { closePagesAbove } from '../../duo/closePagesAbove';
import { resetDuoSceneForNewBill } from '../../duo/resetDuoSceneForNewBill';
import { finishScanOrderCompletion } from '../../duo/ScanOrderCompletion';
import { frontNavigation } from '../../navigation/frontNavigation';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import { billKind } from '../billKinds';
import { openEditorOf } from '../editor/BillEditorSession';
import { returnFromBill } from './returnFromBill';
import type { SuccessPage } from './SuccessPage';

/** Back to the editor, where the next bill of this kind begins. */
function startNextBill({ store, navigation, route }: SuccessPage) {
  const { type, subtype } = route.params;
  if (type === BillType.TIMES_CARD) {
    const isUse = subtype === BillSubType.TIMES_CARD_USE;
    NavigationUtl.goBackTo(isUse ? 'UseTimesCardScreen' : 'TimesCardOpenScreen', navigation);
  } else {
    store.willGoBackToBillingHandler?.(route.params);
    const hasReturned = resetDuoSceneForNewBill({ navigation, route });
    if (!hasReturned) NavigationUtl.goBackTo(store.billingScreen, navigation);
  }
  EventBus.emit(EventTypes.BILL_AGAIN, true);
}

function editorOf({ route }: SuccessPage) {
  const { editorStore } = billKind(route.params.type);
  const store = editorStore && stores[editorStore];
  return store && openEditorOf(store);
}

/** Who asks for another bill is where he finds its goods. */
export function makeAnother(page: SuccessPage) {
  startNextBill(page);
  editorOf(page)?.goOnPicking();
}

/** Who scans here has the next customer before him: the next bill begins with the code. */
export function scansNextBill(page: SuccessPage) {
  const { store, navigation } = page;
  const editor = store.enableBillAgain && !store.nextStep ? editorOf(page) : undefined;
  if (!editor) return undefined;
  return async (code: string) => {
    if (await openScannedBill(code)) return;
    // The last customer's ticket, which may lie over the page, closes with it.
    if (navigation.isFocused()) startNextBill(page);
    editor.scannerSvc.read(code);
  };
}

/** A bill that was changed stands beneath its editor. From a new one the next begins. */
export function goBack(page: SuccessPage) {
  const { store, navigation, route } = page;
  const { routes } = navigation.getState();
  const editor = routes.findLastIndex(({ name }) => name === store.billingScreen);
  if (route.params.data.isChanged && editor > 0) {
    closePagesAbove(navigation, routes[editor - 1].key);
  } else startNextBill(page);
}

/** Back to where the user came from before he made the bill. */
export function finishBilling({ navigation, route }: SuccessPage) {
  const { scanOrderCompletion, type, subtype, successBackScreen } = route.params;
  EventBus.emit(EventTypes.SYNC_PURCHASE_ORDER_DETAILS);
  EventBus.emit(EventTypes.SYNC_PURCHASE_ORDER);
  EventBus.emit(EventTypes.SYNC_PUR_ORDER_DELIVER);
  if (finishScanOrderCompletion(navigation, scanOrderCompletion)) return;
  returnFromBill(navigation, { type, subtype, successBackScreen });
}

const PAGES: Partial<Record<string, { name: string; right: string }>> = {
  [BillType.SALE]: { name: 'SaleBillDetailsV2Screen', right: Features.sale.update },
  [BillType.PURCHASE]: { name: 'PurchaseDetailsScreen', right: Features.purchase.update },
};

/** Opens the saved bill to be corrected; nothing where there is no single one, or the user may change none. */
export function correctionOf(page: SuccessPage) {
  const { type, isOrder, data } = page.route.params;
  const own = isOrder || data.ids || data.isFinished ? undefined : PAGES[type];
  if (!data.val || !own || !PermissionSvc.hasPermission(own.right)) return undefined;
  return () => {
    finishBilling(page);
    frontNavigation.navigate(own.name, { billId: data.val, isToCorrect: true });
  };
}
