import { DeviceEventEmitter } from 'react-native';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { EventBus } from '../../core/EventBus';
import { EventTypes } from '../../core/EventTypes';
import { CustomerApiSvc, type Party } from '../CustomerApiSvc';
import { DwxxChangeEvents } from '../DwxxChangeEvents';

/** Customers without a card, one of whom takes over that of another customer. */
export class ChangeBindVipStore extends ListBaseStore<Party> {
  searchToken = '';

  constructor(private readonly vipId: number) {
    super();
  }

  override formData(): ListParams {
    const { searchToken, pageNo, pageSize } = this;
    return { jsonParam: { ...(searchToken && { searchToken }), pageNo, pageSize } };
  }

  executeRequest(params: ListParams) {
    return CustomerApiSvc.listCustWithoutVip(params);
  }

  async changeBind({ id }: Pick<Party, 'id'>) {
    await CustomerApiSvc.changeBindVip({ jsonParam: { vipId: this.vipId, custId: id } });
    EventBus.emit(EventTypes.CHANGE_VIP_BIND);
    DeviceEventEmitter.emit(DwxxChangeEvents.customerDidChanged);
  }
}
