import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { stores } from '../../core/stores';
import { type Message, messageApi } from '../../message/messageApi';
import { pushMessageCenter, SUGGESTION } from '../../message/pushMessageCenter';

/** What the operations assistant has to say of some kinds, the newest first. */
export class SuggestionFeedStore extends ListBaseStore<Message> {
  private readonly seen = new Set<number>();

  constructor(readonly tagOneIn: string) {
    super();
  }

  override formData(): ListParams {
    return { tagOneIn: this.tagOneIn, bizType: SUGGESTION };
  }

  executeRequest(params: ListParams) {
    return messageApi.fetchMessageList(params);
  }

  /** Shows what comes while the list is open; gives back what ends it. */
  follow() {
    const load = () => this.reload().catch(() => undefined);
    const pushed = pushMessageCenter.addObserver(load, SUGGESTION);
    return () => pushMessageCenter.removeObserver(pushed);
  }

  /** What was shown is read. Messages that the server didn't hear of are told again next time. */
  async markSeen() {
    const unread = this.dataSource.filter(({ id, unread }) => unread && !this.seen.has(id));
    if (!unread.length) return;
    const ids = unread.map(({ id }) => id);
    for (const id of ids) this.seen.add(id);
    await messageApi.markRead(ids).catch(() => {
      for (const id of ids) this.seen.delete(id);
    });
    await stores.unreadSuggestions.load();
  }
}
