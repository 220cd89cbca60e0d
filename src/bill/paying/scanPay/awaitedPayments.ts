import { AppStorage } from '../../../core/AppStorage';
import { stores } from '../../../core/stores';
import type { BillSubType } from '../../BillSubType';
import type { BillType } from '../../BillType';
import type { BillResult } from '../../editor/BillResult';
import type { LoadedBill } from '../../editor/LoadedBill';
import { OnlinePayModel } from '../../payment/OnlinePayModel';

/** A saved bill and the money that is still to come for it online. */
export interface AwaitedPayment {
  data: BillResult;
  onlineMoney: number;
  billType: BillType;
  billSubType?: BillSubType;
  /** A new sale that is paid in no other way: with it, whoever made it can begin again. */
  bill?: LoadedBill;
  madeBy?: number;
  /** He has taken it back, and nobody answered. */
  isTakenBack?: boolean;
}

const storageKey = () => {
  const { unitId, shopId } = stores.commonStore;
  return `AwaitedPayments-${unitId}-${shopId}`;
};

/** The device remembers them, so that an application that ends meanwhile forgets no unpaid sale. */
export const awaitedPayments = {
  list: () => AppStorage.load<AwaitedPayment[]>({ key: storageKey() }).catch(() => []),

  async add(awaited: AwaitedPayment) {
    const others = await othersThan(awaited);
    await AppStorage.save({ key: storageKey(), data: [...others, awaited] });
  },

  async remove(awaited: Pick<AwaitedPayment, 'data'>) {
    await AppStorage.save({ key: storageKey(), data: await othersThan(awaited) });
  },
};

const othersThan = async ({ data: { val } }: Pick<AwaitedPayment, 'data'>) =>
  (await awaitedPayments.list()).filter(({ data }) => data.val !== val);

export const payModelOf = ({ data, onlineMoney, billType, billSubType }: AwaitedPayment) =>
  Object.assign(new OnlinePayModel(), {
    billId: data.val,
    billType,
    billSubType,
    containOnlinePay: true,
    value: onlineMoney,
  });
