import type { PictureVariants } from '../components/picture/getUrlFromAllByHeight';
import { operation, type Rows } from '../net/operation';
import type { AuthShop } from './ChainAuthShopSelectListStore';
import type { AuthorizedShop, AuthorizedStaff } from './StaffAuthStore';
import type { StaffRecord } from './StaffStore';

/** Goods that somebody sold. */
export interface StaffSale {
  id: number;
  proDate: string;
  dresName: string;
  dresCode: string;
  actualMoney: number;
  num: number;
  vxDocCaptions?: { fileId?: PictureVariants };
  shopSpuFlag?: number;
}

/** What somebody logs in with from now on. */
export interface BindResult {
  phone?: string;
  /** The first password of an account that the server has issued. */
  password?: string;
  staffName?: string;
}

/** The server's operations on staff and on who may log in to which shop. */
export const staffApi = {
  loadAllStaff: operation<Rows<StaffRecord>>('vx-mdm-loadAllStaff'),
  fetchChainStaffList: operation<Rows<StaffRecord>>('vx-mdm-fetchChainStaffList'),
  saveStaff: operation<{ val: number }>('vx-mdm-saveStaff'),
  updateStaffLoginPwd: operation('vx-mdm-updateStaffLoginPwd'),
  /** What somebody may log in with. */
  fetchAssignableAccounts: operation<Rows<{ account: string }>>(
    'vx-mdm-userShop-assignableRofaAccounts',
  ),
  /** Where whoever is logged in works now. */
  updateLocation: operation('vx-mdm-user-setUserLocation'),
  getSalesBillList: operation<Rows<StaffSale>>('vx-mdm-getSalesBillList'),

  // One shop.
  loadAuthorizationList: operation<Rows<AuthorizedShop>>('vx-mdm-loadAuthorizationList'),
  confirmAuthorization: operation<BindResult | null>('vx-mdm-confirmAuthorization'),
  cancelAuthorization: operation('vx-mdm-cancleAuthorization'),
  cancelSelfAuthorization: operation('vx-mdm-cancelSelfAuthorization'),
  /** A server that sends no messages notes where the code is. */
  sendPhoneVerificationCode: operation<{ note?: string }>('vx-mdm-staff-sendCode'),

  // Several shops.
  loadSpecialAuthList: operation<{ staffList?: AuthorizedStaff[] } | null>(
    'vx-mdm-loadSpecialAuthList',
  ),
  loadSpecialAuthStaff: operation<{ shopList?: AuthShop[] }>('vx-mdm-loadSpecialAuthStaff'),
  saveSpecialAuthStaff: operation<BindResult | null>('vx-mdm-saveSepcialAuthStaff'),
  cancelSpecialAuthStaff: operation('vx-mdm-cancleSepcialAuthStaff'),

  // The shops of the chain.
  getChainAuthShop: operation<Rows<AuthShop>>('vx-mdm-staff-staffAuthAbleChainAuthShop'),
};
