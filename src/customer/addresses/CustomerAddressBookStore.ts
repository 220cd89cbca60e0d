import { hasProvinces } from '../../core/parameters/hasProvinces';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import type { ReceiverAddress } from '../../orders/shipping/LogisticsApi';
import { CareListStore } from '../care/CareListStore';
import { careRecords } from '../care/careRecords';

export type CustomerAddress = ReceiverAddress & { custId?: number };

const api = careRecords<CustomerAddress>({
  list: 'vx-mdm-receiver-addr-list',
  save: 'vx-mdm-receiver-addr-save',
  remove: 'vx-mdm-receiver-addr-delete',
  owner: 'compId',
});

/** Where a customer gets his parcels. */
export class CustomerAddressBookStore extends CareListStore<CustomerAddress> {
  constructor(compId: number) {
    super(api, compId);
  }
}

export const areaText = ({ province, city, district }: Partial<CustomerAddress>) =>
  [province, city, district].filter(Boolean).join(' ');

/** What is asked for, in this order. */
const REQUIRED: [field: keyof CustomerAddress, TextKey][] = [
  ['contactName', 'inputContactName'],
  ['contactPhone', 'inputContactPhone'],
  ['province', 'pleaseSelProvOrCity'],
  ['detailAddress', 'inputDetailAddress'],
];

/** Elsewhere people write an address as it is usual there. */
export const asksForArea = () => hasProvinces(stores.commonStore.moneyUnitData?.abbr);

/** Why an address can't be saved; nothing for a complete one. */
export function addressFault(address: Partial<CustomerAddress>) {
  const missing = REQUIRED.find(
    ([field]) => !String(address[field] ?? '').trim() && (field !== 'province' || asksForArea()),
  );
  return missing && t(missing[1]);
}
