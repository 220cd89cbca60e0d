import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { plus } from '../../core/numbers/DecimalMath';
import { OperationsSvc } from './OperationsSvc';
import type { SuggestionHead } from './suggestionKinds';

declare module '../../core/stores' {
  interface Stores {
    unreadSuggestions: UnreadSuggestionsStore;
  }
}

interface UnreadKind {
  type: SuggestionHead;
  unReadCnt?: number;
}

/** How many of the operations assistant's messages nobody has looked at. */
export class UnreadSuggestionsStore {
  /** An entry for each kind of message. */
  kinds: UnreadKind[] = [];
  private readonly requests = new NewestRequest();

  constructor() {
    makeAutoObservable<UnreadSuggestionsStore, 'requests'>(this, {
      kinds: observableRef,
      requests: false,
    });
  }

  get count() {
    return plus(0, ...this.kinds.map(({ unReadCnt = 0 }) => unReadCnt));
  }

  /** Without an answer the former number stays. */
  async load() {
    await this.requests
      .apply(OperationsSvc.unreadCounts(), ({ data }) => {
        this.kinds = Object.entries(data ?? {}).flatMap(([type, kinds]) =>
          Object.values(kinds ?? {}).map((kind) => ({
            type: type as SuggestionHead,
            unReadCnt: kind?.unReadCnt,
          })),
        );
      })
      .catch(() => undefined);
  }

  endSession() {
    this.requests.drop();
    this.kinds = [];
  }
}
