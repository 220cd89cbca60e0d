/*
 * Loads a list from the suppliers' platform by a method name given at construction. Fixed
 * conditions and the search text form the request data, which is converted by `byOffset` on the
 * way out, and `asRows` converts the answer.
 */
import type { ListParams } from '../components/list/ListBaseStore';
import { SearchedListStore } from '../components/list/SearchedListStore';
import type { SupplierPlatformStore } from './SupplierPlatformStore';
import { asRows, byOffset, type PlatformList } from './supplierPlatform';

/** A searched list of the suppliers' platform. */
export class PlatformListStore<Row> extends SearchedListStore<Row> {
  constructor(
    protected readonly platform: SupplierPlatformStore,
    private readonly method: string,
    private readonly conditions: ListParams = {},
  ) {
    super();
  }

  /**
   * A blank search adds no `searchKey` at all, as spreading an empty string yields nothing. A
   * filled one overrides a condition of the same name.
   */
  override formData(): ListParams {
    const searchKey = this.searchToken.trim();
    return { ...this.conditions, ...(searchKey && { searchKey }) };
  }

  async executeRequest(params: ListParams) {
    return asRows(await this.platform.ask<PlatformList<Row>>(this.method, byOffset(params)));
  }
}
