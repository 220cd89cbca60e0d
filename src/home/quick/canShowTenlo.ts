import { stores } from '../../core/stores';

/** The business assistant is for the owner of a shop that has it. */
export const canShowTenlo = () =>
  stores.userStore.isBoss() && stores.commonStore.tenantParams.rofa_tenlo_enabled === '1';
