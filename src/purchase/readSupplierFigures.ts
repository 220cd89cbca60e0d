import { Generals } from '../core/rights/Generals';
import { stores } from '../core/stores';
import { CustomerApiSvc } from '../customer/CustomerApiSvc';
import { askTwice } from '../net/askTwice';

/** What a supplier has with the shop. Who may not see that still needs to know what of this sum he has got already. */
export function readSupplierFigures(traderId: number, due: number) {
  const { shopId } = stores.commonStore;
  const who = { traderKind: 1, traderCap: 2, traderId, shopId };
  const seesBalance = stores.commonStore.hasGeneralPermission(Generals.providerBalance);
  const asked = seesBalance ? who : { ...who, due };
  return askTwice(() => CustomerApiSvc.fetchScoreAndBalance(asked));
}
