import { runInAction } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { stores } from '../../core/stores';
import { type Message, messageApi, SUM_TAG_ONES } from '../messageApi';

/** What came for the user to read, the newest first. */
export class MessageListStore extends ListBaseStore<Message> {
  executeRequest(params: ListParams) {
    return messageApi.fetchMessageList({ ...params, tagOneIn: SUM_TAG_ONES.join() });
  }

  /** One message, or all of them. */
  async markRead(id?: number) {
    await stores.messageCenterStore.updateUnreadMessageState(id);
    runInAction(() => {
      for (const [key, message] of this.datas) {
        if (!id || message.id === id) this.datas.set(key, { ...message, unread: 0 });
      }
    });
  }
}
