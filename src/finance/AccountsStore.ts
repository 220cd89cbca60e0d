import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { showError } from '../components/popup/showError';
import { AppStorage } from '../core/AppStorage';
import { captureSession } from '../core/loading/captureSession';
import { againLater, loadInBackground } from '../core/loading/loadAgain';
import { NewestRequest } from '../core/loading/NewestRequest';
import { stores } from '../core/stores';
import type { KZError } from '../net/KZError';
import { type Account, accountApi } from './accountApi';
import { getAccountType, isOnlinePayAccount } from './accountType';

declare module '../core/stores' {
  interface Stores {
    accountsStore: AccountsStore;
  }
}

type AccountsByPosition = Record<number, Account>;

/** The money accounts of the current shop, which every bill that takes or pays money names. */
export class AccountsStore {
  /** Stopped accounts are listed too. */
  flag = false;
  selectedAccount?: Account = undefined;
  selectedID?: number = undefined;

  /** All of the shop; unset until they were loaded. */
  private rows?: Account[] = undefined;
  private newOrder?: number[] = undefined;
  private readonly loads = new NewestRequest();

  constructor() {
    makeAutoObservable<AccountsStore, 'rows' | 'newOrder' | 'loads'>(
      this,
      {
        rows: observableRef,
        newOrder: observableRef,
        selectedAccount: observableRef,
        loads: false,
        getAccountInfo: false,
        getAccountType: false,
        isOnlinePayAccount: false,
      },
      { autoBind: true },
    );
  }

  get isLoading() {
    return this.loads.isRunning;
  }

  /** For the list's own sign of it. */
  get refreshing() {
    return this.isLoading;
  }

  /** The accounts of the list; the online-pay account only while online pay is open. */
  get filterAccounts(): Account[] {
    const isOpen = Boolean(stores.commonStore.onlinePay.isOpen);
    return (this.rows ?? []).filter(({ acctType }) => isOpen || !isOnlinePayAccount(acctType));
  }

  /** The same by position; unset until a list was loaded. */
  get listData(): AccountsByPosition | undefined {
    return this.rows && { ...this.filterAccounts };
  }

  get listMap(): Map<number, Account> {
    return new Map(this.filterAccounts.map((account) => [account.id, account]));
  }

  /** The ids in the order that `saveAccountsOrder` sends. */
  get finalSortList(): number[] {
    return this.newOrder ?? this.filterAccounts.map(({ id }) => id);
  }

  set finalSortList(ids: number[]) {
    this.newOrder = ids;
  }

  get onlinePayAccount(): Account | null {
    return this.filterAccounts.findLast((account) => isOnlinePayAccount(account.acctType)) ?? null;
  }

  /** The accounts without the online-pay account, under their positions in the whole list. */
  get tallyListData(): AccountsByPosition {
    return Object.fromEntries(
      Object.entries(this.listData ?? {}).filter(
        ([, account]) => !isOnlinePayAccount(account.acctType),
      ),
    );
  }

  get tallyOrders(): string[] {
    return Object.keys(this.tallyListData);
  }

  get availableAccounts(): Account[] {
    return this.filterAccounts.filter((account) => account.flag === 1);
  }

  /** The first day of the shop's books: what it had by then is in its opening balances and its counted stock. */
  get firstDay(): string | undefined {
    const days = this.filterAccounts.flatMap(({ createdDate }) => createdDate?.slice(0, 10) || []);
    return days.sort()[0];
  }

  getAccountType = getAccountType;

  isOnlinePayAccount = isOnlinePayAccount;

  getAccountInfo(accountId: number | string) {
    return this.listMap.get(Number(accountId));
  }

  /** Whether stopped accounts are listed too. */
  showStopped(isShown: boolean) {
    this.flag = isShown;
    return this.loadAccountsList();
  }

  select(account: Account) {
    this.selectedID = account.id;
    this.selectedAccount = account;
  }

  /** Settles when the list is there or its failure was shown. */
  async loadAccountsList(callback?: (accounts: Map<number, Account>) => void) {
    try {
      if (await this.refresh()) callback?.(this.listMap);
    } catch (error) {
      showError(error);
    }
  }

  /** An account as it is now, stopped or not. */
  async readAccount(id: number | string): Promise<Account | undefined> {
    const { shopId } = stores.commonStore;
    const { data } = await accountApi.getAccountsList({ shopId, jsonParam: { id } });
    return data.rows?.[0];
  }

  async renewAccount(accountId: number | string, isWanted = captureSession()) {
    const account = await this.readAccount(accountId);
    if (!account || !isWanted()) return;
    runInAction(() => {
      this.selectedAccount = account;
      // The list may stand beside it.
      this.rows = this.rows?.map((row) => (row.id === account.id ? account : row));
    });
  }

  /** Loads one account to be shown; a screen that has gone away gets nothing. */
  async loadAccountDetail(accountId: number | string, isCurrent: () => boolean = () => true) {
    const isSameSession = captureSession();
    const isWanted = () => {
      try {
        return isCurrent() === true && isSameSession();
      } catch {
        return false;
      }
    };
    if (!isWanted()) return;
    try {
      await this.renewAccount(accountId, isWanted);
    } catch (error) {
      if (isWanted()) showError(error);
    }
  }

  async saveAccountsOrder(onSuccess?: () => void, onFailure?: (error: KZError) => void) {
    try {
      await accountApi.updateAccountsOrder({
        wrapper: true,
        jsonParam: this.finalSortList.slice(),
      });
    } catch (error) {
      onFailure?.(error as KZError);
      return;
    }
    this.loadAccountsList();
    onSuccess?.();
  }

  /** The accounts in use; known ones are read again behind, since another till may have stopped one. */
  async getAvailableAccountsSync() {
    if (this.rows) loadInBackground(this.refresh);
    else await this.loadAccountsList();
    return this.availableAccounts;
  }

  /** No account of the former shop may take money in the next one. */
  endSession() {
    this.loads.drop();
    this.flag = false;
    this.rows = undefined;
    this.newOrder = undefined;
    this.selectedAccount = undefined;
    this.selectedID = undefined;
  }

  /** Gives whether the server's list is there now; rejects when no list can be had at all. */
  refresh() {
    return this.loads.run((isNewest) => this.load(isNewest));
  }

  private async load(isNewest: () => boolean) {
    const { shopId } = stores.commonStore;
    try {
      const params = { shopId, ...(!this.flag && { flag: 1 }) };
      const { data } = await accountApi.getAccountsList(params);
      if (!isNewest()) return false;
      const rows: Account[] = data.rows ?? [];
      this.apply(rows);
      AppStorage.save({ key: this.cacheKey, data: rows }).catch(() => undefined);
      return true;
    } catch (error) {
      if (!isNewest()) return false;
      againLater(this.refresh, error);
      const cached = this.rows ? undefined : await this.readCache();
      if (!isNewest()) return false;
      if (!cached) throw error;
      this.apply(cached);
      return false;
    }
  }

  private get cacheKey() {
    const { unitId, shopId, userId } = stores.commonStore;
    return `accounts-${unitId}-${shopId}-${userId}`;
  }

  private readCache() {
    return AppStorage.load<Account[]>({ key: this.cacheKey }).catch(() => undefined);
  }

  private apply(accounts: Account[]) {
    // Bills look them up by number, whether a server says 12 or "12".
    this.rows = accounts.map((account) => ({
      ...account,
      id: Number(account.id),
      defaultFlag: Number(account.defaultFlag ?? 0),
    }));
    this.newOrder = undefined;
  }
}
