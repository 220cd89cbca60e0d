/*
 * Loads the messages with the tags of the message centre and marks them read, both on the server
 * and in the rows on show.
 */
import { runInAction } from 'mobx';
import type { ListParams } from '../../components/list/ListBaseStore';
import { stores } from '../../core/stores';
import { MESSAGE_CENTRE_TAGS, type Message, messageApi } from '../messageApi';
import { CentreListStore } from './CentreListStore';

/** What came for the user to read, the newest first. */
export class MessageListStore extends CentreListStore<Message> {
  executeRequest(params: ListParams) {
    return messageApi.fetchMessageList({ ...params, tagOneIn: MESSAGE_CENTRE_TAGS.join() });
  }

  /** The row shows it at once, whatever the server says. */
  async markRead({ id }: Message) {
    this.showAsRead((message) => message.id === id);
    await stores.messageCenterStore.updateUnreadMessageState(id);
  }

  async markAllRead() {
    // Without an id the call is for all messages. The rows wait for its success here, so a failure
    // leaves them unread.
    await stores.messageCenterStore.updateUnreadMessageState();
    this.showAsRead(() => true);
  }

  private showAsRead(isMeant: (message: Message) => boolean) {
    runInAction(() => {
      for (const [key, message] of this.rowsByKey) {
        // A new object replaces the message under its old key, so the order stays and the loop
        // meets no added entries.
        if (message.unread && isMeant(message)) this.rowsByKey.set(key, { ...message, unread: 0 });
      }
    });
  }
}
