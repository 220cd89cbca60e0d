import { stores } from '../core/stores';

/** What the local database follows: the current unit and shop, read anew each time. */
export const dbConfigure = {
  dataSyncRows: 2000,
  logSqlStatements: true,

  get unitId() {
    return stores.commonStore.unitId;
  },

  get shopId() {
    return stores.commonStore.shopId;
  },

  get dbName() {
    const { unitId, shopId } = this;
    if (!Number(unitId) || !Number(shopId)) {
      throw new Error('dberror: database must init with unitId and shopId!');
    }
    return `Quillo-${unitId}-${shopId}`;
  },

  /** Each shop of the unit sees only its own customers. */
  get salesDiffClientByinvid() {
    return stores.commonStore.salesDiffClientByinvid;
  },

  /** Each shop of the unit sees only its own suppliers. */
  get purchaseDiffClientByinvid() {
    const separated = stores.commonStore.businessParams.supp_search_diffby_shop;
    if (!separated || separated === '0') return this.salesDiffClientByinvid;
    return separated === '1';
  },
};
