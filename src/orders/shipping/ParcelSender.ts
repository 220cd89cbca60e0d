/*
 * Builds the sender of a parcel from the shop's details, having a service split the address line
 * into its parts. A complete result is kept and returned by later loads until it is forgotten. A
 * failed split gives empty parts instead of an error, so a loaded sender may be incomplete and has
 * to be checked with isCompleteSender.
 */
import { stores } from '../../core/stores';
import { PrintLog } from '../../print/PrintLog';
import { type AddressPart, type AddressParts, LogisticsApi } from './LogisticsApi';
import { hasDetailedShopAddress } from './shippingErrors';

export interface Sender {
  senderName: string;
  senderMobile: string;
  senderPhone: string;
  senderProvince: string;
  senderCity: string;
  senderArea: string;
  senderAddress: string;
}

/**
 * The first key with a non-empty value wins: { province: '', prov: 'X' } gives 'X', and nothing
 * found gives ''.
 */
const pick = (parts: AddressParts, ...keys: AddressPart[]): string =>
  String(keys.map((key) => parts[key]).find(Boolean) ?? '');

export function isCompleteSender({ senderProvince, senderCity, senderArea }: Sender) {
  return Boolean(senderProvince && senderCity && senderArea);
}

/** The shop that sends parcels, its address in the parts that couriers ask for. */
export class ParcelSender {
  /** Once its address is complete. */
  known?: Sender;
  /** The address and what became of it, for the log. */
  diag = '';

  /**
   * Details already held will do if they have a name and no reload is asked for. A failed load
   * doesn't throw but returns what the store holds by then, perhaps nothing.
   */
  private async shopDetail(isReloaded: boolean) {
    const { shopManageStore, commonStore } = stores;
    const known = shopManageStore?.detail;
    if (known?.name && !isReloaded) return known;
    try {
      return (await shopManageStore?.loadCurrentShopInfo(commonStore.shopId)) ?? known;
    } catch {
      return shopManageStore?.detail;
    }
  }

  async hasMobile() {
    const shop = await this.shopDetail(false);
    // Without a shop name the details count as unknown, and the answer is true, so that a failed
    // load isn't taken for a missing number.
    return !shop?.name || Boolean((shop.phone || shop.tel || '').trim());
  }

  async hasAddress() {
    // Loads afresh, unlike hasMobile, so an address changed meanwhile counts.
    const shop = await this.shopDetail(true);
    return !shop?.name || hasDetailedShopAddress(shop);
  }

  /** The shop's address may have been changed. */
  forget() {
    this.known = undefined;
  }

  async load(): Promise<Sender> {
    if (this.known) return this.known;
    const { name = '', address = '', phone = '', tel = '' } = (await this.shopDetail(false)) ?? {};
    const parts = await this.partsOf(address);
    const sender = {
      senderName: name,
      senderMobile: phone || tel,
      senderPhone: tel || phone,
      senderProvince: pick(parts, 'province', 'provinceName', 'prov'),
      senderCity: pick(parts, 'city', 'cityName'),
      senderArea: pick(parts, 'area', 'district', 'areaName', 'county', 'region'),
      senderAddress: pick(parts, 'detail', 'detailAddress', 'address', 'street') || address,
    };
    // One that isn't complete, perhaps only for want of a network, is asked for again.
    if (isCompleteSender(sender)) this.known = sender;
    return sender;
  }

  private async partsOf(address: string): Promise<AddressParts> {
    const begin = `门店address=${address || '空'}`;
    try {
      const { data } = await LogisticsApi.parseAddress(address);
      this.diag = `${begin} getFormatAddress返回=${JSON.stringify(data)}`;
      // The parts may lie one level deeper: { province: 'A' } is used as it is, { data: {
      // province: 'A' } } is unwrapped.
      return data?.province || data?.provinceName ? data : (data?.data ?? data ?? {});
    } catch (error) {
      this.diag = `${begin} getFormatAddress失败=${(error as Error).message}`;
      return {};
    } finally {
      PrintLog.log('[快递发货]', this.diag);
    }
  }
}
