import { action, makeObservable, observable } from 'mobx';
import { ListBaseStore } from './ListBaseStore';

/** A list above which somebody types what he looks for. */
// biome-ignore lint/suspicious/noExplicitAny: rows are server records, known to the subclass
export abstract class SearchedListStore<Row = any, Shown = Row> extends ListBaseStore<Row, Shown> {
  searchToken = '';

  constructor() {
    super();
    makeObservable(this, { searchToken: observable, setSearchToken: action });
  }

  setSearchToken(text: string) {
    this.searchToken = text;
  }
}
