/*
 * Handles recharges with their gifts, collections from customers, payments to suppliers, and
 * income and expenses. `paySupplier` and `saveCash` reshape their differing forms into one bill
 * with `main`, `payways` and the like, which `saveBill` stores; recharges go there directly.
 * Collections are kept as sales and told apart by `srcType`, so their list and cancelling narrow
 * the general methods for sales.
 */
import { BillRecordType } from '../../src/bill/BillRecordType';
import { Features } from '../../src/core/Features';
import { amount } from '../amounts';
import { cancel, saveBill } from '../bill';
import { type Bill, type BillKind, KINDS } from '../billKinds';
import { accountSums, billList, hidesMoney, listSales, scanPaySums, seenBill } from '../billList';
import { balancesOf } from '../billMoney';
import { once } from '../once';
import { get, records, saveRecord, update } from '../record';
import { addOrEdit, allow, need } from '../rights';
import { fullBill } from '../saleBill';
import { type Form, type Handler, refuse, type Session } from '../session';

const { customer, inExp } = Features;

/** What the shop's rule adds to a recharge: the gift of the highest step that is reached. */
function rechargeGift(money: number, session: Session) {
  // If several rules are in force, the last one counts. With steps of 100 giving 10 and 500 giving
  // 80, a recharge of 600 gets 80, one of 300 gets 10 and one of 50 gets nothing; gifts of lower
  // steps don't add up.
  const rule = records('rechargeRule', { flag: 1 }, session).at(-1);
  const step = ((rule?.rules ?? []) as Form[])
    .filter(({ money: from }) => Number(from) <= money)
    .sort((a, b) => Number(a.money) - Number(b.money))
    .at(-1);
  return step && rule ? { id: rule.id, cashMoney: Number(step.giftMoney) } : undefined;
}

/**
 * Tells the gift for an amount and stores nothing; `flag` 0 means that no step is reached.
 */
const previewRecharge: Handler = ({ main }, session) => {
  const gift = rechargeGift(amount(main?.rechargeMoney), session);
  return gift ? { flag: 1, ...gift } : { flag: 0 };
};

const full =
  (kind: BillKind): Handler =>
  ({ id }, session) =>
    fullBill(seenBill(kind, id, session), session);

/** A payment to a supplier comes as one flat record with a single account. */
const paySupplier: Handler = (form, session) => {
  const { accountId, payMoney, payCap, hashKey, ...main } = form;
  const money = amount(payMoney);
  // `payCap` serves as the type of payment, with 1 when it is missing or 0. The one payway carries
  // the whole amount.
  const payway = { typeId: Number(payCap) || 1, accountId, money, payFlag: 1, tallyType: 1 };
  const bill = {
    isPend: 0,
    main,
    hashKey,
    details: [],
    payways: [payway],
    fin: { balance: money },
  };
  const saved = saveBill('supplierPayment')(bill, session) as Form;
  // The balances are read after the save, so that they include this payment.
  return { ...saved, ...balancesOf(Number(main.compId), session) };
};

/** Income and expenses come with their money by category. */
const saveCash = (kind: 'income' | 'expense'): Handler => {
  const save = saveBill(kind);
  return (form, session) => {
    const { main = {}, details = [], payways = [], accountId } = form;
    // Lines of 30 and 20 make 50. If the form names no payways, a single one is made for this sum,
    // on the account given in the form or else in `main`.
    const money = details.reduce((sum: number, line: Form) => sum + amount(line.money), 0);
    const ways = payways.length
      ? payways
      : [{ typeId: 1, accountId: accountId ?? main.accountId, money, payFlag: 1, tallyType: 1 }];
    // The bill's head takes the category of its first line.
    const catId = details[0]?.catId ?? main.catId;
    // Its lines are categories, not goods.
    const { details: _lines, ...rest } = form;
    // The lines decide the total; the one in `main` counts only when they come to 0.
    const head = { ...main, catId, totalMoney: money || amount(main.totalMoney) };
    const bill = { ...rest, main: head, cats: details, payways: ways };
    return save(bill, session);
  };
};

/**
 * `srcType` comes last so that the form can't ask for other sales.
 */
const collections: Handler = (form, session) =>
  listSales({ ...form, srcType: BillRecordType.CollectionBill }, session);

const cancelCollection: Handler = (form, session) => {
  const bill = get('sale', form.id, session) as Bill;
  // The id could be that of an ordinary sale. Without this check the right to receive money would
  // be enough to cancel it.
  if (Number(bill.srcType) !== BillRecordType.CollectionBill) refuse('此单据不是收款单');
  return cancel('sale')(form, session);
};

/** A list that brings along, when asked, the money of all its bills by account and by state of scan payment. */
const listWithAccounts =
  (kind: 'recharge' | 'supplierPayment', sum: string[]): Handler =>
  (form, session) => {
    // The recharge list has no `allow` in the table below, so its right is asked here.
    if (kind === 'recharge') need(customer.chargeCheck, session);
    const found = billList(kind, { sum })(form, session) as Form;
    // Who may not see the money gets the list without the summary by account.
    if (Number(form.accountSummary) !== 1 || hidesMoney(kind, session)) return found;
    const { money: direction } = KINDS[kind];
    // The kind's sign turns the sums round: where it is -1, an account's -200 is shown as 200. The
    // scan payments are passed on as they come.
    const accounts = accountSums(kind, form, session).map(
      ({ acctId, acctName, shopName, money }) => ({
        ...{ accountId: acctId, accountName: acctName, shopNames: [shopName] },
        money: direction * money,
      }),
    );
    const scanPayRows = scanPaySums(kind, form, session);
    return { ...found, accountSummary: { rows: accounts, scanPayRows } };
  };

const saveRule: Handler = (form, session) => {
  // The old rules have to be stopped before the new one is saved, or the loop would stop that one
  // too. They stay as records, and `id: 0` keeps the form from overwriting one of them.
  for (const { id } of records('rechargeRule', { flag: 1 }, session)) {
    update('rechargeRule', id, { flag: 0 }, session);
  }
  return { val: saveRecord('rechargeRule', { ...form, id: 0 }, session).id };
};

export default {
  'vx-mdm-applyForRechargeMoney': previewRecharge,
  'vx-mdm-payForRechargeMoney': allow(
    addOrEdit(customer.chargeAdd, customer.chargeEdit),
    saveBill('recharge'),
  ),
  'vx-rofa-finInVipRechargeBill-listWithPayWays': listWithAccounts('recharge', [
    'payMoney',
    'rechargeMoney',
    'giftsMoney',
  ]),
  'vx-rofa-finInVipRechargeBill-getBillFull': full('recharge'),
  'vx-rofa-finInVipRechargeBill-deleteBill': allow(customer.chargeCancel, cancel('recharge')),
  'vx-act-recharge-getActive': (_form, session) =>
    records('rechargeRule', { flag: 1 }, session).at(-1),
  'vx-act-recharge-addAndStopOther': allow(Features.funcSetting.setting, once(saveRule)),

  'vx-mdm-canclePayForCollectMoney': allow(customer.receiveMoney, cancelCollection),
  'vx-mdm-searchCollectMoneyList': collections,

  'vx-mdm-payForGiveMoney': allow(Features.provider.payingMoney, paySupplier),
  'vx-mdm-payMoneyList': listWithAccounts('supplierPayment', ['payMoney']),
  'vx-mdm-payMoneyDetail': full('supplierPayment'),

  'vx-rofa-finInBill-saveBill': allow(inExp.add, saveCash('income')),
  'vx-rofa-finExpBill-saveBill': allow(inExp.add, saveCash('expense')),
  'vx-rofa-finInBill-deleteBill': allow(inExp.add, cancel('income')),
  'vx-rofa-finExpBill-deleteBill': allow(inExp.add, cancel('expense')),
} satisfies Record<string, Handler>;
