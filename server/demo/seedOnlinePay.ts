/*
 * Sets up a unit that takes online payments: its application, a passed merchant for the first
 * shop, an invalid merchant without shops, and three withdrawals from that shop's wallet. The
 * owner, card and address constants feed both the application and the merchants, so that the
 * records agree. The withdrawals are written only if the wallet can cover them, and those that did
 * not fail are booked against it. Another unit can instead be given an empty pay channel.
 */
import { FlagCode } from '../../src/finance/onlinePay/FlagCode';
import { sum } from '../core/records/amounts';
import { total } from '../core/records/ledger';
import { nextBillNo } from '../core/records/nextBillNo';
import { dateText, insert, type Rec, saveSetting } from '../core/records/record';
import { bookWithdrawal, WithdrawalState, walletOf } from '../finance/wallet';
import type { Unit } from './seedUnit';

const DAY_MS = 24 * 60 * 60_000;

/**
 * Change the owner or the card here and not in a single record: the application and the merchants
 * repeat them under different field names, and the withdrawals copy the card.
 */
const OWNER = { name: '李木子', id: '330100199001010017', phone: '13800000001' };
const CARD = { bankName: '招商银行', bankAccountNo: '6225880000001234' };
const PLACE = { provCode: '330000', cityCode: '330100', areaCode: '330106' };
const ADDRESS = '人民路168号';

/** Drawn pictures stand for the photos, each in another colour. */
const photo = (index: number) =>
  `goods-bag-${['b98d62', '8a9a5b', '5b7a9a', '9a5b7a', '7a5b9a'][index]}`;

/** One in each state: how many days ago, how much, and what became of it. */
const WITHDRAWN = [
  [9, 60, WithdrawalState.DONE],
  [4, 80, WithdrawalState.FAILED],
  [0, 40, WithdrawalState.UNDER_WAY],
];

/** The bank has accepted the unit; one merchant collects for its first shop, another one is no longer valid. */
export function makeOnlinePay({ session, shops }: Unit) {
  // The pictures use indexes 0 to 4, which is the whole list of colours. A higher index would give
  // a name ending in "undefined".
  insert(
    'payApplication',
    {
      status: 5,
      mchName: '杭州木子服饰有限公司',
      licenceNo: '91330100MA2ABCDE1X',
      ...PLACE,
      licenceNoValidity: '2039-05-31',
      contact: OWNER.name,
      commTel: OWNER.phone,
      identityNo: OWNER.id,
      identityNoValidity: '2038-03-12',
      addr: ADDRESS,
      settleAcct: CARD.bankAccountNo,
      settleAcctName: OWNER.name,
      isCiticAcct: false,
      settleBankAllName: '招商银行西湖区支行',
      settleBankCode: '108330106001',
      identityFront: photo(0),
      identityBack: photo(1),
      licence: photo(2),
      shopFront: photo(3),
      shopInside: photo(4),
      bankCard: 'goods-bag-b9b362',
    },
    session,
  );
  // The same facts as in the application, in the merchant's own fields and formats: the identity
  // card's validity is 20380312 here and 2038-03-12 there.
  const subMchData = {
    mchName: '木子服饰',
    ownerName: OWNER.name,
    ownerPhone: OWNER.phone,
    ownerIdCard: OWNER.id,
    ownerIdCardValid: '20380312',
    ownerIdCardFront: photo(0),
    ownerIdCardBack: photo(1),
    shopAppearDoc: photo(3),
    shopInsideDoc: photo(4),
    subMchAddress: `浙江省杭州市西湖区${ADDRESS}`,
    ...PLACE,
    addrDetail: ADDRESS,
    bankDocId: 'goods-bag-b9b362',
    ...CARD,
  };
  const [first] = shops;
  const complete = { stepCapability: 7, subMchData };
  insert('merchant', { ...complete, state: FlagCode.Passed, shopIds: [first.id] }, session);
  // Only the name differs from the valid merchant. The state, the empty shop list and the reason
  // are set on the record around this data.
  const old = { ...subMchData, mchName: '木子服饰（旧）' };
  const reason = '身份证已过期，请更新资料';
  insert(
    'merchant',
    { ...complete, subMchData: old, state: FlagCode.Invalid, shopIds: [], reason },
    session,
  );
  const wallet = walletOf(first.id, session) as Rec<'account'>;
  const withdrawn = WITHDRAWN.map(([, money]) => money);
  // The balance must cover all three, 60 + 80 + 40 = 180, although the failed 80 is not booked.
  // With less, no withdrawal is written, while the application and merchants stay.
  if (total('account', wallet.id) < sum(withdrawn)) return;
  // The bank asks for a new signature before the next one.
  for (const [daysAgo, money, state] of WITHDRAWN) {
    const proDate = dateText(new Date(Date.now() - daysAgo * DAY_MS));
    const billNo = nextBillNo('TX', proDate, session);
    const times = { createdDate: `${proDate} 09:30:00`, updatedDate: `${proDate} 09:31:00` };
    const bill = insert(
      'withdrawal',
      { billNo, proDate, money, state, accountId: wallet.id, ...CARD, ...times },
      session,
    );
    // Of the three, 60 and 40 are booked. The one still under way counts as taken out already, and
    // the failed one leaves the wallet as it was.
    if (state !== WithdrawalState.FAILED) bookWithdrawal(bill);
  }
}

/** Such a unit is invited to open it. */
export const leaveWithoutOnlinePay = ({ session }: Unit) =>
  saveSetting('payChannel')({ type: '' }, session);
