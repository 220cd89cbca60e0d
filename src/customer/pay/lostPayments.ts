import { findAnswer } from '../../net/findAnswer';

/** The keys under which payments went out that nobody answered, by kind and party. */
const keys = new Map<string, string>();

/**
 * Whoever lost the answer to a payment, left its page and begins anew would book the same money twice:
 * the next payment of the same party asks first what became of it.
 */
export const lostPayments = {
  add(payment: string, key: string) {
    keys.set(payment, key);
  },

  forget(payment: string) {
    keys.delete(payment);
  },

  /** The number of one that was saved after all, once. `key` is the new payment's own. */
  async findSaved(payment: string, key: string): Promise<string | undefined> {
    const hashKey = keys.get(payment);
    if (!hashKey || hashKey === key) return undefined;
    const answer = await findAnswer({ hashKey });
    keys.delete(payment);
    return answer?.data.billNo;
  },
};
