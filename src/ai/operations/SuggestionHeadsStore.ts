import { makeAutoObservable } from 'mobx';
import { stores } from '../../core/stores';
import { SuggestionHead } from './suggestionKinds';

/** Which head of the feed is open, and what there is to read under each. */
export class SuggestionHeadsStore {
  constructor(public openHead: SuggestionHead = SuggestionHead.ALL) {
    makeAutoObservable(this);
  }

  get unread() {
    return stores.unreadSuggestions.kinds;
  }

  open(head: SuggestionHead) {
    this.openHead = head;
  }
}
