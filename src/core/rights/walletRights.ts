import { Features } from './Features';
import { PermissionSvc } from './PermissionSvc';

/** What the user may do in the wallet, for the merchant service's pages. */
export function walletRights() {
  const { transactionRecord, withdraw, bankCard, transactionFlow, code, detail } = Features.wallet;
  const rights = { transactionRecord, withdraw, bankCard, transactionFlow, code, detail };
  return Object.fromEntries(
    Object.entries(rights).map(([name, right]) => [name, PermissionSvc.hasPermission(right)]),
  );
}
