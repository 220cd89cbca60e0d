import { stores } from '../core/stores';

/** Where the user finds customers and suppliers: on the newer page once he has changed over. */
export const partyPage = () =>
  stores.commonStore.userParams.rofa_new_cust_front === '1'
    ? 'CustomerIndexV2Screen'
    : 'CustomerIndexScreen';
