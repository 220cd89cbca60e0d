import { dateText } from '../server/core/records/record';
import { logIn } from '../server/testShop';

/** Sells a shirt for 100 at another till to a new customer, and gives the number of the bill. */
export function sellElsewhere(userName = '李静', mobile = '13711112222') {
  const till = logIn();
  const { shopId } = till.record;
  const [shirt] = till.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = shirt;
  const [account] = till.ask('vx-fin-acct-list-by-tenantReal', { shopId }).rows;
  const { val: compId } = till.ask('vx-mdm-saveCustomer', {
    userName,
    mobile,
  });
  const { val: id } = till.ask('vx-rofa-saveBill', {
    isPend: 0,
    main: {
      hashKey: `elsewhere ${Date.now()}`,
      shopId,
      compId,
      proDate: dateText(),
      totalNum: 1,
      totalMoney: 100,
    },
    details: [{ tenantSpuId, colorId, sizeId, num: 1, price: 100, realPrice: 100, money: 100 }],
    payways: [{ typeId: 1, accountId: account.id, money: 100, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
  });
  return till.ask('vx-rofa-sales-bill-list', { ids: id }).rows[0].billNo as string;
}
