import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../../../core/loading/NewestRequest';
import { Generals } from '../../../core/rights/Generals';
import { stores } from '../../../core/stores';
import type { TextKey } from '../../../core/texts/i18n';
import { findCustomers } from '../../../customer/customerProviderLookup';
import { GoodsSvc } from '../../../db/GoodsSvc';
import { ProviderQuery } from '../../../db/ProviderQuery';
import type { SearchValue } from './SearchValue';

export type SuggestionKind = 'tenantSpu' | 'billNo' | 'customer' | 'provider';

export interface Suggestion {
  key: string;
  label: TextKey;
  /** What the field shows of it. */
  text: string;
  /** Stands beside it while one chooses. */
  name?: string;
  value: SearchValue;
}

const DELAY_MS = 300;
const MOST = 4;

const sources: Record<SuggestionKind, (text: string) => Promise<Suggestion[]>> = {
  async billNo(text) {
    const looksLikeNumber = /[a-z]/i.test(text) && /\d/.test(text);
    if (!looksLikeNumber) return [];
    const billNo = text.toUpperCase();
    return [{ key: 'billNo', label: 'billno', text: billNo, value: { billNo } }];
  },
  async customer(text) {
    const found = await findCustomers(text, MOST);
    return found.map(({ id, userName = '' }) => ({
      key: `customer ${id}`,
      label: 'customer',
      text: userName,
      value: { customerId: id },
    }));
  },
  async provider(text) {
    if (!stores.commonStore.hasGeneralPermission(Generals.provider)) return [];
    const found = await ProviderQuery.getProviderItems(text, MOST);
    return found.map(({ id, name = '' }) => ({
      key: `provider ${id}`,
      label: 'provider',
      text: name,
      value: { providerId: id },
    }));
  },
  async tenantSpu(text) {
    const found = await GoodsSvc.fetchSPUGoodsItemsWithParams({ filterStr: text, limit: MOST });
    return found.map(({ tenantSpuId: id, code, name }) => ({
      key: `goods ${id}`,
      label: 'dress_code',
      text: code,
      name,
      value: { tenantSpuId: Number(id) },
    }));
  },
};

/** What the device knows that fits a text while it is typed. */
export class SuggestionStore {
  suggestions: Suggestion[] = [];
  private readonly lookups = new NewestRequest();
  private timer?: ReturnType<typeof setTimeout> = undefined;

  constructor(readonly kinds: readonly SuggestionKind[]) {
    makeAutoObservable<SuggestionStore, 'lookups' | 'timer'>(this, {
      suggestions: observableRef,
      kinds: false,
      lookups: false,
      timer: false,
    });
  }

  lookUp(text: string) {
    this.clear();
    const word = text.trim();
    if (word) this.timer = setTimeout(() => this.find(word), DELAY_MS);
  }

  clear() {
    clearTimeout(this.timer);
    this.lookups.drop();
    this.suggestions = [];
  }

  private find(word: string) {
    // A suggestion that can't be had isn't missed.
    const found = Promise.all(this.kinds.map((kind) => sources[kind](word).catch(() => [])));
    return this.lookups.apply(found, (lists) => {
      this.suggestions = lists.flat();
    });
  }
}
