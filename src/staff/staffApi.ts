import type { Params } from '../net/NetClient';
import { RequestSvc } from '../net/RequestSvc';

const operation =
  (apiKey: string) =>
  (params: Params = {}) =>
    RequestSvc.startRequest({ apiKey, ...params });

/** The server's operations on staff and on who may log in to which shop. */
export const staffApi = {
  loadAllStaff: operation('vx-mdm-loadAllStaff'),
  fetchChainStaffList: operation('vx-mdm-fetchChainStaffList'),
  updateStaffLoginPwd: operation('vx-mdm-updateStaffLoginPwd'),
  getSalesBillList: operation('vx-mdm-getSalesBillList'),

  // One shop.
  loadAuthorizationList: operation('vx-mdm-loadAuthorizationList'),
  confirmAuthorization: operation('vx-mdm-confirmAuthorization'),
  cancleAuthorization: operation('vx-mdm-cancleAuthorization'),
  cancelSelfAuthorization: operation('vx-mdm-cancelSelfAuthorization'),
  sendPhoneVertificationCode: operation('vx-mdm-staff-sendCode'),

  // Several shops.
  loadSpecialAuthList: operation('vx-mdm-loadSpecialAuthList'),
  loadSpecialAuthStaff: operation('vx-mdm-loadSpecialAuthStaff'),
  saveSepcialAuthStaff: operation('vx-mdm-saveSepcialAuthStaff'),
  cancleSepcialAuthStaff: operation('vx-mdm-cancleSepcialAuthStaff'),

  // The shops of the chain.
  getChainAuthShop: operation('vx-mdm-staff-staffAuthAbleChainAuthShop'),
};
