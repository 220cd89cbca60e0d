import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { AppStorage } from '../../core/AppStorage';
import { loadInBackground } from '../../core/loading/loadAgain';
import { plus } from '../../core/numbers/DecimalMath';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { counted } from '../../core/texts/punctuation';
import { TextUtl } from '../../core/texts/TextUtl';
import { DbSvc } from '../../db/DbSvc';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { CustomerApiSvc } from '../CustomerApiSvc';
import type { CustomerItem } from '../CustomerItem';
import { customerProviderLookup } from '../customerProviderLookup';
import { freeBalance, type Held } from '../heldMoney';

const HISTORY_LENGTH = 5;
const HISTORY = { key: 'suppSearchHistoryKey2' };

/** The customers or suppliers on the device that match what was typed. */
export class CustomerSelectionStore extends ListBaseStore<CustomerItem> {
  override pageSize = 100;
  filterText = '';
  /** The suppliers who were chosen last. */
  suppHistoryList: CustomerItem[] = [];

  private saveHistory = false;

  constructor(readonly type: string) {
    super();
    makeObservable(this, {
      filterText: observable,
      suppHistoryList: observableRef,
      setFilterText: action,
    });
  }

  get isCustomer() {
    return this.type === 'customer';
  }

  /** The name, with the shop of somebody who belongs to another one. */
  displayName({ name, shopId }: CustomerItem) {
    const { commonStore, shopManageStore } = stores;
    if (shopId === commonStore.shopId) return name;
    const shop = shopManageStore.allShops.find(({ id }) => String(id) === String(shopId));
    return shop ? name + counted(shop.name) : name;
  }

  /** Brings the device's copy up to date; tells whether anything has changed. */
  async syncTables() {
    const { shopManageStore } = stores;
    if (!shopManageStore.allShops.length) shopManageStore.loadAllShops().catch(() => undefined);
    TextUtl.loadPinyin();
    const tables = this.isCustomer ? ['sc_user_cust', 'sc_dict'] : ['sc_org_supp'];
    return (await DbSyncSvc.execTasks(tables)) > 0;
  }

  setFilterText(text: string) {
    this.filterText = text;
    return this.reload();
  }

  override formData(): ListParams {
    return { ...super.formData(), filterText: this.filterText };
  }

  async executeRequest({ filterText, pageNo, pageSize }: ListParams) {
    await DbSvc.getInstance().ready();
    const find = this.isCustomer
      ? customerProviderLookup.fetchCustomerItems
      : customerProviderLookup.fetchProviderItems;
    const rows = await find(filterText, pageSize, (pageNo - 1) * pageSize);
    if (this.isCustomer) loadInBackground(() => this.readMoney(rows));
    return { data: { rows } };
  }

  /** Only the server knows what these customers have or owe by now. */
  private async readMoney(customers: CustomerItem[]) {
    const maySee =
      PermissionSvc.hasPermission(Features.customer.query) &&
      PermissionSvc.hasGeneralPermission(Generals.customerBalance);
    if (!maySee || !customers.length) return;
    // Another server only knows what was searched for: it gives first whom this is about.
    const asked = {
      ids: customers.map(({ id }) => id).join(),
      searchToken: this.filterText || undefined,
    };
    const lists = await Promise.all(
      [{ debtFlag: 1 }, { orderBy: 'balance', orderByDesc: true }].map((wanted) =>
        CustomerApiSvc.fetchCustomerList({
          pageNo: 1,
          pageSize: customers.length,
          includeBalance: true,
          jsonParam: { ...asked, ...wanted },
        }),
      ),
    );
    const rows = lists.flatMap(({ data }) => data.rows ?? []);
    const found = new Map(rows.map((row) => [Number(row.id), row]));
    const { keepsDebtApart } = stores.commonStore;
    runInAction(() => {
      for (const one of customers) {
        const held: Held = found.get(one.id) ?? {};
        const free = freeBalance(held);
        const stored = keepsDebtApart ? Number(held.storedBalance) || 0 : 0;
        one.debt = Math.max(0, -free);
        one.credit = plus(Math.max(0, free), stored);
      }
    });
  }

  /** The suppliers chosen last, where the user wants them to be remembered. */
  async getSearchHistory() {
    if (this.type !== 'provider') return;
    const setting = await LocalSettings.getLocalSettingByKey(LocalEventKeys.SUPP_HISTORY);
    this.saveHistory = setting === '1';
    if (!this.saveHistory) return;
    const ids = await this.getSearchHistoryIds();
    const suppliers = await customerProviderLookup.fetchProviderItemsByIDs(ids).catch(() => []);
    runInAction(() => {
      this.suppHistoryList = suppliers;
    });
  }

  async setLastSearchSuppId(id: number) {
    if (!this.saveHistory || !id) return;
    const ids = await this.getSearchHistoryIds();
    const data = [id, ...ids.filter((known) => known !== id)].slice(0, HISTORY_LENGTH);
    await AppStorage.save({ ...HISTORY, data });
  }

  private getSearchHistoryIds(): Promise<number[]> {
    return AppStorage.load<number[]>(HISTORY).catch(() => []);
  }
}
