/*
 * Reads a customer's record, his counts and the view settings from the server, and gives the
 * callers the bare data. Nothing is kept or caught here: a failed request rejects, and the caller
 * decides what becomes of it.
 */
import { operation } from '../../net/operation';
import type { Customer } from '../CustomerApiSvc';
import type { BodySizes, CustomerViewConfig } from './customerProperties';

/** Everything that is known of a customer. */
export interface CustomerFile {
  userCust: Customer &
    BodySizes & {
      /** The document of his picture. */
      avatar?: string;
      createdDate?: string;
      staffId?: number;
      referrerId?: number;
    };
  address?: { detailAddr?: string };
  labels?: { id: number; labelName: string }[];
  /**
   * The shop's own properties, which are matched to the view's settings by propName.
   */
  extProps?: { propName: string; propVal: string }[];
}

/** What he has of the shop, and when he was there last. */
export interface CustomerCounts {
  couponsNum?: number;
  timesCardReceiveNum?: number;
  lastDate?: string;
}

const CUSTOMER_VIEW = { menuId: '405-170', viewType: '1', defineType: '2' };

const fullRecord = operation<CustomerFile>('vx-mdm-user-cust-getFullDtoById');
const counts = operation<CustomerCounts>('vx-mdm-fetchCouponsAndTimesCard');
const view = operation<CustomerViewConfig>('vx-ui-selfView-getRofaSelfView');

export const CustomerFileSvc = {
  load: async (id: number) => (await fullRecord({ id, wrapper: true })).data,
  loadCounts: async (compId: number) => (await counts({ compId })).data,
  // The view is asked for by unit: the unit's id is what goes out as userId.
  loadView: async (unitId: number) => (await view({ ...CUSTOMER_VIEW, userId: unitId })).data,
};
