import type { SaleLists } from '../bill/sale/SaleLists';

export interface SessionStore {
  /** Forgets the user and the shop: the next one sees nothing of the former. */
  endSession(): void;
}

/** The long-lived stores. The shell fills this object once, when the code loads. */
export interface Stores extends Partial<SaleLists> {
  /** Restores the session of the last start; rejects when there is none. */
  loadCache(): Promise<void>;
  /** Loads what the business screens need of the user and the shop. */
  startSync(): Promise<void>;
  /** The same without what may come later. */
  syncRequireData(): Promise<void>;
  /** The same for a device that may have missed what others have changed, with the shop's goods and people. */
  catchUp(): Promise<void>;
  /** Fetches what the first business screen is made of, while somebody still logs in. */
  fetchAhead(): Promise<void>;
  /** Opens the shop's data and lists; once for each session, when its first screen opens. */
  startBusiness(): Promise<void>;
  /** Goes on in another shop, or rejects and stays: in the old shop, or at the login. */
  resetShop(unitId: number, shopId: number): Promise<void>;
  /** Empties all stores when the user or the shop changes. */
  reset(): void;
}

export const stores = {} as Stores;
