import { EventBus } from '../../core/EventBus';
import { EventTypes } from '../../core/EventTypes';
import { SaveKey } from '../../core/SaveKey';
import { findAnswer } from '../editor/SentBill';

/** Keys of refunds that were sent and aren't known to be saved, by the id of their sale. */
const keys = new Map<number, string>();

/**
 * A refund without an answer keeps its key, by whatever way the cashier comes back to it: otherwise the
 * same pieces would be paid back twice.
 */
export const openRefunds = {
  keyOf: (saleId: number) => keys.get(saleId) ?? new SaveKey().current,

  sent(saleId: number, key: string) {
    keys.set(saleId, key);
  },

  /** Lists, figures and open pages of the customer load again. */
  saved(id: number) {
    keys.delete(id);
    EventBus.emit(EventTypes.SYNC_SALE, { id });
    EventBus.emit(EventTypes.SYNC_SALE_BY_REFUND, { id });
    EventBus.emit(EventTypes.SYNC_RCBILL);
  },

  /** The number of a refund whose answer got lost, if the server has it after all. */
  async findSaved(saleId: number): Promise<string | undefined> {
    const hashKey = keys.get(saleId);
    const answer = hashKey && (await findAnswer({ hashKey }));
    if (!answer) return undefined;
    openRefunds.saved(saleId);
    return answer.data.billNo;
  },
};
