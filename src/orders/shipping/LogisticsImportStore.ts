/*
 * Pages through the standard companies, keeps the ticked ones and hands their names and codes to
 * the shop's LogisticsStore, which sends them and reloads its own list.
 */
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { Ticked } from '../../components/list/Ticked';
import { logisticsCompanyApi } from './LogisticsApi';
import type { LogisticsStore, StandardCompany } from './LogisticsStore';

/** The standard companies, of which a shop takes over what it uses. */
export class LogisticsImportStore extends ListBaseStore<StandardCompany> {
  override pageSize = 15;
  override cellKey = 'code';
  readonly ticked = new Ticked<StandardCompany>(({ code }) => code);

  constructor(readonly logisticsStore: LogisticsStore) {
    super();
  }

  executeRequest(params: ListParams) {
    return logisticsCompanyApi.fetchStdLogisticsProvider(params);
  }

  importStdLogistic() {
    // The import takes other field names: { name: 'A', code: 'B' } goes out as { logiName: 'A',
    // logiCode: 'B' }.
    const jsonParam = this.ticked.rows.map(({ name, code }) => ({
      logiName: name,
      logiCode: code,
    }));
    return this.logisticsStore.importStdLogisticsProviderInfo({ jsonParam });
  }
}
