const SERVICES = { sale: 'salesbill', recharge: 'viprecharge' };
const CODES = { alipay: '280000000000000001', wechat: '130000000000000001' };

export interface Payment {
  kind?: keyof typeof SERVICES;
  wallet?: keyof typeof CODES;
}

/** The customer of a saved bill pays with his phone: at the second look the money is there. */
export function payByScan(
  ask: (apiKey: string, form: { billId: number; payCode?: string }) => unknown,
  billId: number,
  { kind = 'sale', wallet = 'wechat' }: Payment = {},
) {
  const service = `vx-rofa-${SERVICES[kind]}`;
  ask(`${service}-launchMisOnlinePay`, { billId, payCode: CODES[wallet] });
  for (const _look of [1, 2]) ask(`${service}-checkMisPayFlag`, { billId });
  return billId;
}
