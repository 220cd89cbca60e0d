import { CommonStore } from '../core/CommonStore';
import { stores } from '../core/stores';
import { UserStore } from '../net/UserStore';

// The gallery runs without the application around it, but its components ask these two.
stores.commonStore ??= new CommonStore();
stores.userStore ??= new UserStore();
