/*
 * Handles money that customers and suppliers pay outside a normal sale: recharges, collected
 * debts, payments to suppliers and the rule that sets the gifts for recharges. Each change ends in
 * saveBill or cancel, which recharges, collections and supplier payments share with other bills.
 * Around that, the code notes what a customer had before the change, compares it afterwards and
 * asks for consent if something already spent is taken back. The table at the end joins the
 * handlers with rights and with the protection of the customer's stored money.
 */
import { BillRecordType } from '../../../src/bill/BillRecordType';
import { RechargeBillSrcType } from '../../../src/bill/RechargeBillSrcType';
import type { SaleFormPayWay } from '../../../src/bill/saleForm';
import { minus, plus } from '../../../src/core/numbers/DecimalMath';
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { cancel, saveBill } from '../../bill/bill';
import {
  accountSums,
  billIds,
  billList,
  hidesMoney,
  inForce,
  listSales,
  scanPaySums,
  seenBill,
} from '../../bill/billList';
import { balancesOf } from '../../bill/billMoney';
import { freePrincipal, keepingPurse, noteSpentMoney } from '../../bill/paidOut';
import { allowBill } from '../../bill/readBill';
import { rechargeFlows } from '../../bill/rechargeMoney';
import { fullBill } from '../../bill/saleBill';
import { type Bill, type BillKind, KINDS } from '../../core/billKinds';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { saveParam } from '../../core/params';
import { needShops } from '../../core/people/giving';
import { addOrEdit, allow, may, maySee, need, type Right } from '../../core/people/rights';
import { type Form, type Handler, refuse, type Session } from '../../core/people/session';
import { withoutMoney } from '../../core/people/withoutMoney';
import { amount, CENT, sum } from '../../core/records/amounts';
import { askFirst } from '../../core/records/consent';
import { rows } from '../../core/records/db';
import { total } from '../../core/records/ledger';
import { once, wasSent } from '../../core/records/once';
import { find, get, insert, type ListOptions, records, update } from '../../core/records/record';
import { refuseOutdated } from '../../core/records/seen';
import { SPENT, warnOfSpentCoupons } from '../../marketing/promotions';
import { promiseNoCash, warnOfSpentCash } from '../../standing/givenCash';
import { payoutOn, rechargesLess } from '../../standing/question';
import { giftsBack, rechargeGift, rechargeRule } from '../rechargeGifts';
import { debtPaidBy } from '../rechargeSteps';

const { customer } = Features;

/** Either right is enough to take a recharge; changing one is another matter. */
const addRecharge = (session: Session) =>
  may(customer.charge, session) ? customer.charge : customer.chargeAdd;

/**
 * A result below 0 means that the bill pays money out, which rechargeRight and previewRecharge
 * both treat as a case of its own. A form without payways counts as 0.
 */
const paidOn = ({ payways = [] }: Fields<'payways'>): number =>
  payways.reduce((all: number, { money }: Fields<'money'>) => plus(all, amount(money)), 0);

/** Whoever pays recharged money back ends a recharge: its gift would stay with a customer who has paid nothing. */
const rechargeRight: Right = (form, session) => {
  // Anyone who pays out -50 needs the right to cancel in addition to the one for adding or
  // editing.
  const own = addOrEdit(addRecharge(session), customer.chargeEdit)(form, session);
  return paidOn(form) < 0 ? [...own, customer.chargeCancel] : own;
};

/** Of what his recharges brought, so much goes with money that is paid out: what he still has of it. */
function takenBack(payout: Parameters<typeof payoutOn>[0], compId: number, session: Session) {
  const editedBill = payout.id;
  const less = rechargesLess(compId, editedBill, payoutOn(payout, session));
  const { money, score } = giftsBack(less, session);
  const has = balancesOf(compId, session, editedBill);
  // Never takes more than he has, and counts a debt as nothing: of a gift of 50 with 30 left, -30
  // is shown, and with -5 left nothing is taken. The minus sign tells the client that this gift
  // goes back.
  const cashMoney = -Math.min(money, Math.max(0, has.giftBalance));
  return { flag: 1, id: 0, cashMoney, score: -Math.min(score, Math.max(0, has.score)) };
}

const previewRecharge: HandlerOf<'vx-mdm-applyForRechargeMoney'> = (form, session) => {
  // The amount typed for the recharge goes first; if it is missing or 0, the sum of the payments
  // stands in for it.
  const paid = amount(form.main?.rechargeMoney) || paidOn(form);
  const main = form.main ?? {};
  if (paid < 0) {
    const payout = { id: Number(main.id) || 0, payMoney: paid, rechargeMoney: main.rechargeMoney };
    return takenBack(payout, Number(main.compId), session);
  }
  // Payment settles debt first and only the rest is a recharge, so the gift is worked out from the
  // rest.
  const debt = debtPaidBy({ main, payways: [{ money: paid }] as SaleFormPayWay[] }, session);
  // Whoever may not see balances isn't told the debt, although it still lowers the amount that the
  // gift depends on.
  const paidDebt = maySee(Generals.customerBalance, session) ? debt : undefined;
  const recharged = minus(paid, debt);
  const gift = rechargeGift(recharged, session);
  // Where nothing is left to recharge, he may owe more than this.
  const tier = paidDebt && recharged ? rechargeGift(paid, session)?.step.from : undefined;
  // Tells how much he must pay to reach, in spite of his debt, the tier that his payment alone
  // would reach. With a debt of 100 and a payment of 500, 400 are recharged; if the payment
  // reaches a tier from 500, the answer is 500 + 100 = 600.
  const moneyForTier = tier && tier > recharged ? plus(tier, debt) : undefined;
  if (!gift) return { flag: 0, paidDebt, moneyForTier };
  const { id, cashMoney, score } = gift;
  return { flag: 1, id, cashMoney, score, paidDebt, moneyForTier };
};

type RechargeForm = Fields<'id' | 'main' | 'consent'>;

/** What a customer has spent beyond what he has, beside money. */
const lackOf = (compId: number) => ({
  gift: Math.max(0, -total('gift', compId)),
  score: Math.max(0, -total('score', compId)),
});

type Lack = ReturnType<typeof lackOf>;

function warnOfSpent(before: Lack, now: Lack) {
  // Only what the change adds to the lack is worth a warning. A customer already 5 short of gift
  // money who ends up 25 short is reported with 20. Differences up to CENT are ignored.
  const more = (what: keyof Lack) => sum([now[what], -before[what]]);
  return [
    ...(more('gift') > CENT ? [SPENT.gift(more('gift'))] : []),
    ...(more('score') > CENT ? [SPENT.score(more('score'))] : []),
  ];
}

/** Says after a change of a recharge what its customer had spent of what it takes back. */
function noteLack(recharge: Pick<Bill, 'id' | 'compId'>, session: Session) {
  // Must be called before the change, since it reads the totals at once. The function it returns
  // reads them again and has to be called after the change.
  const spentMoney = noteSpentMoney(recharge, session);
  const before = lackOf(recharge.compId);
  return () => [...spentMoney(), ...warnOfSpent(before, lackOf(recharge.compId))];
}

/**
 * A recharge changes as long as the customer still has what it takes back, or may owe it. Whoever corrects or cancels one
 * hears first what is spent.
 */
const keepingSpentMoney =
  (change: Handler<RechargeForm>): Handler<RechargeForm> =>
  (form, session) => {
    // The customer comes from the stored recharge if there is one, so a form that names somebody
    // else can't lead the check to the wrong purse. Saving sends the id in main, cancelling sends
    // it directly.
    const known = find('recharge', form.main?.id ?? form.id, session);
    const compId = Number(known?.compId ?? form.main?.compId) || 0;
    const isKnown = Boolean(known);
    return keepingPurse({ id: known?.id, compId }, session, () => change(form, session), isKnown);
  };

const BY_SERVER: number[] = Object.values(RechargeBillSrcType);

const saveRecharge: HandlerOf<'vx-mdm-payForRechargeMoney'> = (form, session) => {
  const old = find('recharge', form.main?.id, session);
  // Looks at the form as well as the stored bill: a user can neither edit a recharge made by the
  // server nor pass off his own as one.
  const isByServer = [form.main?.srcType, old?.srcType].some((type) =>
    BY_SERVER.includes(Number(type)),
  );
  if (isByServer) refuse('系统赠送的充值单不能修改');
  const compId = Number(old?.compId ?? form.main?.compId) || 0;
  // True only if more is paid out than before. An edit from -50 to -30 takes out nothing new and
  // gives false, -50 to -80 gives true, and lowering 100 to 60 is no payout.
  const isPaidOut = amount(form.main?.rechargeMoney) < Math.min(0, amount(old?.rechargeMoney));
  // Stands before saveBill because it has to note the state without the change.
  const spent = noteLack({ id: old?.id ?? 0, compId }, session);
  // Asked with all else that there is to ask.
  return saveBill('recharge', undefined, () => {
    // A lack of principal is refused and can't be consented to. A new recharge takes back no
    // earlier gift, so it has nothing to report.
    if (isPaidOut && freePrincipal(compId, session) < 0) refuse('储值余额不足');
    return old ? spent() : [];
  })(form, session);
};

const full = (kind: BillKind, id: unknown, session: Session) =>
  fullBill(seenBill(kind, id, session), session);

/** A payment to a supplier comes as one flat record with a single account. */
const paySupplier: HandlerOf<'vx-mdm-payForGiveMoney'> = (form, session) => {
  // Separates what belongs to the payment and the sending from what becomes main of the bill.
  const { accountId, payMoney, payCap, hashKey, moneyDay, seen, ...main } = form;
  const money = amount(payMoney);
  if (!money) refuse('请输入付款金额');
  // Two who pay a debt at the same moment have both read that it is open.
  const isSeen = [undefined, total('balance', Number(main.compId))].includes(seen?.balance);
  // A form sent twice has changed the balance itself the first time. Without wasSent its
  // repetition would be refused as outdated instead of being recognised.
  if (!isSeen && !wasSent(form, session)) refuseOutdated('余额');
  const payway = { typeId: Number(payCap) || 1, accountId, money, payFlag: 1, tallyType: 1 };
  // Builds the shape that saveBill takes for other bills as well: no goods, one payment, and the
  // whole amount in fin as balance.
  const bill = {
    isPend: 0,
    main,
    hashKey,
    moneyDay,
    details: [],
    payways: [payway],
    fin: { balance: money },
  };
  return saveBill('supplierPayment')(bill, session);
};

/** A payment to a supplier is read as one flat record, too. */
const supplierPayment: HandlerOf<'vx-mdm-payMoneyDetail'> = ({ id }, session) => {
  const bill = full('supplierPayment', id, session);
  // Comes before payMoney is copied to the top level, so that the copy can't show an amount that
  // withoutMoney is meant to remove.
  if (hidesMoney('supplierPayment', session)) return withoutMoney(bill);
  const { main, payways } = bill;
  const [way] = payways;
  const supplier = find('sc_org_supp', main.compId, session);
  // The fields of main are lifted to the top level for the flat record, while main itself stays in
  // the answer through bill. The supplier's phone is left empty for those who may not see
  // suppliers.
  return {
    ...bill,
    ...main,
    accountId: way?.accountId,
    payMoney: way?.money ?? 0,
    vxCaption: {
      ...main.vxCaption,
      accountIdAbbr: find('account', way?.accountId, session)?.name ?? '',
      compPhone: maySee(Generals.provider, session) ? (supplier?.telephone ?? '') : '',
    },
  };
};

const cancelRecharge: Handler<RechargeForm> = (form, session) => {
  const saved = get('recharge', form.id, session) as Bill;
  // Read before the cancelling, while the recharge is still in force; one that is no longer in
  // force has no coupons to warn about.
  const coupons = saved.flag === 1 ? warnOfSpentCoupons(Number(form.id), session) : [];
  const spent = noteLack(saved, session);
  const cancelled = cancel('recharge')(form, session);
  // The question can come only after cancel, because spent compares the totals before and after.
  // If it stays unanswered, the recharge must remain as it was, so nothing before it may have an
  // effect outside the records.
  askFirst([...spent(), ...coupons], form);
  const { srcType, relBillId } = get('recharge', form.id, session) as Bill;
  if (srcType === RechargeBillSrcType.billedCash) promiseNoCash(relBillId, session);
  return cancelled;
};

/**
 * The srcType stands after the form, so no form can widen this list to other sales.
 */
const collections: HandlerOf<'vx-rofa-sales-bill-list'> = (form, session) =>
  listSales({ ...form, srcType: BillRecordType.CollectionBill }, session);

const cancelCollection: HandlerOf<'vx-mdm-canclePayForCollectMoney'> = (form, session) => {
  const bill = get('sale', form.id, session) as Bill;
  // Collections are stored as sales, so the id could belong to an ordinary sale, which must not be
  // cancelled with this request.
  if (Number(bill.srcType) !== BillRecordType.CollectionBill) refuse('此单据不是收款单');
  // Noted before the cancelling, like the spent money in the next step, because warnOfSpentCash
  // needs the former amount of gift money.
  const gifts = total('gift', bill.compId);
  const spent = noteSpentMoney(bill, session);
  const reply = keepingPurse(bill, session, () => cancel('sale')(form, session));
  askFirst([...spent(), ...warnOfSpentCash(bill, gifts)], form);
  return reply;
};

/** What the recharges of a list promise beyond what they have brought, as long as phones haven't paid them. */
function promisedIn(form: Form, session: Session) {
  // Searches the stored text for payments that are still open, so that only these bills have to be
  // parsed. The search depends on JSON without spaces, as JSON.stringify writes it by default.
  const open = rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'recharge' AND unitId = ? AND flag = 1 AND (
       instr(data, '"payFlag":-1') > 0 OR instr(data, '"payFlag":0') > 0)`,
    session.unitId,
  ).map(({ data }) => JSON.parse(data) as Bill);
  if (!open.length) return { rechargeMoney: 0, giftsMoney: 0 };
  const idIn = open.map(({ id }) => id).join();
  // Narrows the open bills down to those that the list itself would contain under the same filter.
  const listed = new Set(billIds('recharge', { idIn, ...inForce(form) }, session));
  const parts = open.flatMap((bill) => {
    if (!listed.has(bill.id)) return [];
    // What has come is subtracted from what the bill promises: of a recharge of 500 with 100
    // booked, 400 are still promised. If nothing was booked for a kind of money, all of it counts
    // as promised.
    const came = new Map(rechargeFlows(bill).map(({ what, num }) => [what, num]));
    return {
      rechargeMoney: sum([amount(bill.rechargeMoney), -(came.get('stored') ?? 0)]),
      giftsMoney: sum([amount(bill.giftsMoney), -(came.get('gift') ?? 0)]),
    };
  });
  return {
    rechargeMoney: sum(parts.map(({ rechargeMoney }) => rechargeMoney)),
    giftsMoney: sum(parts.map(({ giftsMoney }) => giftsMoney)),
  };
}

/** A list that brings along, when asked, the money of all its bills by account and by state of scan payment. */
const listWithAccounts =
  (
    kind: 'recharge' | 'supplierPayment',
    names: ListOptions<BillKind>['sum'],
  ): HandlerOf<'vx-rofa-finInVipRechargeBill-listWithPayWays', 'accountSummary'> =>
  (form, session) => {
    // Only recharges ask for a right here; payments to suppliers go through without this check.
    if (kind === 'recharge') need(customer.chargeCheck, session);
    const found = billList(kind, { sum: names })(form, session) as Form;
    // The sum of the list counts open recharges in full, so the promised part is taken off again:
    // 1000 in all with 400 open shows as 600. If the list has no such sum, nothing is added to it.
    if (kind === 'recharge' && found.sum?.rechargeMoney !== undefined) {
      for (const [name, money] of Object.entries(promisedIn(form, session))) {
        found.sum[name] = sum([found.sum[name], -money]);
      }
    }
    // The sums by account are left out unless they are asked for, and also for users from whom the
    // money of this kind is hidden.
    if (Number(form.accountSummary) !== 1 || hidesMoney(kind, session)) return found;
    // The kind of bill supplies the sign, so the same code serves money that comes in and money
    // that goes out.
    const { money: direction } = KINDS[kind];
    const accounts = accountSums(kind, form, session).map(
      ({ acctId, acctName, shopName, money }) => ({
        accountId: acctId,
        accountName: acctName,
        shopNames: [shopName],
        money: direction * money,
      }),
    );
    const scanPayRows = scanPaySums(kind, form, session);
    return { ...found, accountSummary: { rows: accounts, scanPayRows } };
  };

/** With its rule a shop says whether only the amounts of its tiers can be paid. */
const saveRule: HandlerOf<'vx-act-recharge-addAndStopOther', 'fixedMoney' | 'shopId'> = (
  { fixedMoney, seen, execVal, roundMode, ...form },
  session,
) => {
  const { id: shopId } = get('shop', form.shopId || session.shopId, session);
  // The shop may come from the form, so the user's access to it is checked before anything is read
  // or changed.
  needShops([shopId], session);
  const former = records('rechargeRule', { flag: 1, shopId }, session);
  // If a rule other than the one the user saw is in force, someone has changed it in the meantime.
  // Without a rule in force there is nothing to be outdated.
  if (seen && former.some((rule) => rule.id !== seen.id)) refuseOutdated();
  // All former rules of this shop are stopped before the new one is added, so they don't stay in
  // force beside it. Those of other shops aren't among them.
  for (const { id } of former) {
    update('rechargeRule', id, { flag: 0 }, session);
  }
  // A form that doesn't mention the setting leaves it as it is.
  if (fixedMoney !== undefined) {
    saveParam('shop', shopId, 'recharge_rule_fixed_money', fixedMoney, session);
  }
  const { id, ver } = insert('rechargeRule', { execVal, roundMode, shopId }, session);
  return { val: id, ver };
};

/**
 * Saving and cancelling a recharge both run inside keepingSpentMoney, and that inside the check of
 * rights, so a user without the right learns nothing about the customer's money. A new rule is
 * wrapped in once, because a repeated sending would stop the rule just made and add another.
 */
export default {
  'vx-mdm-applyForRechargeMoney': previewRecharge,
  'vx-mdm-payForRechargeMoney': allowBill(
    'recharge',
    rechargeRight,
    keepingSpentMoney(saveRecharge),
  ),
  'vx-rofa-finInVipRechargeBill-listWithPayWays': listWithAccounts('recharge', [
    'payMoney',
    'rechargeMoney',
    'giftsMoney',
  ]),
  'vx-rofa-finInVipRechargeBill-getBillFull': ({ id }, session) => full('recharge', id, session),
  'vx-rofa-finInVipRechargeBill-deleteBill': allow(
    customer.chargeCancel,
    keepingSpentMoney(cancelRecharge),
  ),
  'vx-act-recharge-getActive': ({ shopId }, session) =>
    rechargeRule(Number(shopId) || session.shopId, session),
  'vx-act-recharge-addAndStopOther': allow(Features.funcSetting.setting, once(saveRule)),

  'vx-mdm-canclePayForCollectMoney': allow(Features.sale.invalidate, cancelCollection),
  'vx-mdm-searchCollectMoneyList': collections,

  'vx-mdm-payForGiveMoney': allowBill(
    'supplierPayment',
    Features.provider.payingMoney,
    paySupplier,
  ),
  'vx-mdm-payMoneyList': listWithAccounts('supplierPayment', ['payMoney']),
  'vx-mdm-payMoneyDetail': supplierPayment,
  'vx-mdm-canclePayForGiveMoney': allow(Features.provider.payingMoney, cancel('supplierPayment')),
} satisfies Handlers;
