import type { UserStore } from '../net/UserStore';
import type { CommonStore } from './CommonStore';

/** The long-lived stores. The shell fills this object once, when the code loads. */
export interface Stores {
  commonStore: CommonStore;
  userStore: UserStore;
}

export const stores = {} as Stores;
