/*
 * Books a shop's side income and running costs by sending one save call per entry of a monthly
 * table, over twelve steps of 30 days back. The extra category has to exist before its two bills
 * are booked, and is disabled only after them. The last bill is saved and then deleted by its
 * returned id.
 */
import { PayTypes } from '../../src/bill/PayTypes';
import { DictType } from '../../src/db/DictType';
import { type Rec, records } from '../core/records/record';
import type { Till } from './till';

const MONTHS = 12;
const DAYS = 30;

/** What a shop pays and takes in beside its trade: each month with a little more or less. */
const MONTHLY = [
  { kind: 'Exp', catId: 'out1', money: 15000, account: '银行卡', rem: '人民路店月租', day: 4 },
  { kind: 'Exp', catId: 'out3', money: 21600, account: '银行卡', rem: '店员工资', day: 9 },
  { kind: 'Exp', catId: 'out2', money: 583.4, account: '微信', rem: '', day: 12 },
  { kind: 'Exp', catId: 'out5', money: 120, account: '现金', rem: '空调清洗', day: 17 },
  { kind: 'In', catId: 'in2', money: 46.5, account: '现金', rem: '纸箱', day: 15 },
  { kind: 'In', catId: 'in1', money: 1800, account: '支付宝', rem: '仓库转租', day: 4 },
];

/** A year of income and expenses, one of them voided, some of a category that is no longer in use. */
export function seedCashBook(
  shop: Rec<'shop'>,
  { owner, send, head, accounts }: Pick<Till, 'owner' | 'send' | 'head' | 'accounts'>,
) {
  function book(line: Omit<(typeof MONTHLY)[0], 'day'>, daysAgo: number, docId = '') {
    const { kind, catId, money, rem } = line;
    // An account name that is missing from accounts throws on the next line, where chanId is read.
    const account = accounts.find(({ name }) => name === line.account) as Rec<'account'>;
    const typeId = PayTypes[account.chanId];
    return send(shop, `vx-rofa-fin${kind}Bill-saveBill`, {
      main: { ...head(shop, daysAgo, 10), rem, docId },
      details: [{ catId, money }],
      payways: [{ typeId, accountId: account.id, money, payFlag: 1, tallyType: 1 }],
    });
  }

  const advertising = { typeId: DictType.expense, codeName: '广告费' };
  const { val: id } = send(shop, 'vx-config-save-dict', advertising);
  const [{ bizCode }] = records('sc_dict', { id }, owner);
  for (let month = 0; month < MONTHS; month += 1) {
    for (const { day, ...line } of MONTHLY) {
      // The factor runs from 96 to 104 percent and depends only on month and day, so reruns give
      // equal sums. For the wages in month 0, 9 % 9 is 0, giving 21600 * 96 / 100 = 20736.
      const money = Math.round(line.money * (100 + ((month * 7 + day) % 9) - 4)) / 100;
      const isRent = line.catId === 'out1';
      const paid = { ...line, money: isRent ? line.money : money };
      // Month 0 is the latest, so the rent bills 4 and 34 days back carry the tickets.
      book(paid, month * DAYS + day, isRent && month < 2 ? 'ticket-11,ticket-12' : '');
    }
  }
  const leaflets = { kind: 'Exp', catId: bizCode, money: 460, account: '现金', rem: '开业传单' };
  for (const daysAgo of [200, 320]) book(leaflets, daysAgo);
  send(shop, 'vx-config-disable-dict', { id });
  const twice = book({ ...MONTHLY[2], rem: '重复录入' }, 2);
  send(shop, 'vx-rofa-finExpBill-deleteBill', { id: twice.val });
}
