import { operation } from '../../net/operation';
import type { BillFullRecord } from './BillFullRecord';

const load = operation<BillFullRecord>('vx-rofa-getBillFull');
const restore = operation('vx-dres-spu-restoreInBatchSync');
const enable = operation('vx-dres-spu-enable');

/** Saved sales, and the goods on them that aren't sold any more. */
export const BillDetailsSvc = {
  /** By the bill's own id, or by that of its part in the accounts. */
  async load(billId: number, finIoId?: number): Promise<BillFullRecord> {
    const key = billId > 0 ? { id: billId } : { finIoId };
    const { data } = await load({ wrapper: true, jsonParam: { isPend: 0, ...key } });
    return data;
  },

  /** Deleted goods are there again. */
  restore: (tenantSpuIds: string) => restore({ tenantSpuIds }),

  /** Stopped goods are sold again. */
  enable: (ids: string, shopId: number) => enable({ ids, shopId }),
};
