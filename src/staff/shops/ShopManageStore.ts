import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { showError } from '../../components/popup/showError';
import { captureSession } from '../../core/captureSession';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { againLater } from '../../core/loadAgain';
import { ShopDetailItem } from '../../core/ShopDetailItem';
import { stores } from '../../core/stores';
import { NetClient, type Params } from '../../net/NetClient';
import { randomUuid } from '../../platform/randomUuid';
import { convertShopDetail } from './convertShopDetail';
import { shopApi } from './shopApi';

declare module '../../core/stores' {
  interface Stores {
    shopManageStore: ShopManageStore;
  }
}

/** A shop in which the account may work, as the server lists it. */
export interface AuthorisedShop {
  id: number;
  unitId: number;
  name: string;
  namePy?: string;
  nameShort?: string;
  vxCaption?: { logoFileId?: string; addrId?: string };
  joinedChain?: number | boolean;
  joinedLink?: number | boolean;
  /** The shop of the session. */
  checked: boolean;
}

export interface ShopQRCode {
  /** Made here, since lists need a key. */
  uid: string;
  qrContent: string;
  [field: string]: Json;
}

/** The current shop and the other ones of the account. */
export class ShopManageStore {
  refreshing = false;
  /** Unset until a load has succeeded. */
  private authorised?: AuthorisedShop[] = undefined;
  detail = new ShopDetailItem();
  qrcodeList: ShopQRCode[] = [];
  allShops: ShopDetailItem[] = [];

  /** The newest load of each field: an older answer that comes later counts no more. */
  private newest: Record<string, number> = {};
  private running?: Promise<AuthorisedShop[]> = undefined;
  private wasTried = false;

  constructor() {
    makeAutoObservable<
      ShopManageStore,
      'authorised' | 'newest' | 'running' | 'wasTried' | 'ticket'
    >(
      this,
      {
        authorised: observableRef,
        detail: observableRef,
        qrcodeList: observableRef,
        allShops: observableRef,
        newest: false,
        running: false,
        wasTried: false,
        ticket: false,
        convertShopDetail: false,
      },
      { autoBind: true },
    );
  }

  /** The shop of the session, which loads mean when they are told no other. */
  get shopId() {
    return stores.commonStore.shopId;
  }

  get list(): AuthorisedShop[] {
    return this.authorised ?? [];
  }

  get cacheShopList(): AuthorisedShop[] {
    return this.list;
  }

  get isLoading() {
    return this.refreshing;
  }

  get shopsInCurrUnit() {
    // Once: an answer without shops would have a visible screen ask for ever.
    if (!this.authorised && !this.wasTried) setTimeout(() => this.loadOnce());
    return this.list.filter(({ unitId }) => unitId === stores.commonStore.unitId);
  }

  get qrcodes() {
    return this.qrcodeList.map(({ qrContent }) => qrContent);
  }

  get hasMultipleShop() {
    return this.allShops.length > 1;
  }

  get isShopTransferEnable() {
    return this.hasMultipleShop;
  }

  get curJwCode() {
    return this.detail.jwCode;
  }

  convertShopDetail = convertShopDetail;

  /** Shows a shop out of the server's answer, fresh or kept. */
  applyShopInfo(data: Json) {
    this.detail = convertShopDetail(data);
    return this.detail;
  }

  async loadCurrentShopInfo(id: number): Promise<ShopDetailItem> {
    const isNewest = this.ticket('detail');
    const { data } = await shopApi.loadShop(id);
    return isNewest() ? this.applyShopInfo(data) : convertShopDetail(data);
  }

  async getShopInfoById(id?: number) {
    const isNewest = this.ticket('detail');
    try {
      const { data } = await shopApi.loadShop(id || this.shopId);
      if (isNewest()) this.applyShopInfo(data);
    } catch (error) {
      if (isNewest()) showError(error);
    }
  }

  resetShopInfo() {
    this.ticket('detail');
    this.detail = new ShopDetailItem();
  }

  async getShopQRCode(callback?: (codes: ShopQRCode[]) => void) {
    const isNewest = this.ticket('qrcodeList');
    try {
      const { shopId } = stores.commonStore;
      const { data } = await shopApi.loadShopQRCode({ shopId, wrapper: true });
      if (!isNewest()) return;
      runInAction(() => {
        this.qrcodeList = (data?.rows ?? []).map((row: Json) => ({ ...row, uid: randomUuid() }));
      });
      callback?.(this.qrcodeList);
    } catch (error) {
      if (isNewest()) showError(error);
    }
  }

  /** The shops in which the account may work; none when they can't be had. */
  async getShopListByDevice(force = false): Promise<AuthorisedShop[]> {
    if (!force && this.list.length) return this.list;
    return this.loadAuthorisedShops().catch(() => []);
  }

  /** Reloads the list; when that fails the rows that are there stay. */
  async getShopList() {
    this.refreshing = true;
    await this.loadAuthorisedShops().catch(() => undefined);
    runInAction(() => {
      this.refreshing = false;
    });
  }

  async loadAllShops(): Promise<ShopDetailItem[]> {
    const isNewest = this.ticket('allShops');
    const { data } = await listShops('vx-mdm-org-shop-list', { wrapper: true, flag: 1, ignore: 1 });
    const shops: ShopDetailItem[] = data.rows.map(toShop);
    if (isNewest()) {
      runInAction(() => {
        this.allShops = shops;
      });
    }
    return shops;
  }

  async loadShopsBySN(): Promise<Json[]> {
    const sn = stores.userStore.user?.uniCode;
    const { data } = await listShops('vx-mdm-shop-listInMultiUnitBySn', { sn });
    return data?.rows ?? [];
  }

  /** Forgets the list of shops, whose order may have changed. The current shop goes on. */
  forgetList() {
    this.ticket('authorised');
    this.running = undefined;
    this.wasTried = false;
    this.authorised = undefined;
  }

  /** The next user or shop sees nothing of the former one. */
  endSession() {
    this.forgetList();
    this.newest = {};
    this.refreshing = false;
    this.detail = new ShopDetailItem();
    this.qrcodeList = [];
    this.allShops = [];
  }

  private loadOnce() {
    if (this.wasTried || this.refreshing) return;
    this.getShopList();
  }

  private loadAuthorisedShops() {
    this.wasTried = true;
    const running = this.running ?? this.fetchAuthorisedShops();
    this.running = running;
    const end = () => {
      if (this.running === running) this.running = undefined;
    };
    running.then(end, () => {
      end();
      againLater(this.loadAuthorisedShops);
    });
    return running;
  }

  private async fetchAuthorisedShops(): Promise<AuthorisedShop[]> {
    const isNewest = this.ticket('authorised');
    const { data } = await listShops('vx-mdm-org-shop-list-by-device', { wrapper: true, flag: 1 });
    if (!Array.isArray(data?.rows)) throw new Error(t('serverFailed'));
    const { unitId, shopId } = stores.commonStore;
    const rows: AuthorisedShop[] = data.rows.map((row: AuthorisedShop) => ({
      ...row,
      checked: row.unitId === unitId && row.id === shopId,
    }));
    if (isNewest()) {
      runInAction(() => {
        this.authorised = rows;
      });
    }
    return rows;
  }

  /** Takes the field for a new load; the test tells whether its answer still counts. */
  private ticket(field: string) {
    const { newest } = this;
    const isSameSession = captureSession();
    const number = (newest[field] ?? 0) + 1;
    newest[field] = number;
    return () => this.newest === newest && newest[field] === number && isSameSession();
  }
}

function listShops(apiKey: string, jsonParam: Params) {
  return NetClient.post('/api.do', {
    apiKey,
    jsonParam,
    pageSize: 0,
    deviceNo: stores.userStore.user?.loginName ?? '',
    bdomainCode: 'qtr',
  });
}

function toShop(row: Json) {
  const { id, unitId, name, mobile, fileId, logoFileId, spuGroups, vxCaption } = row;
  return new ShopDetailItem({
    id,
    unitId,
    name,
    phone: mobile,
    address: vxCaption?.addr ?? '',
    logoFileId: vxCaption?.logoFileId ?? '',
    logoUrl: vxCaption?.logoFileId ?? '',
    logoDocId: logoFileId,
    photos: fileId ? fileId.split(',') : [],
    spuGroups,
  });
}
