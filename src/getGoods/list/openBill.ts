import { isFreeAccount } from '../../core/rights/isFreeAccount';
import type { ScreenProps } from '../../navigation/ScreenProps';

interface BillOfSupplier {
  id?: number;
  isPhoto?: number;
  sn?: string;
  epid?: number;
  billId?: number;
  type?: string;
  parcelFlag?: number;
}

/** Opens a supplier's bill, from where its goods go into stock unless the user keeps none. */
export function openBill(navigation: ScreenProps['navigation'], bill: BillOfSupplier) {
  const { id, isPhoto, sn, epid, billId, type, parcelFlag } = bill;
  if (isPhoto) return navigation.navigate('PhotosDetailScreen', { id });
  const params = { sn, epid, billId, type, showTraceInfo: Boolean(parcelFlag) };
  navigation.navigate(isFreeAccount() ? 'GetGoodsTicketScreen' : 'ElectronDetail', params);
}
