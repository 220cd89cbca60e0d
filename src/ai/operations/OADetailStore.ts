import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { stores } from '../../core/stores';
import { type Message, messageApi } from '../../message/messageApi';

/** Under which the server keeps what the operations assistant says. */
const BIZ_TYPE = '5000';

/** What the operations assistant has to say of some kinds, the newest first. */
export class OADetailStore extends ListBaseStore<Message> {
  private readonly seen = new Set<number>();

  constructor(readonly tagOneIn: string) {
    super();
  }

  override formData(): ListParams {
    return { tagOneIn: this.tagOneIn, bizType: BIZ_TYPE };
  }

  executeRequest(params: ListParams) {
    return messageApi.fetchMessageList(params);
  }

  /** What was shown is read. A message that the server didn't hear of is told again next time. */
  async markSeen() {
    const unread = this.dataSource.filter(({ id, unread }) => unread && !this.seen.has(id));
    for (const { id } of unread) {
      this.seen.add(id);
      await messageApi.updateUnreadMessageState({ msgIds: id }).catch(() => this.seen.delete(id));
    }
    if (unread.length) await stores.oaMsgStore.loadUnreadCount();
  }
}
