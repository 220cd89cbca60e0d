import { operation, type Rows } from '../net/operation';

import type { AuthShop } from './ChainAuthShopSelectListStore';
import type { AuthorizedShop, AuthorizedStaff } from './StaffAuthStore';
import type { StaffRecord } from './StaffStore';

/** The server's operations on staff and on who may log in to which shop. */
export const staffApi = {
  loadAllStaff: operation<Rows<StaffRecord>>('vx-mdm-loadAllStaff'),
  fetchChainStaffList: operation<Rows<StaffRecord>>('vx-mdm-fetchChainStaffList'),
  updateStaffLoginPwd: operation('vx-mdm-updateStaffLoginPwd'),
  getSalesBillList: operation('vx-mdm-getSalesBillList'),

  // One shop.
  loadAuthorizationList: operation<Rows<AuthorizedShop>>('vx-mdm-loadAuthorizationList'),
  confirmAuthorization: operation('vx-mdm-confirmAuthorization'),
  cancleAuthorization: operation('vx-mdm-cancleAuthorization'),
  cancelSelfAuthorization: operation('vx-mdm-cancelSelfAuthorization'),
  sendPhoneVertificationCode: operation('vx-mdm-staff-sendCode'),

  // Several shops.
  loadSpecialAuthList: operation<{ staffList?: AuthorizedStaff[] } | null>(
    'vx-mdm-loadSpecialAuthList',
  ),
  loadSpecialAuthStaff: operation('vx-mdm-loadSpecialAuthStaff'),
  saveSepcialAuthStaff: operation('vx-mdm-saveSepcialAuthStaff'),
  cancleSepcialAuthStaff: operation('vx-mdm-cancleSepcialAuthStaff'),

  // The shops of the chain.
  getChainAuthShop: operation<Rows<AuthShop>>('vx-mdm-staff-staffAuthAbleChainAuthShop'),
};
