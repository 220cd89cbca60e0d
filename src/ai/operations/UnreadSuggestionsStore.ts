import { makeAutoObservable } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { plus } from '../../core/numbers/DecimalMath';
import { OperationsSvc } from './OperationsSvc';

declare module '../../core/stores' {
  interface Stores {
    unreadSuggestions: UnreadSuggestionsStore;
  }
}

/** How many of the operations assistant's messages nobody has looked at. */
export class UnreadSuggestionsStore {
  count = 0;
  private readonly requests = new NewestRequest();

  constructor() {
    makeAutoObservable<UnreadSuggestionsStore, 'requests'>(this, { requests: false });
  }

  /** Without an answer the former number stays. */
  async load() {
    await this.requests
      .apply(OperationsSvc.unreadCounts(), ({ data }) => {
        const kinds = Object.values(data ?? {}).flatMap((group) => Object.values(group ?? {}));
        this.count = plus(0, ...kinds.map((kind) => kind?.unReadCnt ?? 0));
      })
      .catch(() => undefined);
  }

  endSession() {
    this.requests.drop();
    this.count = 0;
  }
}
