import { expect, test } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import type { SaleFormPayWay } from '../saleForm';
import { cancelQuestion, type PaidBill } from './cancelQuestion';

const STORED = 16;

const paid = (accountId: string, money: number, more: Partial<SaleFormPayWay> = {}) => ({
  typeId: 1,
  tallyType: 1,
  payFlag: 1,
  money,
  vxCaption: { accountId },
  ...more,
});
const scan = { typeId: 16384, tallyType: 2 };

test.each<[string, PaidBill, boolean, string[]]>([
  ['an order with its deposit', { payways: [paid('现金', 918)] }, false, ['退还现金 ¥918.00']],
  [
    'a sale that gave change to somebody unknown',
    { payways: [paid('现金', 220), paid('银行卡', 50)], balance: 20 },
    false,
    ['退还现金 ¥200.00', '退还银行卡 ¥50.00'],
  ],
  [
    'a sale of which a customer keeps what he paid too much',
    { payways: [paid('现金', 220), paid('', 50, { typeId: STORED })], balance: 20, compId: 5 },
    false,
    ['退还现金 ¥220.00', '退还储值支付 ¥50.00'],
  ],
  [
    'a sale whose parcel is ordered',
    { payways: [paid('现金', 20)], logisNo: 'SF7001' },
    false,
    ['退还现金 ¥20.00', '快递 SF7001 不会随单据取消'],
  ],
  [
    "a sale paid to the shop's own WeChat",
    { payways: [paid('微信', 990, { typeId: 256 })] },
    false,
    ['退还微信 ¥990.00', '请自己转给顾客 ¥990.00'],
  ],
  [
    'goods that were fetched of an order',
    { payways: [paid('现金', 20)], prepaid: 100 },
    false,
    ['退还现金 ¥20.00', '定金 ¥100.00 恢复，可再用于订单'],
  ],
  ['a refund', { payways: [paid('现金', -50)], balance: 0 }, false, ['收回现金 ¥50.00']],
  ['a purchase', { payways: [paid('现金', 70)], balance: 5 }, true, ['收回现金 ¥70.00']],
  [
    'a sale whose scan payment never came',
    { payways: [paid('扫码收款', 9, { ...scan, payFlag: 0 })] },
    false,
    [],
  ],
])('the question before %s is cancelled names the money', (_name, bill, isPurchase, lines) => {
  stores.commonStore = new CommonStore();
  const [, ...money] = cancelQuestion('isSureCancelBill', bill, isPurchase).split('\n');
  expect(money).toEqual(lines);
});
