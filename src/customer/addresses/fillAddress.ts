import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { LogisticsApi } from '../../orders/shipping/LogisticsApi';
import type { RecordForm } from '../care/RecordForm';
import { CustomerFileSvc } from '../file/CustomerFileSvc';
import { asksForArea, type CustomerAddress } from './CustomerAddressBookStore';
import { contactIn, type PastedContact } from './contactIn';

type Place = Pick<CustomerAddress, 'province' | 'city' | 'district' | 'detailAddress'>;

async function placeOf(address: string): Promise<Place> {
  const whole = { province: '', city: '', district: '', detailAddress: address };
  if (!address || !asksForArea()) return whole;
  try {
    const { data } = await LogisticsApi.parseAddress(address);
    const { province, city, district, detail } = data?.data ?? data ?? {};
    if (!province) return whole;
    return { province, city, district: district ?? '', detailAddress: detail ?? '' };
  } catch {
    return whole;
  }
}

type AddressForm = RecordForm<CustomerAddress>;

/** A new address begins with what is known of its customer. */
export async function beginAddress(form: AddressForm, custId: number) {
  const file = await CustomerFileSvc.load(custId).catch(() => undefined);
  if (!file) return;
  const { userCust, address } = file;
  const seesNumber = PermissionSvc.hasPermission(Features.customer.checkPhone);
  const written = address?.detailAddr ?? '';
  // Who is known from a chat has the whole line there.
  const contact = contactIn(written);
  form.load({
    contactName: userCust.userName,
    contactPhone: seesNumber ? userCust.mobile : '',
    ...contact,
    ...(await placeOf(contact?.detailAddress ?? written)),
  });
}

/** What was pasted in one line goes into all fields, its place as soon as that is known. */
export async function takeContact(form: AddressForm, contact: PastedContact) {
  const { detailAddress } = contact;
  form.change({ ...contact, province: '', city: '', district: '' });
  const place = await placeOf(detailAddress);
  // Somebody may have gone on writing.
  if (form.record.detailAddress === detailAddress) form.change(place);
}
