/**
 * By these names screens tell each other that a customer, a supplier or their money has changed. They
 * travel on the device's event emitter; a customer's or supplier's event brings its new row, if any.
 */
export const PartyChangeEvents = {
  customerDidChanged: 'customerDidChanged',
  supplierDidChanged: 'supplierDidChanged',
  supplierPayBillDidChanged: 'supplierPayBillDidChanged',
  rechargeBillDidChanged: 'rechargeBillDidChanged',
  receiveBillDidChanged: 'receiveBillDidChanged',
} as const;
