import { stores } from '../core/stores';
import { DbSyncSvc } from '../db/DbSyncSvc';

/** Who supplies the shop has changed: what follows from it shows without a restart. */
export const refreshUpstreams = () =>
  Promise.all([
    stores.commonStore.fetchIsChainShop(),
    stores.wrCommonStore?.fetchIsWrConnected(),
    // An upstream is one of the shop's suppliers.
    DbSyncSvc.execTask('sc_org_supp', true).catch(() => undefined),
  ]);
