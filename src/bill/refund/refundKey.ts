import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import type { BillFullRecord } from '../details/BillFullRecord';

/** For the refund of a sale: lists, figures and open pages of the customer load again with it. */
export const refundKey = ({ id, compId }: BillFullRecord['main']) =>
  new SaveKey(`refund ${id}`, () => {
    EventBus.emit(EventTypes.SYNC_SALE, { id });
    EventBus.emit(EventTypes.SYNC_SALE_BY_REFUND, { id });
    EventBus.emit(EventTypes.SYNC_RCBILL);
    // He may be buying again while his former goods come back.
    stores.saleEditorStore?.buyer.renewBalance(compId);
  });
