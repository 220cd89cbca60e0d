import { navigationRef } from './navigationRef';

const HOMES = ['IndexScreen', 'FreeHomeScreen'];

/** Whether the first page is in front; a free account has another one than a shop. */
export const isAtHome = () => HOMES.includes(navigationRef.getCurrentRouteName() ?? '');
