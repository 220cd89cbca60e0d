import { DeviceEventEmitter } from 'react-native';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import type { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { type Customer, CustomerApiSvc } from '../CustomerApiSvc';
import { PartyChangeEvents } from '../PartyChangeEvents';

/** Customers without a card, one of whom takes over that of another customer. */
export class ChangeBindVipStore extends ListBaseStore<Customer> {
  searchToken = '';

  constructor(
    private readonly vipId: number,
    /** Whose card it is, as far as the user knows. */
    private readonly holderId: number,
  ) {
    super();
  }

  override formData(): ListParams {
    const { searchToken, pageNo, pageSize } = this;
    return { jsonParam: { ...(searchToken && { searchToken }), pageNo, pageSize } };
  }

  executeRequest(params: ListParams) {
    return CustomerApiSvc.listCustWithoutVip(params);
  }

  async changeBind({ id }: Pick<Customer, 'id'>) {
    const { vipId, holderId } = this;
    try {
      await CustomerApiSvc.changeBindVip({ jsonParam: { vipId, holderId, custId: id } });
    } catch (error) {
      // Somebody in the list has got a card meanwhile.
      if ((error as KZError).type === NetErrorType.BusinessError) {
        this.reload().catch(() => undefined);
      }
      throw error;
    } finally {
      // The card may have moved though the answer was lost, or been moved by a colleague.
      EventBus.emit(EventTypes.CHANGE_VIP_BIND);
      DeviceEventEmitter.emit(PartyChangeEvents.customerDidChanged);
    }
  }
}
