/*
 * Feeds a paged list with the branches of one bank, filtered by place and search text. The filters
 * are observable fields that formData packs into the list's parameters; executeRequest takes them
 * out again, turns the place names into a city code and asks the server with it.
 */
import { action, makeObservable, observable, observableRef } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { knownRegions } from '../../core/parameters/systemLoaders';
import { type CodedRegion, matchRegion } from './matchRegion';
import { type BankBranch, payApplyApi } from './payApplyApi';

/** The branches of a bank in one city. */
export class BankWebsiteStore extends ListBaseStore<BankBranch> {
  override cellKey = 'bankCode';
  search = '';

  constructor(
    private readonly bankKey: string,
    /** Province and city. */
    public place: string[],
  ) {
    super();
    makeObservable(this, {
      search: observable,
      place: observableRef,
      setSearch: action,
      setPlace: action,
    });
  }

  setSearch(text: string) {
    this.search = text;
  }

  setPlace(names: string[]) {
    // Anything after province and city, such as a district, is dropped.
    this.place = names.slice(0, 2);
  }

  override formData(): ListParams {
    return { place: this.place, searchToken: this.search };
  }

  async executeRequest({ place, searchToken, ...params }: ListParams) {
    const regions = await knownRegions<CodedRegion>();
    const [, cityCode] = matchRegion(regions, place) ?? [];
    // Without a city code there is nothing to ask for, so the list is empty and no request for
    // branches is sent.
    if (!cityCode) return { data: { rows: [], total: 0 } };
    const jsonParam = { bank: this.bankKey, cityCode, searchToken };
    return payApplyApi.loadBankWebsites({ ...params, jsonParam });
  }
}
