import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { stores } from '../../../core/stores';
import { AppLogger } from '../../../core/usage/AppLogger';
import type { ServerResponse } from '../../../net/NetClient';
import { StaffSelectStore } from '../../../staff/picker/StaffSelectStore';
import type { BillSubType } from '../../BillSubType';
import { BillType } from '../../BillType';
import type { SaveReply } from '../../editor/BillApiSvc';
import type { BillResult } from '../../editor/BillResult';
import type { CoreBillEditorStore } from '../../editor/CoreBillEditorStore';
import type { SaleTrackingContext } from '../../editor/SaleBillTracking';
import type { StaffItem } from '../../editor/StaffItem';
import { type AwaitedPayment, awaitedPayments } from '../scanPay/awaitedPayments';
import { collectPayment } from './collectPayment';
import { lostAnswer, saveWithConsent } from './saveWithConsent';

export interface SettledBill {
  data: BillResult;
  saleTrackingContext?: SaleTrackingContext;
  /** What was to come online, also when it didn't. */
  onlineMoney: number;
  awaited: AwaitedPayment;
}

export interface PaidOff extends SettledBill {
  /** The online money has come, or none was to come. */
  isPaid: boolean;
}

export interface Settlement {
  store: CoreBillEditorStore;
  billType: BillType;
  billSubType?: BillSubType;
  /** The salespeople, to be offered first the next time. */
  owners?: readonly StaffItem[];
  /** The bill is saved. Its editor is emptied next, so nobody may go on showing its payment. */
  onSaved: (settled: SettledBill) => void;
}

/** Nothing of it is worth an error once the bill is saved. */
async function quietly(work: () => unknown) {
  try {
    await work();
  } catch (error) {
    AppLogger.logDefault(`单据保存后处理失败：${(error as Error).message}`);
  }
}

function rememberStaff(owners: readonly StaffItem[] = []) {
  if (!stores.commonStore.enableKPIAverage || !owners.length) return;
  const picker = new StaffSelectStore();
  picker.startWith([...owners]);
  return picker.saveHistory();
}

/**
 * Takes a bill from the pay button to its end: the customer's consent, the save, the empty editor
 * and the online payment. Gives nothing when the user gave up before the save, which alone can fail:
 * afterwards `isPaid` tells whether the online money came too.
 */
export async function settleBill(settlement: Settlement): Promise<PaidOff | undefined> {
  const { store } = settlement;
  const answer = (await lostAnswer(store, true)) ?? (await saveWithConsent(store));
  return answer && finish(settlement, answer);
}

/** Does the same for a bill that was saved already, though nobody heard of it; otherwise nothing. */
export async function settleSavedBill(settlement: Settlement): Promise<PaidOff | undefined> {
  const answer = await lostAnswer(settlement.store, false);
  return answer && finish(settlement, answer);
}

async function finish(settlement: Settlement, answer: ServerResponse<SaveReply>): Promise<PaidOff> {
  const { store, billType, billSubType, owners, onSaved } = settlement;
  const data = store.sentResult(answer);
  const onlineMoney = store.sent?.onlineMoney ?? 0;
  // Should it fail, whoever made the sale can begin again with the same goods.
  const isNewSale = billType === BillType.SALE && store.type !== 'edit';
  const bill = onlineMoney && isNewSale ? store.asAnother : undefined;
  const madeBy = stores.commonStore.userId;
  const awaited = { data, onlineMoney, billType, billSubType, bill, madeBy };
  const settled: SettledBill = {
    data,
    saleTrackingContext: store.tracking.getSaleTrackingContext(),
    onlineMoney,
    awaited,
  };
  // The next bill gets a tracking of its own.
  const { tracking } = store;
  await quietly(() => store.updateList(answer));
  await quietly(() => (store.isOrder ? undefined : rememberStaff(owners)));
  // From here on only this tells of the money that is to come.
  if (onlineMoney) await quietly(() => awaitedPayments.add(awaited));
  onSaved(settled);
  await store.startAfresh();
  EventBus.emit(EventTypes.REFRESH_GOODS_INV);
  if (!onlineMoney) return { ...settled, isPaid: true };

  const isPaid = await collectPayment(awaited);
  tracking.trackSalePaymentResult(isPaid, 'scan');
  return { ...settled, isPaid };
}
