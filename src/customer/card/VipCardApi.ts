import { NetClient, type Params } from '../../net/NetClient';
import { operation, type Rows } from '../../net/operation';
import type { Customer } from '../CustomerApiSvc';

/** What the shop calls some of its customers. */
export interface CustomerLabel {
  id: number;
  labelName: string;
}

/** A customer who carries a label. */
export interface LabelCustomer {
  id: number;
  userName: string;
  mobile?: string;
  /** 2 is female. */
  gender?: number;
  avatar?: string;
}

type HolderFields = 'id' | 'mobile' | 'discount' | 'priceType';

/** Whose card it is. */
export type CardHolder = Pick<Customer, HolderFields> & { name: string };

/** The server's operations on membership cards. */
export const VipCardApi = {
  /** The customer who holds a card. */
  fetchCustomer: operation<CardHolder | undefined>('vx-amkt-fetchCustomer'),
  /** Where the older member mall is, a mini program; most shops have none. */
  getIntegralAddress: operation<{ url?: string; appid?: string }>('vx-amkt-getIntegralAddress'),
  listLabel: operation<Rows<CustomerLabel>>('vx-amkt-listCustomerLabel'),
  /** Adds a label, or gives the one with the `id` another name. */
  saveLabel: operation<{ val: number }>('vx-amkt-saveCustomerLabel'),
  listLabelByCustId: operation<Rows<CustomerLabel>>('vx-amkt-listLabelByCustId'),
  saveLabelsOfCustomer: operation('vx-amkt-saveLabelsOfCustomer'),
  findByLabelId: operation<Rows<{ details: LabelCustomer[] }>>('vx-amkt-findByLabelId'),
  editLabelCustomers: operation('vx-amkt-editLabelCustomers'),
  createCustomer: operation<{ val: number }>('vx-amkt-createCustomer'),
  /** The number under which a customer opens what was shared with him. */
  getShareId: (line: string, params: Params) =>
    NetClient.post<{ id: string }>(`${line}api.do`, { apiKey: 'vx-amkt-getShareId', ...params }),
};
