import { beforeAll, expect, test, vi } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { updateLanguage } from '../../core/texts/i18n';
import type { LoginRecord } from '../../net/LoginRecord';
import { UserStore } from '../../net/UserStore';
import { BillSubType } from '../BillSubType';
import { BillResult } from '../editor/BillResult';
import { miniProgramCard } from './miniProgramCard';
import { type SavedBillType, successStoreOf } from './successStoreOf';

beforeAll(() => {
  stores.commonStore = new CommonStore();
  stores.userStore = new UserStore();
  stores.userStore.user = { uniCode: 'D1', unitId: 7 } as LoginRecord;
});

const saved = (fields: object) => Object.assign(new BillResult(), fields);

test.each<[string, SavedBillType, object, string]>([
  [
    'a sale',
    'sale',
    { billNo: 'XS1', totalNum: 2, totalMoney: 138, totalSum: 100, payway: '现金 100', change: 62 },
    '销售成功|数量 2|应收 ¥138.00|实收 ¥100.00|找零 ¥62.00|单据编号 XS1|客户 无客户|支付方式 现金 100|营业日期 ',
  ],
  [
    'a sale that earned points, for which nobody pays now',
    'sale',
    { billNo: 'XS1', totalNum: 1, customer: '何芳', customerID: 5, score: '120' },
    '销售成功|数量 1|应收 ¥0.00|实收 ¥0.00|单据编号 XS1|客户 何芳|积分 120|营业日期 ',
  ],
  [
    'an exchange',
    'sale',
    { billNo: 'XS1', totalNum: 0, salesNum: 2, backNum: -2 },
    '换货成功|销售数量 2|退货数量 2|应收 ¥0.00|实收 ¥0.00|单据编号 XS1|客户 无客户|营业日期 ',
  ],
  [
    'a debt of which a part was paid',
    'receipt',
    { billNo: 'SK1', customer: '何芳', payway: '现金 20', owed: 3.4 },
    '收款成功|单据编号 SK1|客户 何芳|支付方式 现金 20|剩余欠款 ¥3.40|营业日期 ',
  ],
  [
    'a debt whose rest was let off',
    'receipt',
    { billNo: 'SK2', customer: '何芳', payway: '现金 300', favorMoney: 99, owed: 0 },
    '收款成功|单据编号 SK2|客户 何芳|支付方式 现金 300|抹零 ¥99.00|剩余欠款 ¥0.00|营业日期 ',
  ],
  [
    'a recharge, after which he has more',
    'recharge',
    { billNo: 'CZ1', customer: '何芳', payway: '现金 50', balance: '本金¥50.00/赠送¥5.00' },
    '充值成功|单据编号 CZ1|客户 何芳|支付方式 现金 50|余额 本金¥50.00/赠送¥5.00|营业日期 ',
  ],
  [
    'gift money that is taken back alone',
    'recharge',
    {
      billNo: 'CZ2',
      customer: '何芳',
      totalMoney: 0,
      totalSum: -5,
      balance: '本金¥0.00/赠送¥0.00',
    },
    '退款成功|单据编号 CZ2|客户 何芳|支付方式 |余额 本金¥0.00/赠送¥0.00|营业日期 ',
  ],
  [
    'a supplier who gets a part of what the shop owes him',
    'pay',
    { billNo: 'FK1', customer: '锦绣服饰', payway: '现金 100', owed: 5.9, date: '2026-12-22' },
    '付款成功|单据编号 FK1|供应商 锦绣服饰|支付方式 现金 100|剩余欠款 ¥5.90|营业日期 2026-12-22',
  ],
  [
    'a supplier who gets more than that',
    'pay',
    { billNo: 'FK1', customer: '锦绣服饰', payway: '现金 100', balance: '¥4.10', owed: 0 },
    '付款成功|单据编号 FK1|供应商 锦绣服饰|支付方式 现金 100|预付款 ¥4.10|剩余欠款 ¥0.00|营业日期 ',
  ],
  [
    'what the user may not see stays hidden',
    'purchase',
    { isReturn: true, totalMoney: '***', totalSum: '***', payway: '***', customer: '***' },
    '进货退货成功|数量 0|应收 ***|实收 ***|单据编号 |供应商 ***|支付方式 ***|营业日期 ',
  ],
  [
    'a transfer without prices',
    'transfers',
    { billNo: 1024, totalNum: 3, transfersOutName: '一店', transfersInName: '二店' },
    '已发出，待对方入库|单号 1024|调出店铺 一店|调入店铺 二店|调拨数量 3',
  ],
  [
    'a transfer with prices',
    'transfers',
    { totalNum: 3, totalSum: 90 },
    '已发出，待对方入库|单号 |调出店铺 |调入店铺 |调拨数量 3|调拨金额 ¥90.00',
  ],
  [
    'goods that another business is asked for',
    'transfers',
    {
      billNo: 'LY1',
      isOrder: true,
      totalNum: 3,
      transfersOutName: '一店',
      transfersInName: '二店',
    },
    '要货成功|单号 LY1|发货门店 一店|要货数量 3',
  ],
  [
    'a times card whose particulars are missing',
    'time_card',
    { billNo: 'CK1', customer: '何芳', date: '2026-12-22 10:00:00' },
    '消费成功|单据编号 CK1|客户 何芳|次卡 |消费次数 |营业日期 2026-12-22',
  ],
])('%s', (_case, type, fields, shown) => {
  const { title, dataSource } = successStoreOf(type, BillSubType.TIMES_CARD_USE, saved(fields));
  const rows = [...dataSource.totalItems, ...dataSource.keyItems, ...dataSource.items];
  expect([title, ...rows.map((row) => `${row.title} ${row.value}`)].join('|')).toBe(shown);
});

test('the next payment to a supplier starts afresh', () => {
  const payStore = { id: 5 as number | null, didLoadRows: vi.fn(), setupRows: vi.fn() };
  const { didLoadRows } = payStore;
  const store = successStoreOf('pay', undefined, saved({}));
  store.willGoBackToBillingHandler?.({});
  store.willGoBackToBillingHandler?.({ payStore });
  store.willGoBackToBillingHandler?.({ payStore });
  expect(payStore.id).toBeNull();
  expect(payStore.setupRows).toHaveBeenCalledOnce();
  payStore.didLoadRows();
  expect(didLoadRows).not.toHaveBeenCalled();
});

test.each([
  [{ updatedDate: '2026-12-22 09:30:00', vxCaption: { compId: '何芳' } }, '客户:何芳 2026-12-22'],
  [{ proDate: '2026-12-20', vxCaption: {} }, '2026-12-20'],
  [{ vxCaption: {} }, ''],
])('a sale is shared with who bought and when, if known', (fields, end) => {
  const main = {
    id: 9,
    billNo: 'XS9',
    ...fields,
    vxCaption: { shopId: '一店', ...fields.vxCaption },
  };
  expect(miniProgramCard(main, 'gh')).toMatchObject({
    title: `一店的销售单 单号:XS9 ${end}`,
    path: 'pages/eTicketDetail/landscapeModel?sn=D1&epid=7&pk=9&type=1',
  });
});

test('a part of a metre stands there with the same mark as the money beside it', async () => {
  await updateLanguage('es');
  const { dataSource } = successStoreOf(
    'sale',
    undefined,
    saved({ totalNum: 2.75, totalMoney: 43.06 }),
  );
  expect(dataSource.totalItems?.slice(0, 2).map(({ value }) => value)).toEqual([
    '2,75',
    '43,06\u00a0¥',
  ]);
  await updateLanguage('zh-Hans-CN');
});
