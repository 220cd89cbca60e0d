import { stores } from '../stores';
import { Features } from './Features';

/** Whether the user takes something off what is due, such as its small change, by hand. */
export const mayWipeChangeOff = () =>
  stores.commonStore.hasPermission(Features.sale.wipeZero) &&
  !stores.commonStore.roleForbidModifyFavorMoney;
