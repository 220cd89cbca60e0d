/*
 * Holds the chosen head and the unread counts, which load() replaces as a whole with each answer
 * it applies.
 */
import { makeAutoObservable } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { MessageMainType } from '../../message/suggestionKinds';
import { OperationsSvc } from './OperationsSvc';

interface FeedEntry {
  type: MessageMainType;
  unReadCnt?: number;
}

/** Which head of the feed is open, and what there is to read under each. */
export class OAStore {
  dataSource: FeedEntry[] = [];
  private readonly requests = new NewestRequest();

  constructor(public currSelMainType: MessageMainType = MessageMainType.ALL) {
    // The request helper is kept out of MobX, as nothing on screen depends on it.
    makeAutoObservable<OAStore, 'requests'>(this, { requests: false });
  }

  setCurrSelMainType(mainType: MessageMainType) {
    this.currSelMainType = mainType;
  }

  load() {
    return this.requests.apply(OperationsSvc.unreadCounts(), ({ data }) => {
      // Each kind becomes an entry of its own and its name is dropped: a head with kinds of 2 and
      // 1 unread gives two entries, not one of 3. An answer of null empties the list.
      this.dataSource = Object.entries(data ?? {}).flatMap(([type, kinds]) =>
        Object.values(kinds ?? {}).map((kind) => ({
          type: type as MessageMainType,
          unReadCnt: kind?.unReadCnt,
        })),
      );
    });
  }
}
