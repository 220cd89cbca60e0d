/*
 * Leads a user into a first job: it marks the task as in progress, starts its guide, goes home
 * and, where the job begins elsewhere, opens that page above home. FIRST_PAGES holds the
 * exceptions, BEGIN_AT_HOME the tasks that need no further page, and the others open the page
 * named in newbieTasks. The session and the front page are noted before the request and compared
 * after it, so a late answer doesn't move somebody who is already elsewhere.
 */
import { BillSubType } from '../../bill/BillSubType';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { type NewbieTaskCode, TaskStatus } from '../../components/guide/newbie/newbieTaskSteps';
import { newbieTasks } from '../../components/guide/newbie/newbieTasks';
import { showError } from '../../components/popup/showError';
import { captureSession } from '../../core/loading/captureSession';
import { stores } from '../../core/stores';
import { frontNavigation } from '../../navigation/frontNavigation';
import { navigationRef } from '../../navigation/navigationRef';
import { returnHome } from '../../navigation/returnHome';
import { interactions } from '../../platform/interactions';
import { scanToStorage } from '../search/functions/scanToStorage';

/**
 * Gives a function and doesn't navigate yet, since the table below is built when the module loads.
 */
const open = (name: string, params?: object) => () => navigationRef.navigate(name, params);

/** What is pressed first stands at home, or on the page that opens above it. */
const FIRST_PAGES: Partial<Record<NewbieTaskCode, () => unknown>> = {
  createRechargeBill: open('CustomerIndexV2Screen'),
  // Opens the purchase editor with the subtype of a return; without it the editor wouldn't be told
  // which of the two is meant.
  createPurBackBill() {
    NewbieTaskManager.shared().report('createPurBackBill');
    const { PURCHASE_RETURN: billSubType } = BillSubType;
    navigationRef.navigate('PurchaseBillEditor', { billSubType });
  },
  createSalesBackBill: () =>
    navigationRef.navigate('BillHistoryScreen', { store: stores.saleBillHistoryStore }),
  usePrintLabel: open('GoodsIndexScreen'),
  usePurScan: () => scanToStorage(frontNavigation),
  connectCloudScanner: open('SmartScannerConfigScreen', { scannerTab: 'cloud' }),
  // The module is imported at the press, so its code isn't needed to load this table.
  async createVipCard() {
    const card = await import('../../customer/memberCard/onOpenVIPCard');
    await card.onOpenVIPCard(frontNavigation);
  },
  async createMemberRegisterPlan() {
    const plans = await import('../../marketing/coupons/plans/openNewUserCouponsEntry');
    await plans.openNewUserCouponsEntry(frontNavigation);
  },
  async setSalesPriceRatio() {
    const prices = await import('../../goods/prices/rules/priceTypeEditor');
    await prices.editDefaultPriceType(frontNavigation);
  },
  async useScanPay() {
    const pay = await import('../../finance/onlinePay/openOnlinePay');
    pay.openOnlinePayDesc();
  },
};

/**
 * For these the way ends on the home page.
 */
const BEGIN_AT_HOME: NewbieTaskCode[] = ['createSalesBill', 'createCustomer', 'createSpu'];

/** Takes the user where a task begins, and shows him the way from there. */
export async function openNewbieTask(code: NewbieTaskCode) {
  const manager = NewbieTaskManager.shared();
  // Must be taken before the first await, or it would capture the session that came after.
  const isSameSession = captureSession();
  const front = navigationRef.getCurrentRouteName();
  try {
    await manager.updateTaskStatus(code, TaskStatus.InProgress);
  } catch (error) {
    // A status that couldn't be saved is shown, but the task begins all the same.
    showError(error);
  }
  // After a logout or a change of session during the request, nothing is started.
  if (!isSameSession()) return;
  // Comes before the check of the route: who has opened a sale meanwhile keeps his page, yet the
  // task counts as started.
  manager.startTask(code);
  // Who has gone on meanwhile, perhaps to a sale, isn't called back.
  if (navigationRef.getCurrentRouteName() !== front) return;
  returnHome();
  navigationRef.navigate('IndexTabScreen', { screen: 'IndexScreen' });
  if (BEGIN_AT_HOME.includes(code)) return;
  // Waits for running interactions, so that the page opens after the way home. A code without an
  // entry, such as authEmployee, takes its page from newbieTasks.
  interactions.after(FIRST_PAGES[code] ?? open(newbieTasks[code].page));
}
