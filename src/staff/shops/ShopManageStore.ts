import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { showError } from '../../components/popup/showError';
import { againLater } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { ShopDetailItem } from '../../core/ShopDetailItem';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { randomUuid } from '../../platform/randomUuid';
import { convertShopDetail } from './convertShopDetail';
import type { ShopCodeRow, ShopRecord, ShopRow } from './ShopRecord';
import { shopApi } from './shopApi';

declare module '../../core/stores' {
  interface Stores {
    shopManageStore: ShopManageStore;
  }
}

/** A shop in which the account may work, as the server lists it. */
export interface AuthorisedShop extends ShopRow {
  /** The shop of the session. */
  checked: boolean;
}

export interface ShopQRCode extends ShopCodeRow {
  /** Made here, since lists need a key. */
  uid: string;
}

/** The current shop and the other ones of the account. */
export class ShopManageStore {
  refreshing = false;
  /** Unset until a load has succeeded. */
  private authorised?: AuthorisedShop[] = undefined;
  detail = new ShopDetailItem();
  qrcodeList: ShopQRCode[] = [];
  allShops: ShopDetailItem[] = [];

  private readonly detailLoads = new NewestRequest();
  failure: unknown = undefined;
  private readonly qrcodeLoads = new NewestRequest();
  private readonly allShopsLoads = new NewestRequest();
  private readonly authorisedLoads = new NewestRequest();
  private running?: Promise<AuthorisedShop[]> = undefined;
  private wasTried = false;

  constructor() {
    makeAutoObservable<
      ShopManageStore,
      | 'authorised'
      | 'detailLoads'
      | 'qrcodeLoads'
      | 'allShopsLoads'
      | 'authorisedLoads'
      | 'running'
      | 'wasTried'
    >(
      this,
      {
        authorised: observableRef,
        detail: observableRef,
        qrcodeList: observableRef,
        allShops: observableRef,
        detailLoads: false,
        qrcodeLoads: false,
        allShopsLoads: false,
        authorisedLoads: false,
        running: false,
        wasTried: false,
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

  /** Whoever shows no shops has to say why: see `failure`. */
  get isUnread() {
    return !this.authorised && !this.refreshing;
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

  /** The name of the shop in which one works, where it could be another. */
  get shopHere() {
    return this.hasMultipleShop
      ? this.allShops.find(({ id }) => id === this.shopId)?.name
      : undefined;
  }

  get isShopTransferEnable() {
    return this.hasMultipleShop;
  }

  get curJwCode() {
    return this.detail.jwCode;
  }

  convertShopDetail = convertShopDetail;

  /** Shows a shop out of the server's answer, fresh or kept. */
  applyShopInfo(data?: ShopRecord) {
    this.detail = convertShopDetail(data);
    return this.detail;
  }

  async loadCurrentShopInfo(id: number): Promise<ShopDetailItem> {
    const request = shopApi.loadShop(id);
    await this.detailLoads.apply(request, ({ data }) => this.applyShopInfo(data));
    const { data } = await request;
    return convertShopDetail(data);
  }

  async getShopInfoById(id?: number) {
    const request = shopApi.loadShop(id || this.shopId);
    await this.detailLoads.apply(request, ({ data }) => this.applyShopInfo(data)).catch(showError);
  }

  async getShopQRCode(callback?: (codes: ShopQRCode[]) => void) {
    const request = shopApi.loadShopQRCode({ shopId: this.shopId, wrapper: true });
    await this.qrcodeLoads
      .apply(request, ({ data }) => {
        this.qrcodeList = (data?.rows ?? []).map((row) => ({ ...row, uid: randomUuid() }));
        callback?.(this.qrcodeList);
      })
      .catch(showError);
  }

  /** The shops in which the account may work; none when they can't be had. */
  async getShopListByDevice(force = false): Promise<AuthorisedShop[]> {
    if (!force && this.list.length) return this.list;
    return this.loadAuthorisedShops().catch(() => []);
  }

  /** Reloads the list; when that fails the rows that are there stay. */
  async getShopList() {
    this.refreshing = true;
    const failure = await this.loadAuthorisedShops().then(
      () => undefined,
      (error: unknown) => error,
    );
    runInAction(() => {
      this.failure = failure;
      this.refreshing = false;
    });
  }

  async loadAllShops(): Promise<ShopDetailItem[]> {
    const request = shopApi.listShops().then(({ data }) => data.rows.map(toShop));
    await this.allShopsLoads.apply(request, (shops) => {
      this.allShops = shops;
    });
    return request;
  }

  async loadShopsBySN(): Promise<ShopRow[]> {
    const { data } = await shopApi.listShopsBySN();
    return data?.rows ?? [];
  }

  /** All lists of shops follow the order that the user gave them; unknown ones come last. */
  takeOrder(shops: AuthorisedShop[]) {
    const places = new Map(shops.map(({ id }, index) => [id, index]));
    const placeOf = ({ id }: { id: number }) => places.get(id) ?? shops.length;
    this.authorised = shops;
    this.allShops = this.allShops.toSorted((a, b) => placeOf(a) - placeOf(b));
  }

  /** Forgets the list of shops, whose order may have changed. The current shop goes on. */
  forgetList() {
    this.authorisedLoads.drop();
    this.running = undefined;
    this.wasTried = false;
    this.authorised = undefined;
  }

  /** The next user or shop sees nothing of the former one. */
  endSession() {
    this.forgetList();
    this.detailLoads.drop();
    this.qrcodeLoads.drop();
    this.allShopsLoads.drop();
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
    running.then(end, (error) => {
      end();
      againLater(this.loadAuthorisedShops, error);
    });
    return running;
  }

  private async fetchAuthorisedShops(): Promise<AuthorisedShop[]> {
    const request = askForAuthorisedShops();
    await this.authorisedLoads.apply(request, (rows) => {
      this.authorised = rows;
    });
    return request;
  }
}

async function askForAuthorisedShops(): Promise<AuthorisedShop[]> {
  const { data } = await shopApi.listAuthorisedShops();
  if (!Array.isArray(data?.rows)) throw new Error(t('serverFailed'));
  const { unitId, shopId } = stores.commonStore;
  const rows: AuthorisedShop[] = data.rows.map((row) => ({
    ...row,
    checked: row.unitId === unitId && row.id === shopId,
  }));
  return rows;
}

function toShop(row: ShopRow) {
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
