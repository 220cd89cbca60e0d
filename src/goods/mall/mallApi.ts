import { operation, type Rows } from '../../net/operation';
import type { MallPriceModel } from './MallPriceModel';
import type { MallOperator, MallStaff } from './OperatorStore';

/** The server's operations on the shop's online mall. */
export const mallApi = {
  loadMallPriceList: operation<Rows<Partial<MallPriceModel>>>('vx-mallPriceMap-findList'),
  loadMallPriceDetail: operation<Partial<MallPriceModel> | undefined>('vx-mallPriceMap-getById'),
  editMallPrice: operation('vx-mallPriceMap-save'),
  enableMallPrice: operation('vx-mallPriceMap-enable'),
  disableMallPrice: operation('vx-mallPriceMap-disable'),
  loadMallOperator: operation<Rows<MallOperator>>('vx-ss-mall-oper-list'),
  loadAllStaff: operation<Rows<MallStaff>>('vx-mdm-staff-listCtlLevel'),
  addStaff: operation('vx-ss-mall-oper-save'),
  removeStaff: operation('vx-ss-mall-oper-del'),
  loadWXCustomer: operation('vx-ss-mall-cust-list'),
  loadCustomerDetails: operation('vx-ss-mall-cust-detail'),
  relevanceCustomer: operation('vx-ss-mall-cust-create'),
  mallLogin: operation('vx-ss-mall-trustLoginMall'),
};
