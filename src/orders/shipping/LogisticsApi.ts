import type { BillRow } from '../../bill/history/BillRow';
import { operation, type Rows } from '../../net/operation';
import type { LogisticsProvider, StandardCompany } from './LogisticsStore';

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

/** The same as a row of a list of sales. */
export type ShippableRow = ShippableBill & BillRow;

/** The parts of an address, by whatever name the service calls them. */
export type AddressPart =
  | ('province' | 'provinceName' | 'prov')
  | ('city' | 'cityName')
  | ('area' | 'district' | 'areaName' | 'county' | 'region')
  | ('detail' | 'detailAddress' | 'address' | 'street');

export type AddressParts = Partial<Record<AddressPart, string>>;

interface ParsedAddress extends AddressParts {
  data?: AddressParts;
}

/** The parcel of a sale. */
export interface Parcel {
  waybillNo?: string;
  providerName?: string;
  weight?: number | string;
  state?: string;
  canCancel?: boolean;
  /** The sales whose goods are in it. */
  billNo?: string;
  receiverName?: string;
  receiverMobile?: string;
  receiverProvince?: string;
  receiverCity?: string;
  receiverArea?: string;
  receiverAddress?: string;
}

/** Where a parcel was; carriers differ in the names. */
export interface Trace {
  desc?: string;
  context?: string;
  remark?: string;
  time?: string;
  acceptTime?: string;
}

/** Servers that put several sales into one parcel name those that are in it. */
const createOrder = operation<{ billIds?: number[] } | undefined>('vx-amkt-logis-createOrder', {
  timeout: 60_000,
});
const parseAddress = operation<ParsedAddress | undefined>('vx-amkt-logis-parseAddress');
const fetchAddresses = operation<Rows<ReceiverAddress>>('vx-mdm-receiver-addr-list');

/** Parcels: ordered, tracked, taken back. */
export const LogisticsApi = {
  findBillForLogis: operation<Rows<ShippableRow>>('ql-142217'),
  getMyListForHost: operation<Rows<ExpressProvider>>('vx-amkt-logis-getMyListForHost'),
  parseAddress: (address: string) => parseAddress({ jsonParam: { address } }),
  createOrder: (id: number, order: object) => createOrder({ id, jsonParam: order }),
  cancelOrder: operation('vx-amkt-logis-cancelOrder'),
  findTrackList: operation<Rows<Trace>>('vx-logis-findTrackList'),
  getOrderLogisDetails: operation<Parcel>('vx-logis-details'),
  fetchReceiverAddressList: (compId: number) => fetchAddresses({ jsonParam: { compId } }),
};

/** The shop's own list of companies that bring and take goods. */
export const logisticsCompanyApi = {
  fetchLogisticsProvider: operation<Rows<LogisticsProvider>>('vx-mdm-org-logi-list'),
  addLogisticsProvider: operation('vx-mdm-org-saveFull'),
  fetchStdLogisticsProvider: operation<Rows<Pick<StandardCompany, 'name' | 'code'>>>(
    'vx-config-logiscompany-list',
  ),
  importStdLogisticsProvider: operation('vx-mdm-org-logi-batchImport'),
  enableLogistics: operation('vx-mdm-org-enable'),
  disableLogistics: operation('vx-mdm-org-disable'),
};
