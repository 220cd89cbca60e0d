import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../../../core/loading/NewestRequest';
import { shopApi } from '../shopApi';

export interface AddressSuggestion {
  uid?: string;
  name: string;
  province?: string;
  city?: string;
  address?: string;
  location?: { lng: number; lat: number };
}

async function suggestionsFor(text: string): Promise<AddressSuggestion[]> {
  const response = await shopApi.getDetailsForSearchKey(text);
  const { result } = await response.json();
  return Array.isArray(result) ? result : [];
}

/** Places that fit what is typed. The typed text itself always comes first. */
export class ShopAddressListStore {
  suggestions: AddressSuggestion[] = [];
  private readonly searches = new NewestRequest();

  constructor() {
    makeAutoObservable<ShopAddressListStore, 'searches'>(this, {
      suggestions: observableRef,
      searches: false,
    });
  }

  getDetailsForSearchKey(text: string) {
    const found = suggestionsFor(text).catch(() => []);
    this.searches.apply(found, (places) => {
      this.configDefaultSearchResult(text);
      this.suggestions = [...this.suggestions, ...places];
    });
  }

  configDefaultSearchResult(text: string) {
    this.suggestions = text ? [{ name: text, province: '', city: '', address: '' }] : [];
  }
}
