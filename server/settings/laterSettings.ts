import { isDecided, saveParam, tenantOf } from '../core/params';
import { ownerOfShop } from '../core/people/session';
import { rows } from '../core/records/db';

/** What came after the first shops were begun, and is switched on where nobody has decided. */
export const LATER_SETTINGS = {
  shop: {
    // Who brings goods back gets what he paid for them.
    rofa_return_price_mode: '1',
    // Customers take their tickets along on their phones.
    electronic_receipts_enabled: '1',
    show_chain_stock: '1',
  },
  unit: { enable_create_spu_from_gbcode: '1' },
  tenant: { rofa_tenlo_enabled: '1' },
};

/** Shops that were begun before have it, too. */
export function switchOnLaterSettings() {
  for (const { id: shopId, unitId } of rows<{ id: number; unitId: number }>(
    "SELECT id, unitId FROM rec WHERE kind = 'shop'",
  )) {
    const session = ownerOfShop({ unitId, shopId });
    const owners = { shop: shopId, unit: unitId, tenant: tenantOf(session) };
    for (const owner of ['shop', 'unit', 'tenant'] as const) {
      for (const [code, text] of Object.entries(LATER_SETTINGS[owner])) {
        if (isDecided(owner, owners[owner], code)) continue;
        saveParam(owner, owners[owner], code, text, session);
      }
    }
  }
}
