import { DbSyncSvc } from '../../db/DbSyncSvc';
import { StaffQuery } from '../../db/StaffQuery';
import type { Params } from '../../net/NetClient';
import { operation, type Rows } from '../../net/operation';
import type { MallPriceModel } from './MallPriceModel';
import type { MallOperator, MallStaff } from './OperatorStore';

/** Lists people of the staff; where the server doesn't name them, the device does. */
function listingStaff<Row extends MallOperator | MallStaff>(
  method: string,
  idOf: (row: Row) => number,
) {
  const list = operation<Rows<Row>>(method);
  return async (params: Params) => {
    const reply = await list(params);
    const { rows = [] } = reply.data;
    if (rows.every(({ name }) => name)) return reply;
    await DbSyncSvc.execTask('hr_staff', true);
    const staff = new Map(
      (await StaffQuery.getStaffItems(undefined, false)).map((one) => [one.id, one]),
    );
    const named = rows.map((row) => {
      const known = staff.get(Number(idOf(row)));
      return { name: known?.userName ?? '', mobile: known?.mobile, ...row };
    });
    return { ...reply, data: { ...reply.data, rows: named } };
  };
}

/** The server's operations on the shop's online mall. */
export const mallApi = {
  loadMallPriceList: operation<Rows<Partial<MallPriceModel>>>('vx-mallPriceMap-findList'),
  loadMallPriceDetail: operation<Partial<MallPriceModel> | undefined>('vx-mallPriceMap-getById'),
  editMallPrice: operation('vx-mallPriceMap-save'),
  enableMallPrice: operation('vx-mallPriceMap-enable'),
  disableMallPrice: operation('vx-mallPriceMap-disable'),
  loadMallOperator: listingStaff<MallOperator>('vx-ss-mall-oper-list', ({ staffId }) => staffId),
  loadAllStaff: listingStaff<MallStaff>('vx-mdm-staff-listCtlLevel', ({ id }) => id),
  addStaff: operation('vx-ss-mall-oper-save'),
  removeStaff: operation('vx-ss-mall-oper-del'),
  loadWXCustomer: operation('vx-ss-mall-cust-list'),
  loadCustomerDetails: operation('vx-ss-mall-cust-detail'),
  relevanceCustomer: operation('vx-ss-mall-cust-create'),
  mallLogin: operation('vx-ss-mall-trustLoginMall'),
};
