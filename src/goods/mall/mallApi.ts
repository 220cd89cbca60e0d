import type { Json } from '../../core/Json';
import { operation, type Rows } from '../../net/operation';

/** The server's operations on the shop's online mall. */
export const mallApi = {
  loadMallPriceList: operation<Rows<Json>>('vx-mallPriceMap-findList'),
  loadMallPriceDetail: operation<Json>('vx-mallPriceMap-getById'),
  editMallPrice: operation('vx-mallPriceMap-save'),
  enableMallPrice: operation('vx-mallPriceMap-enable'),
  disableMallPrice: operation('vx-mallPriceMap-disable'),
  loadMallOperator: operation<Rows<Json>>('vx-ss-mall-oper-list'),
  loadAllStaff: operation<Rows<Json>>('vx-mdm-staff-listCtlLevel'),
  addStaff: operation('vx-ss-mall-oper-save'),
  removeStaff: operation('vx-ss-mall-oper-del'),
  loadWXCustomer: operation<Rows<Json>>('vx-ss-mall-cust-list'),
  loadCustomerDetails: operation<Json>('vx-ss-mall-cust-detail'),
  relevanceCustomer: operation('vx-ss-mall-cust-create'),
  mallLogin: operation('vx-ss-mall-trustLoginMall'),
};
