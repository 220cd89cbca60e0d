import { runInAction } from 'mobx';

/** The store of the payment page, as far as the next payment concerns it. */
export interface PayStore {
  id?: number | null;
  didLoadRows?: () => void;
  setupRows?: () => void;
}

/** The next payment must not change the one that was just saved. False when there was none. */
export function releasePayment({ payStore }: { payStore?: PayStore }): boolean {
  if (!payStore?.id) return false;
  runInAction(() => {
    payStore.id = null;
  });
  return true;
}
