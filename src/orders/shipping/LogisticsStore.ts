/*
 * Holds the shop's logistics companies and sends changes to them. Switching, saving and importing
 * first wait for the service and then ask for the whole list again instead of patching the one in
 * memory. The screens pass one instance around, so a change made in one shows in the list of
 * another.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { SaveKey } from '../../core/saving/SaveKey';
import { logisticsCompanyApi } from './LogisticsApi';

const IN_USE = 1;

export interface LogisticsProvider {
  id: number;
  name: string;
  code?: string;
  telephone?: string;
  remark?: string;
  flag: number;
}

export interface StandardCompany {
  name: string;
  code: string;
}

/** The shop's logistics companies. */
export class LogisticsStore {
  logisticsProviders: LogisticsProvider[] = [];

  private readonly loads = new NewestRequest();
  private readonly saveKey = new SaveKey('standard logistics companies');

  constructor() {
    // The type argument names the private fields, which TypeScript wouldn't accept as keys
    // otherwise.
    makeAutoObservable<LogisticsStore, 'loads' | 'saveKey'>(this, {
      logisticsProviders: observableRef,
      loads: false,
      saveKey: false,
    });
  }

  async fetchLogisticsProvider() {
    const request = logisticsCompanyApi.fetchLogisticsProvider({ pageSize: 0 });
    await this.loads.apply(request, ({ data }) => {
      // An answer without rows empties the list.
      this.logisticsProviders = data.rows ?? [];
    });
  }

  async switchLogisticsEnableState({ id, flag }: LogisticsProvider) {
    const { enableLogistics, disableLogistics } = logisticsCompanyApi;
    // The flag is the state before the switch: 1 disables, any other value enables.
    await (flag === IN_USE ? disableLogistics : enableLogistics)({ id });
    await this.showChange();
  }

  /** The key is that of one company's form: what is corrected after a lost answer goes over it. */
  async saveLogisticsProvider(provider: Partial<LogisticsProvider>, saveKey: SaveKey) {
    const { name, code, telephone, remark } = provider;
    await saveKey.save((hashKey, savedId) => {
      // A known company keeps its id. A new one takes the id already saved under this key, if
      // there is one; otherwise it goes out without.
      const id = provider.id ?? savedId;
      const org = { id, name, code, telephone, remark, orgType: 'logistics' };
      return logisticsCompanyApi.addLogisticsProvider({ jsonParam: { org, hashKey, id: savedId } });
    });
    await this.showChange();
  }

  /** It is done, and told as a failure it would be done twice: a list that doesn't come comes later. */
  private showChange() {
    return loadInBackground(() => this.fetchLogisticsProvider());
  }

  async importStdLogisticsProviderInfo({
    jsonParam,
  }: {
    jsonParam: { logiName: string; logiCode: string }[];
  }) {
    await this.saveKey.saveForm({ jsonParam }, logisticsCompanyApi.importStdLogisticsProvider);
    await this.showChange();
  }
}
