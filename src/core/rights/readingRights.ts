import { Features } from './Features';

const { sale, saleOrder, purchase, purchaseOrder, customer, vip, provider, accounts } = Features;

const all = (...areas: Record<string, string>[]) => areas.flatMap((area) => Object.values(area));

const sales = [
  ...all(sale, saleOrder),
  customer.query,
  customer.balanceNote,
  customer.receiveMoney,
  accounts.query,
];
const purchases = [...all(purchase, purchaseOrder, provider), accounts.query];

const recharges = [
  customer.charge,
  customer.chargeAdd,
  customer.chargeCheck,
  customer.chargeEdit,
  customer.chargeCancel,
  customer.balanceNote,
  accounts.query,
];

/** Bills stand on the pages of several rights: each of these is enough to read those of a kind. */
export const readingRights = {
  sale: sales,
  order: sales,
  purchase: purchases,
  purchaseOrder: purchases,
  recharge: recharges,
  svipBill: [...recharges, vip.svip_record_disable],
  supplierPayment: [...all(provider), accounts.query],
};
