import { makeAutoObservable } from 'mobx';
import { loadForSession } from '../core/loadForSession';
import { messageApi, SUM_TAG_ONES } from './messageApi';

declare module '../core/stores' {
  interface Stores {
    messageCenterStore: MessageCenterStore;
  }
}

/** How much the user has still to read. */
export class MessageCenterStore {
  unreadMessageCount = 0;
  private newestRequest = 0;

  constructor() {
    makeAutoObservable<MessageCenterStore, 'newestRequest'>(this, { newestRequest: false });
  }

  async syncUnreadMessageCount() {
    this.newestRequest += 1;
    const request = this.newestRequest;
    const answer = messageApi.fetchUnreadMessageCount({ tagOneIn: SUM_TAG_ONES.join() });
    await loadForSession(answer, ({ data }) => {
      if (request === this.newestRequest) this.unreadMessageCount = data?.val ?? 0;
    });
  }

  endSession() {
    this.unreadMessageCount = 0;
  }
}
