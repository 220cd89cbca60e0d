import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { captureSession } from '../core/loading/captureSession';
import { t } from '../core/texts/i18n';
import type { StaffRecord } from './StaffStore';
import { staffApi } from './staffApi';

declare module '../core/stores' {
  interface Stores {
    staffAuthStore: StaffAuthStore;
  }
}

/** For whose shops people are authorised to log in. */
export const AuthType = {
  AuthTypeForBuy: 'buy',
  /** The shops of the chain. */
  AuthTypeForAssign: 'assign',
} as const;

export type AuthType = (typeof AuthType)[keyof typeof AuthType];

export interface AuthorizedStaff extends StaffRecord {
  /** 1 when he may log in to several shops. */
  isSpecialMode?: number;
}

export interface AuthorizedShop {
  id: number;
  name: string;
  staffs?: AuthorizedStaff[];
}

/** Who may log in to which shop. */
export class StaffAuthStore {
  /** Also tells the staff picker whose staff it offers. */
  authMode: AuthType = AuthType.AuthTypeForBuy;
  authorizationList: AuthorizedShop[] = [];
  specialAuthData: { staffList?: AuthorizedStaff[] } = {};

  private hasChainShops = false;

  constructor() {
    makeAutoObservable(
      this,
      { authorizationList: observableRef, specialAuthData: observableRef },
      { autoBind: true },
    );
  }

  get tabItemData() {
    const own = { key: AuthType.AuthTypeForBuy, item: { title: t('ownShops') } };
    const chain = { key: AuthType.AuthTypeForAssign, item: { title: t('chainShops') } };
    return this.hasChainShops ? [own, chain] : [own];
  }

  /** Whoever works on the shops of the chain goes back to the own shops in the end. */
  setAuthMode(mode: AuthType) {
    if (mode !== this.authMode) this.authorizationList = [];
    this.authMode = mode;
  }

  async loadTabItems() {
    const isSameSession = captureSession();
    const { data } = await staffApi.getChainAuthShop();
    if (!isSameSession()) return;
    runInAction(() => {
      this.hasChainShops = Boolean(data?.rows?.length);
    });
  }

  /** The shops of the current mode. */
  async loadAuthorizationList() {
    const { authMode } = this;
    const isSameSession = captureSession();
    const { data } = await staffApi.loadAuthorizationList({ jsonParam: { authType: authMode } });
    if (!isSameSession() || authMode !== this.authMode) return;
    runInAction(() => {
      this.authorizationList = data?.rows ?? [];
    });
  }

  async loadSpecialAuthList() {
    const isSameSession = captureSession();
    const { data } = await staffApi.loadSpecialAuthList();
    if (!isSameSession()) return;
    runInAction(() => {
      this.specialAuthData = data ?? {};
    });
  }

  /** The shops to which a member of staff may log in with his special authorisation. */
  loadSpecialAuthStaff(mobile: string, staffId: number | string) {
    return staffApi.loadSpecialAuthStaff({ jsonParam: { mobile, staffId } });
  }

  fetchChainStaffList(shop: { shopId?: number; unitId?: number }) {
    return staffApi.fetchChainStaffList({ ...shop, pageSize: 0 });
  }

  endSession() {
    this.authMode = AuthType.AuthTypeForBuy;
    this.authorizationList = [];
    this.specialAuthData = {};
    this.hasChainShops = false;
  }
}
