import { makeAutoObservable } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { OperationsSvc } from './OperationsSvc';
import { SuggestionHead } from './suggestionKinds';

interface FeedEntry {
  type: SuggestionHead;
  unReadCnt?: number;
}

/** Which head of the feed is open, and what there is to read under each. */
export class SuggestionHeadsStore {
  unread: FeedEntry[] = [];
  private readonly requests = new NewestRequest();

  constructor(public openHead: SuggestionHead = SuggestionHead.ALL) {
    makeAutoObservable<SuggestionHeadsStore, 'requests'>(this, { requests: false });
  }

  open(head: SuggestionHead) {
    this.openHead = head;
  }

  load() {
    return this.requests.apply(OperationsSvc.unreadCounts(), ({ data }) => {
      this.unread = Object.entries(data ?? {}).flatMap(([type, kinds]) =>
        Object.values(kinds ?? {}).map((kind) => ({
          type: type as SuggestionHead,
          unReadCnt: kind?.unReadCnt,
        })),
      );
    });
  }
}
