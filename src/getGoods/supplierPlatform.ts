import type { ListParams, ListResponse } from '../components/list/ListBaseStore';
import type { PictureRecord } from '../components/picture/getUrlFromAllByHeight';

/** What the shop got from a supplier. Money is missing for who may not see what goods cost. */
export interface BoughtSums {
  billCount?: number;
  totalNum?: number;
  totalSum?: number;
}

/** The shop of a wholesaler, with all that methods know it by. */
export interface SupplierShop extends BoughtSums {
  mpErpId?: number;
  mpErpName?: string;
  mpErpAvatar?: string;
  shopName?: string;
  address?: string;
  shopid?: number;
  epid?: number;
  sn?: string;
  dwIds?: string;
  suppShopId?: number;
  suppEpid?: number;
  suppSn?: string;
  /** Who he is in the shop's own books; 0 for nobody. */
  suppId?: number;
  suppName?: string;
}

/** A style that wholesalers show, with its first picture. */
export interface SuppliedStyle {
  styleId: number;
  code: string;
  name: string;
  picCount: number;
  mpErpName?: string;
  vxDocCaptions?: { docId?: PictureRecord[] };
}

export interface StylePictures {
  styleId: number;
  code: string;
  name: string;
  pictures: PictureRecord[];
}

/** How the platform answers lists. */
export interface PlatformList<Row> {
  count?: number;
  dataList?: Row[];
  sum?: Record<string, unknown>;
}

/** The platform's lists go on from a row, others from a page. */
export const byOffset = ({ pageNo, pageSize, ...form }: ListParams): ListParams => ({
  ...form,
  pageRows: pageSize,
  pageOffset: (pageNo - 1) * pageSize,
});

export const asRows = <Row>({ data }: { data?: PlatformList<Row> | null }): ListResponse<Row> => ({
  data: { rows: data?.dataList ?? [], total: data?.count ?? 0, sum: data?.sum ?? {} },
});
