import { makeAutoObservable } from 'mobx';
import { loadInBackground } from '../core/loading/loadAgain';
import { NewestRequest } from '../core/loading/NewestRequest';
import { MESSAGE_CENTRE_TAGS, messageApi } from './messageApi';

declare module '../core/stores' {
  interface Stores {
    messageCenterStore: MessageCenterStore;
  }
}

/** How much the user has still to read. */
export class MessageCenterStore {
  unreadMessageCount = 0;
  private readonly requests = new NewestRequest();

  constructor() {
    makeAutoObservable<MessageCenterStore, 'requests'>(this, { requests: false });
  }

  async syncUnreadMessageCount() {
    const answer = messageApi.fetchUnreadMessageCount({ tagOneIn: MESSAGE_CENTRE_TAGS.join() });
    await this.requests.apply(answer, ({ data }) => {
      this.unreadMessageCount = data?.val ?? 0;
    });
  }

  /** Marks one message as read, or all that the centre lists: others are read elsewhere. */
  async updateUnreadMessageState(msgIds?: number) {
    const listed = { tagOneIn: MESSAGE_CENTRE_TAGS.join() };
    await messageApi.updateUnreadMessageState(msgIds ? { msgIds } : listed);
    await loadInBackground(() => this.syncUnreadMessageCount());
  }

  endSession() {
    this.requests.drop();
    this.unreadMessageCount = 0;
  }
}
