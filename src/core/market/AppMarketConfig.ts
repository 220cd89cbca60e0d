import { makeAutoObservable } from 'mobx';
import { sdnSvc } from '../../net/sdnSvc';
import { AppConfig } from '../AppConfig';
import { loadForSession } from '../loading/loadForSession';
import { stores } from '../stores';
import { track } from '../usage/track';
import { amktApi, type MarketPlugin } from './amktApi';

const isOpen = (osmState?: number) => [2, 3, 4].includes(Number(osmState));

/** What the current shop has opened of the value-added services. */
class AppMarketState {
  /** What it offers for single goods. */
  plugins: MarketPlugin[] = [];
  actOpenState?: Record<string, unknown> = undefined;
  merchant?: unknown = undefined;
  mktToken = '';
  /** The points mall: 2 is open; with 2, 3 and 4 member cards can be shared. */
  osmState?: number = undefined;
  vipCardIsOpen?: boolean = undefined;
  vipShopUrl = '';
  /** Coupons are shared as cards of the common mini program with 0, else as pictures. */
  isAloneDeploy = 0;

  constructor() {
    makeAutoObservable(this, { vipOpenState: false }, { autoBind: true });
  }

  get shopId() {
    return stores.commonStore.shopId;
  }

  get docUploadUrl() {
    return `${stores.commonStore.docURL}doc`;
  }

  /** Unknown at first: then asking starts the load. */
  get vipOpenState() {
    if (this.vipCardIsOpen === undefined) this.loadVipCardSate().catch(() => undefined);
    return this.vipCardIsOpen;
  }

  async open() {
    const { data } = await amktApi.openAmkt({ shopId: this.shopId });
    return data;
  }

  async loadPlugins() {
    await loadForSession(amktApi.findAllQuickMpAppItem(), ({ data }) => {
      this.plugins = data?.rows ?? [];
    });
  }

  async syncGetActOpenState(key: string, refresh = true) {
    if (refresh || !this.actOpenState) {
      const { data } = await loadForSession(amktApi.getActOpenFlags(), (answer) => {
        this.actOpenState = answer.data;
      });
      return data?.[key];
    }
    return this.actOpenState[key];
  }

  async syncGetMerchant(): Promise<unknown> {
    if (this.merchant) return this.merchant;
    const { data } = await loadForSession(amktApi.getMerchant(), (answer) => {
      this.merchant = answer.data;
    });
    return data;
  }

  async getSVIPState() {
    const { data } = await amktApi.getSVIP();
    return data?.available === 1;
  }

  async syncGetOsmState() {
    return this.osmState ?? this.getVipIntegralOpenFlag();
  }

  /** Whether the shop's customers can buy online. */
  async isMallOpen() {
    return isOpen(await this.syncGetOsmState().catch(() => undefined));
  }

  /** The same as far as it is known, for whoever doesn't wait for it. */
  get hasMall() {
    return isOpen(this.osmState);
  }

  async getVipIntegralOpenFlag(): Promise<number | undefined> {
    const { data } = await loadForSession(amktApi.getVipIntegralOpenFlag(), (answer) => {
      this.osmState = answer.data?.val;
    });
    return data?.val;
  }

  async loadMarkToken(): Promise<string> {
    const { data } = await loadForSession(amktApi.getMarketToken(), (answer) => {
      this.mktToken = answer.data?.val ?? '';
    });
    return data?.val ?? '';
  }

  /** With what the pages and operations of the app market are opened. */
  async loadShopMktInfo() {
    return {
      token: await this.loadMarkToken(),
      amktHost: sdnSvc.getCurrentUseLineByCode('amkt') ?? '',
      amktH5Url: AppConfig.amktweb,
    };
  }

  async loadVipCardSate(): Promise<boolean> {
    const { data } = await loadForSession(amktApi.loadVipCardSate(), (answer) => {
      this.vipCardIsOpen = Boolean(answer.data?.val);
    });
    return Boolean(data?.val);
  }

  async loadVipShopUrl() {
    await loadForSession(amktApi.loadVipShopUrl(), ({ data }) => {
      this.vipShopUrl = data?.val ?? '';
    });
  }

  async ifOpenBirthMsg() {
    const { data } = await amktApi.ifOpenBirthMsg();
    return Boolean(data?.val);
  }

  async getIsAloneDeploy() {
    const { data } = await loadForSession(amktApi.getIsAloneDeploy(), (answer) => {
      this.isAloneDeploy = answer.data?.val ?? 0;
    });
    return data?.val ?? 0;
  }

  /** Tells the statistics that a reminder was shown. */
  uploadEvent(category: string, action: string, label: string) {
    track('UA_ALERT', { step: category, action, label });
  }

  /** Nothing of the former user or shop is served afterwards. */
  endSession() {
    this.plugins = [];
    this.actOpenState = undefined;
    this.merchant = undefined;
    this.mktToken = '';
    this.osmState = undefined;
    this.vipCardIsOpen = undefined;
    this.vipShopUrl = '';
    this.isAloneDeploy = 0;
  }
}

export const AppMarketConfig = new AppMarketState();
