import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';

const { charge, chargeAdd } = Features.customer;

/** Two rights let somebody top up a customer from his page or a sale: this is the one to ask for. */
export const rechargeRight = () => (PermissionSvc.hasPermission(charge) ? charge : chargeAdd);
