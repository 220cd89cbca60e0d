import type { Json } from '../../core/Json';
import { operation, type Rows } from '../../net/operation';

/** A carrier from which a parcel can be ordered. */
export interface ExpressProvider {
  id: number;
  name: string;
}

/** Where a customer gets his parcels. */
export interface ReceiverAddress {
  id?: number;
  contactName: string;
  contactPhone: string;
  province: string;
  city?: string;
  district?: string;
  detailAddress: string;
  isDefault?: number | boolean;
}

/** A sale whose goods can be sent. */
export interface ShippableBill {
  billid: number;
  dwid: number;
  dwname: string;
  totalnum: number;
  billNo?: string;
}

const createOrder = operation<Json>('vx-amkt-logis-createOrder', { timeout: 60_000 });
const parseAddress = operation<Json>('vx-amkt-logis-parseAddress');
const fetchAddresses = operation<Rows<ReceiverAddress>>('vx-mdm-receiver-addr-list');

/** Parcels: ordered, tracked, taken back. */
export const LogisticsApi = {
  findBillForLogis: operation<Rows<ShippableBill & Json>>('ql-142217'),
  getMyListForHost: operation<Rows<ExpressProvider>>('vx-amkt-logis-getMyListForHost'),
  parseAddress: (address: string) => parseAddress({ jsonParam: { address } }),
  createOrder: (id: number, order: object) => createOrder({ id, jsonParam: order }),
  cancelOrder: operation('vx-amkt-logis-cancelOrder'),
  findTrackList: operation<Rows<Json>>('vx-logis-findTrackList'),
  getOrderLogisDetails: operation<Json>('vx-logis-details'),
  fetchReceiverAddressList: (compId: number) => fetchAddresses({ jsonParam: { compId } }),
};

/** The shop's own list of companies that bring and take goods. */
export const logisticsCompanyApi = {
  fetchLogisticsProvider: operation<Rows<Json>>('vx-mdm-org-logi-list'),
  addLogisticsProvider: operation('vx-mdm-org-saveFull'),
  fetchStdLogisticsProvider: operation<Rows<Json>>('vx-config-logiscompany-list'),
  importStdLogisticsProvider: operation('vx-mdm-org-logi-batchImport'),
  enableLogistics: operation('vx-mdm-org-enable'),
  disableLogistics: operation('vx-mdm-org-disable'),
};
