import { Customer } from './tables/Customer';
import { DictItem } from './tables/DictItem';
import type { Table } from './tables/defineTable';
import { GoodsClass } from './tables/GoodsClass';
import { Provider } from './tables/Provider';
import { Sku } from './tables/Sku';
import { Spu } from './tables/Spu';
import { SpuDetail } from './tables/SpuDetail';
import { Staff } from './tables/Staff';

/** The server's tables that have a local copy, with the table that holds it. */
export const syncedTables = {
  dres_style: Spu,
  dres_style_detail: SpuDetail,
  dres_shop_sku: Sku,
  dres_style_class: GoodsClass,
  sc_dict: DictItem,
  sc_user_cust: Customer,
  sc_org_supp: Provider,
  hr_staff: Staff,
} satisfies Record<string, Table<unknown>>;

export type TableType = keyof typeof syncedTables;

export const tableTypes = Object.keys(syncedTables) as TableType[];
