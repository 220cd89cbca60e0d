import { AccountsTypes } from '../src/bill/AccountsTypes';
import { BillCustomPayModelType } from '../src/bill/BillCustomPayModelType';
import { BillRecordType } from '../src/bill/BillRecordType';
import { roundAmount } from '../src/bill/editor/roundAmount';
import { RechargeBillSrcType } from '../src/bill/RechargeBillSrcType';
import type { RoundMode } from '../src/bill/RoundMode';
import { PayMode } from '../src/bill/StoredPayRules';
import type { SaleForm, SaleFormLine, SaleFormPayWay } from '../src/bill/saleForm';
import { RETURN_IS_LATE } from '../src/bill/saveRefusals';
import { cashBackOf } from './cashBack';
import { row, rows, run, value } from './db';
import { describeGroupon, grouponMoney, moveVouchers } from './groupon';
import { type Counted, type Flow, post, total } from './ledger';
import { once, refuseIfSent } from './once';
import { checkOnlineAccounts, isOnline } from './onlineMoney';
import { priceScale, shopParam, toPrice } from './params';
import { earnedScore } from './points';
import {
  coupMoneyOf,
  fullReductionOf,
  giveCoupons,
  returnUsedCoupons,
  spendCoupons,
  timeLimitActs,
  voidGivenCoupons,
} from './promotions';
import {
  belongsToShop,
  dateText,
  find,
  get,
  insert,
  type Rec,
  roundMoney,
  settingOf,
  update,
} from './record';
import { type Form, type Handler, refuse, type Session } from './session';
import { checkCode } from './smsCodes';
import { styleOf } from './styles';

interface Kind {
  /** What a piece on the bill does to the stock. */
  stock: -1 | 0 | 1;
  /** What a payment does to the account. */
  money: 1 | -1;
  party: 'sc_user_cust' | 'sc_org_supp' | '';
  /** How bill numbers begin. */
  letters: string;
}

export const KINDS = {
  sale: { stock: -1, money: 1, party: 'sc_user_cust', letters: 'XS' },
  order: { stock: 0, money: 1, party: 'sc_user_cust', letters: 'XD' },
  purchase: { stock: 1, money: -1, party: 'sc_org_supp', letters: 'CG' },
  purchaseOrder: { stock: 0, money: -1, party: 'sc_org_supp', letters: 'CD' },
  supplierPayment: { stock: 0, money: -1, party: 'sc_org_supp', letters: 'FK' },
  recharge: { stock: 0, money: 1, party: 'sc_user_cust', letters: 'CZ' },
  income: { stock: 0, money: 1, party: '', letters: 'SR' },
  expense: { stock: 0, money: -1, party: '', letters: 'ZC' },
} satisfies Record<string, Kind>;

export type BillKind = keyof typeof KINDS;

belongsToShop(...Object.keys(KINDS), 'pend');

/** A bill as it lies in the database: its head, the other parts of its form and what was worked out. */
export interface Bill extends Rec {
  kind: BillKind;
  billNo: string;
  proDate: string;
  compId: number;
  srcType: number;
  /** Everything of the form beside `main` and `details`. */
  form: Form & { payways: SaleFormPayWay[] };
  /** Money due: what the other side has to pay, below 0 what it gets. */
  due: number;
  /** Of the stored money that paid: from principal and from gift money. */
  storedPaid: number;
  giftPaid: number;
  /** From vouchers of another platform, which pays the shop later. */
  grouponPaid?: number;
  /** Debts of earlier bills that this one settles. */
  verified: number;
  score: number;
  usedScore: number;
}

export interface Line extends SaleFormLine {
  id: number;
  bill: number;
  shopId: number;
  proDate: string;
  cost: number;
  relId: number;
}

const CENT = 0.005;
const sum = (amounts: number[]) => roundMoney(amounts.reduce((all, amount) => all + amount, 0));

export const amount = (given: unknown) => {
  const number = Number(given ?? 0);
  return Number.isFinite(number) ? number : refuse('金额或数量不正确');
};

// --- Lines ------------------------------------------------------------------------------------

const LINE_COLUMNS = new Set([
  ...['id', 'bill', 'kind', 'unitId', 'shopId', 'flag', 'proDate', 'compId', 'ownerId'],
  ...['tenantSpuId', 'colorId', 'sizeId', 'typeId', 'num', 'price', 'realPrice', 'money'],
  ...['cost', 'relId', 'relBillDetId', 'vxCaption', 'vxDocCaptions'],
]);

/** The lines of a bill with every field that was saved. */
export function linesOf(bill: number): Line[] {
  const stored = rows<Line & { data: string }>(
    "SELECT * FROM line WHERE bill = ? ORDER BY json_extract(data, '$.place'), id",
    bill,
  );
  return stored.map(({ data, ...columns }) => ({
    ...JSON.parse(data),
    ...columns,
    ...(columns.relId && { relBillDetId: columns.relId }),
  }));
}

/** What was returned or delivered of a line so far. */
export const doneNum = (lineId: number) =>
  Math.abs(
    value('SELECT sum(num) FROM line WHERE relId > 0 AND relId = ? AND flag = 1', lineId) ?? 0,
  );

function costOf(line: SaleFormLine, session: Session): number {
  const style = styleOf(line.tenantSpuId, session) ?? refuse('货品不存在');
  if (!style.priceBySku) return style.purPrice;
  const own = row<{ cost: number }>(
    `SELECT json_extract(data, '$.purPrice') cost FROM rec
     WHERE kind = 'dres_shop_sku' AND json_extract(data, '$.tenantSpuId') = ?
     AND json_extract(data, '$.colorId') = ? AND json_extract(data, '$.sizeId') = ? AND flag = 1`,
    line.tenantSpuId,
    line.colorId,
    line.sizeId,
  );
  return own?.cost ?? style.purPrice;
}

function saveLines(bill: Bill, given: SaleFormLine[], session: Session) {
  const { kind, id, unitId, shopId, proDate, compId } = bill;
  const known = new Set(
    rows<{ id: number }>('SELECT id FROM line WHERE bill = ?', id).map((l) => l.id),
  );
  const discountActs = kind === 'sale' ? timeLimitActs(given, proDate, session) : [];
  let lastId = value('SELECT max(id) FROM line') ?? 0;
  run('DELETE FROM line WHERE bill = ?', id);
  for (const [place, line] of given.entries()) {
    const rest = Object.fromEntries(
      Object.entries(line).filter(([name]) => !LINE_COLUMNS.has(name)),
    );
    // Returns and deliveries point to the line, so it keeps its id when the bill is edited.
    const isKnown = known.delete(Number(line.id));
    if (!isKnown) lastId += 1;
    run(
      'INSERT INTO line VALUES(?, ?, ?, ?, ?, 1, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)',
      isKnown ? Number(line.id) : lastId,
      id,
      kind,
      unitId,
      shopId,
      proDate,
      compId,
      Number(bill.ownerId) || 0,
      line.tenantSpuId,
      Number(line.colorId) || 0,
      Number(line.sizeId) || 0,
      Number(line.typeId) || 0,
      amount(line.num),
      amount(line.price),
      amount(line.realPrice),
      amount(line.money),
      costOf(line, session),
      Number(line.relBillDetId) || 0,
      JSON.stringify({ ...rest, place, timeLimitDiscountActId: discountActs[place] }),
    );
  }
}

/** Nobody gives back, or gets delivered, more than is left of the former bill's line. */
function checkOrigins(lines: SaleFormLine[], editedBill: number) {
  for (const { relBillDetId, num } of lines) {
    if (!relBillDetId) continue;
    const origin = row<{ num: number }>(
      'SELECT num FROM line WHERE id = ? AND flag = 1',
      relBillDetId,
    );
    if (!origin) refuse('原单据明细不存在');
    const done =
      value(
        'SELECT sum(num) FROM line WHERE relId > 0 AND relId = ? AND flag = 1 AND bill <> ?',
        relBillDetId,
        editedBill,
      ) ?? 0;
    if (Math.abs(done + amount(num)) > Math.abs(origin.num)) {
      refuse(amount(num) < 0 ? '退货数量超过可退数量' : '发货数量超过未发数量');
    }
  }
}

// --- Money ------------------------------------------------------------------------------------

function linesMoney(lines: SaleFormLine[]) {
  for (const { num, realPrice, money, spuCode = '' } of lines) {
    // A shop may round every line to a whole unit of money.
    if (Math.abs(amount(num) * amount(realPrice) - amount(money)) >= 1) {
      refuse(`货品${spuCode}的金额与单价、数量不符`);
    }
  }
  return sum(lines.map(({ money }) => amount(money)));
}

const specialMoney = ({ specials = [] }: Partial<SaleForm>, code: string, session: Session) =>
  sum(
    specials
      .filter(
        ({ matId, matCode }) => (matCode ?? find('specialGoods', matId, session)?.code) === code,
      )
      .map(({ money }) => Math.abs(amount(money))),
  );

/** The debts of earlier bills of the same customer. */
function openDebt(ids: string | undefined, compId: number, editedBill: number, session: Session) {
  const bills = String(ids ?? '')
    .split(',')
    .filter(Boolean)
    .map((id) => get('sale', id, session) as Bill);
  return sum(
    bills.map((bill) => {
      const isOpen = bill.flag === 1 && bill.compId === compId;
      if (!isOpen || (bill.verifiedBy && bill.verifiedBy !== editedBill)) {
        refuse(`单据${bill.billNo}不能核销`);
      }
      return billBalance(bill);
    }),
  );
}

/** Paid less due: what the bill leaves as credit, or below 0 as debt. */
export function billBalance({ form, due, storedPaid, giftPaid, grouponPaid = 0 }: Bill) {
  return roundMoney(accountMoney(form.payways) + storedPaid + giftPaid + grouponPaid - due);
}

const isStored = ({ typeId }: SaleFormPayWay) =>
  Number(typeId) === BillCustomPayModelType.balancePay ||
  Number(typeId) === BillCustomPayModelType.storedGiftPay;

const accountMoney = (payways: SaleFormPayWay[]) =>
  sum(
    payways
      .filter((payway) => !isStored(payway) && Number(payway.payFlag) === 1)
      .map(({ money }) => amount(money)),
  );

const pendingMoney = (payways: SaleFormPayWay[]) =>
  sum(
    payways
      .filter((payway) => !isStored(payway) && Number(payway.payFlag) !== 1)
      .map(({ money }) => amount(money)),
  );

/** What a form says to be due, worked out from its lines and deductions. */
function dueOf(kind: BillKind, form: SaleForm, editedBill: number, session: Session) {
  const { main, details = [], fin } = form;
  const goods = linesMoney(details);
  const other = amount(main.otherCost) || specialMoney(form, '00008', session);
  const favor = amount(main.favorMoney) || specialMoney(form, '00000', session);
  const srcType = Number(main.srcType);
  if (kind === 'sale' && srcType === BillRecordType.CollectionBill) {
    return { due: -favor, verified: 0, actMoney: 0, coupMoney: 0, scoreMoney: 0 };
  }
  if (kind === 'sale' && srcType === BillRecordType.SaleReturnBill) {
    // The shop may give back less than the goods were sold for.
    if (amount(main.totalMoney) < goods - CENT) refuse('退款金额超过可退金额');
    return { due: amount(main.totalMoney), verified: 0, actMoney: 0, coupMoney: 0, scoreMoney: 0 };
  }
  const mode = Number(shopParam('sales_roundoff_mode', session)) as RoundMode;
  const total = roundAmount(goods, mode, priceScale(session));
  if (kind !== 'sale') {
    const sign = goods < 0 ? -1 : 1;
    const money = kind === 'order' ? total : goods;
    const due = sign * (Math.abs(money) + other - favor);
    return { due: toPrice(due, session), verified: 0, actMoney: 0, coupMoney: 0, scoreMoney: 0 };
  }
  const actMoney = fullReductionOf(form, session);
  const coupMoney = coupMoneyOf(form, session);
  const scoreMoney = specialMoney(form, '66666', session);
  const verified = openDebt(fin?.verifyBillIds, Number(main.compId), editedBill, session);
  const money = roundMoney(total - actMoney - coupMoney - verified);
  const due = money < 0 ? money - other - scoreMoney + favor : money + other - scoreMoney - favor;
  return { due: toPrice(due, session), verified, actMoney, coupMoney, scoreMoney };
}

/** With one purse for both kinds of money, principal goes first. */
export function splitStored(payways: SaleFormPayWay[], compId: number, session: Session) {
  const of = (type: number) =>
    sum(payways.filter((p) => Number(p.typeId) === type).map(({ money }) => amount(money)));
  const stored = of(BillCustomPayModelType.balancePay);
  const gift = of(BillCustomPayModelType.storedGiftPay);
  if (!stored && !gift) return { storedPaid: 0, giftPaid: 0 };
  if (!compId) refuse('请选择客户后再使用储值支付');
  const available = principalOf(compId, session);
  const isOnePurse =
    Number(settingOf('rechargePayMode', session).payMode ?? 0) !== PayMode.SeparatePay;
  const fromGift = isOnePurse ? Math.max(0, Math.min(stored, stored - Math.max(available, 0))) : 0;
  const storedPaid = roundMoney(stored - fromGift);
  const giftPaid = roundMoney(gift + fromGift);
  if (storedPaid > 0 && storedPaid > available + CENT) refuse('储值余额不足');
  if (giftPaid > 0 && giftPaid > total('gift', compId) + CENT) refuse('赠送金余额不足');
  return { storedPaid, giftPaid };
}

/** Where debts and recharged money are kept apart, only the latter can be spent. */
export const keepsDebtApart = (session: Session) =>
  shopParam('rofa_enable_verification', session) === '1';

export function principalOf(custId: number, session: Session) {
  const stored = total('stored', custId);
  return keepsDebtApart(session) ? stored : roundMoney(stored + total('balance', custId));
}

// --- Posting ----------------------------------------------------------------------------------

const isService = (tenantSpuId: number, session: Session) =>
  styleOf(tenantSpuId, session)?.servFlag === 1;

/** Change is given back from the drawer of a customer who isn't known. */
function withoutChange(payways: SaleFormPayWay[], change: number) {
  let left = change;
  return payways.map((payway) => {
    const taken = Number(payway.tallyType) === 2 ? 0 : Math.min(Math.max(payway.money, 0), left);
    left -= taken;
    return { ...payway, money: payway.money - taken };
  });
}

function flowsOf(bill: Bill, lines: Line[], session: Session): Flow[] {
  const { stock, money, party } = KINDS[bill.kind];
  const { compId, form, due, storedPaid, giftPaid, verified } = bill;
  const flows: Flow[] = [];
  if (stock) {
    for (const { tenantSpuId, colorId, sizeId, num } of lines) {
      if (isService(tenantSpuId, session)) continue;
      flows.push({
        what: 'stock',
        a: bill.shopId,
        b: tenantSpuId,
        c: colorId,
        d: sizeId,
        num: stock * num,
      });
    }
  }
  const paid = form.payways.filter((way) => !isStored(way) && Number(way.payFlag) === 1);
  const change = party && !compId && due >= 0 ? Math.max(0, billBalance(bill)) : 0;
  for (const { accountId, money: part } of withoutChange(paid, change)) {
    if (accountId) flows.push({ what: 'account', a: Number(accountId), num: money * amount(part) });
  }
  if (!party || !compId) return flows;
  if (bill.kind === 'recharge') {
    const { giftsMoney, score } = bill;
    flows.push({ what: 'stored', a: compId, num: accountMoney(paid) });
    flows.push({ what: 'gift', a: compId, num: amount(giftsMoney) });
    flows.push({ what: 'score', a: compId, num: amount(score) });
    return flows;
  }
  // Nothing is due on an order yet: what is paid stays to the customer's credit.
  const isOrder = bill.kind === 'order' || bill.kind === 'purchaseOrder';
  const balance = billBalance({ ...bill, due: isOrder ? 0 : due }) - verified;
  flows.push({ what: 'balance', a: compId, num: roundMoney(balance) });
  flows.push({ what: 'stored', a: compId, num: -storedPaid });
  flows.push({ what: 'gift', a: compId, num: -giftPaid });
  flows.push({ what: 'score', a: compId, num: roundMoney(bill.score - bill.usedScore) });
  return flows;
}

/** Writes the bill's ledger rows anew, after its money or its lines changed. */
export function postBill(bill: Bill, session: Session) {
  post(bill.id, bill.proDate, flowsOf(bill, linesOf(bill.id), session));
}

type Sku = Pick<SaleFormLine, 'tenantSpuId' | 'colorId' | 'sizeId'>;

/** Runs a change and refuses it when it takes pieces that the shop doesn't have. */
export function guardStock<T>(shopId: number, skus: Sku[], session: Session, change: () => T): T {
  const isChecked =
    shopParam('invinout_checknum', session) === '1' &&
    shopParam('inv_check_allownegative', session) !== '1';
  const left = ({ tenantSpuId, colorId, sizeId }: Sku) =>
    total('stock', shopId, tenantSpuId, Number(colorId) || 0, Number(sizeId) || 0);
  const before = isChecked ? skus.map(left) : [];
  const result = change();
  for (const [index, sku] of isChecked ? skus.entries() : []) {
    const now = left(sku);
    if (now >= 0 || now >= before[index]) continue;
    const { code, name } = get('dres_style', sku.tenantSpuId, session);
    refuse(`${name}(${code})库存不足`);
  }
  return result;
}

export function nextBillNo(letters: string, proDate: string, { unitId }: Session) {
  const day = proDate.slice(2, 10).replaceAll('-', '');
  const name = `${unitId} ${letters}${day}`;
  run('INSERT INTO counter VALUES(?, 1) ON CONFLICT DO UPDATE SET num = num + 1', name);
  const number = value('SELECT num FROM counter WHERE name = ?', name);
  return `${letters}${day}${String(number).padStart(4, '0')}`;
}

/** The stored version must be the one that the editor had loaded. */
export function checkVersion(stored: Rec, ver: unknown) {
  if (stored.flag !== 1) refuse('单据已作废，不能修改');
  if (ver && Number(ver) !== stored.ver) refuse('单据已被他人修改，请重新打开后再试');
}

const RETURNED =
  'SELECT count(*) FROM line WHERE flag = 1 AND relId IN (SELECT id FROM line WHERE bill = ?)';

function checkReturnDays(form: SaleForm, session: Session) {
  const days = Number(shopParam('sales_backmat_expiredays', session) ?? 0);
  if (!days || Number(form.backExpireDaysAffirm) === 1) return;
  const latest = dateText(new Date(Date.now() - days * 24 * 60 * 60 * 1000));
  for (const { relBillDetId, num, tenantSpuId, colorId, sizeId } of form.details ?? []) {
    if (amount(num) >= 0) continue;
    const soldOn = relBillDetId
      ? value<string>('SELECT proDate FROM line WHERE id = ?', relBillDetId)
      : value<string>(
          `SELECT max(proDate) FROM line WHERE kind = 'sale' AND flag = 1 AND num > 0
           AND tenantSpuId = ? AND colorId = ? AND sizeId = ? AND compId = ? AND compId > 0`,
          tenantSpuId,
          colorId,
          sizeId,
          Number(form.main.compId) || 0,
        );
    if (soldOn && soldOn < latest) refuse(`已超过${days}天的退货期限，是否继续？`, RETURN_IS_LATE);
  }
}

const CONTROL = [
  'sessionId',
  'language',
  'productCode',
  'wrapper',
  'verifyCode',
  'main',
  'details',
];

/** Kinds whose money is what was paid, not what goods cost. */
const MONEY_ONLY: BillKind[] = ['recharge', 'income', 'expense', 'supplierPayment'];

/** The head of a bill with everything that is worked out from its form. */
function workOut(kind: BillKind, form: SaleForm, editedBill: number, session: Session) {
  const { main, details = [], payways = [] } = form;
  const { party } = KINDS[kind];
  const compId = Math.max(0, Number(main.compId) || 0);
  const money = dueOf(kind, form, editedBill, session);
  const isMoneyOnly = MONEY_ONLY.includes(kind);
  const isCollection = Number(main.srcType) === BillRecordType.CollectionBill;
  if (!isMoneyOnly && !isCollection && Math.abs(money.due - amount(main.totalMoney)) > CENT) {
    refuse(`应收金额不符：${amount(main.totalMoney)}，应为${roundMoney(money.due)}`);
  }
  const stored = party ? splitStored(payways, compId, session) : { storedPaid: 0, giftPaid: 0 };
  const usedScore = amount(main.usedScore);
  if (usedScore > 0 && usedScore > total('score', compId)) refuse('积分不足');

  const { id: _id, ver: _ver, vxCaption: _caption, ...head } = main as Form;
  const rest = Object.fromEntries(Object.entries(form).filter(([name]) => !CONTROL.includes(name)));
  const quantities = details.map(({ num }) => amount(num));
  const bill = {
    ...head,
    ...money,
    ...stored,
    grouponPaid: grouponMoney(form, session),
    kind,
    compId,
    usedScore,
    proDate: String(main.proDate || dateText()).slice(0, 10),
    srcType: Number(main.srcType) || BillRecordType.NormalBill,
    shopId: Number(main.shopId) || session.shopId,
    ownerId: Number(main.ownerId) || session.userId,
    totalNum: sum(quantities),
    salesNum: sum(quantities.filter((num) => num > 0)),
    backNum: sum(quantities.filter((num) => num < 0)),
    totalMoney: roundMoney(isMoneyOnly ? amount(main.totalMoney) : money.due),
    payMoney: accountMoney(payways),
    due: roundMoney(isMoneyOnly ? 0 : money.due),
    form: { ...rest, payways, billGroupon: describeGroupon(form, session) },
    score: 0,
  } as unknown as Bill;
  get('shop', bill.shopId, session);
  const earnsScore = party === 'sc_user_cust' && compId;
  return { ...bill, score: earnsScore ? earnedScore(bill, details, session) : 0 };
}

/** Whether less came in online than before, or money went out that way. */
function givesOnlineMoney(bill: Bill, old?: Bill) {
  const online = (form?: Bill['form']) =>
    sum(
      (form?.payways ?? [])
        .filter((way) => isOnline(way) && Number(way.payFlag) === 1)
        .map(({ money }) => amount(money)),
    );
  return online(bill.form) < online(old?.form);
}

/** Saves a new or an edited bill of a kind; every bill that moves money or goods passes here. */
export function storeBill(kind: BillKind, form: SaleForm, session: Session): Bill {
  const { main, details = [] } = form;
  const { party, letters } = KINDS[kind];
  const old = find(kind, main.id, session) as Bill | undefined;
  const formerLines = old ? linesOf(old.id) : [];
  if (old) {
    checkVersion(old, main.ver);
    if (old.shopId !== (Number(main.shopId) || session.shopId)) refuse('其他门店的单据不能修改');
    if (value(RETURNED, old.id)) refuse('单据已有退货或发货，不能修改');
    if (old.verifiedBy) refuse('单据已被核销，不能修改');
  }
  if (Number(main.compId) > 0 && party) get(party, main.compId, session);
  checkOrigins(details, old?.id ?? 0);
  if (kind === 'sale') checkReturnDays(form, session);

  // Changed before anybody heard that it is saved, a bill gives anew what it promises. What a later
  // change leaves over, the shop corrects by hand.
  const givesAnew = !old || old.hashKey === main.hashKey;
  const shopId = Number(main.shopId) || session.shopId;
  return guardStock(shopId, [...details, ...formerLines], session, () => {
    if (old) {
      // The customer's money and coupons count as if the edited bill had never been.
      post(old.id, old.proDate, []);
      returnUsedCoupons(old.id, session);
      moveVouchers(old.form, 1, session);
      if (givesAnew) {
        voidGivenCoupons(old.id, session);
        takeBackCash(old.id, session);
      }
    }
    const bill = workOut(kind, form, old?.id ?? 0, session);
    checkPaid(bill, session);
    const { id: _id, ...fields } = bill;
    const billNo = old?.billNo ?? nextBillNo(letters, bill.proDate, session);
    const values = { ...fields, billNo };
    const saved = (
      old ? update(kind, old.id, values, session) : insert(kind, values, session)
    ) as Bill;
    saveLines(saved, details, session);
    markVerified(saved, session);
    postBill(saved, session);
    if (givesOnlineMoney(saved, old)) checkOnlineAccounts(kind, saved);
    if (kind === 'sale') {
      spendCoupons(saved, session);
      moveVouchers(saved.form, -1, session);
      if (givesAnew) {
        giveCoupons(saved, session);
        giveCashBack(saved, details, session);
      }
    }
    return saved;
  });
}

/** The cash comes back as gift money, on a recharge of its own. */
function giveCashBack(sale: Bill, details: SaleFormLine[], session: Session) {
  const { id, compId, shopId, ownerId, proDate, due, giftPaid, form } = sale;
  if (Number(form.giveBilledCash) !== 1 || !compId) return;
  const giftsMoney = cashBackOf({ details, due, giftPaid }, session)?.money;
  if (!giftsMoney) return;
  const main = { compId, shopId, ownerId, proDate, giftsMoney, relBillId: id };
  const source = { srcType: RechargeBillSrcType.billedCash, rechargeMoney: 0, totalMoney: 0 };
  const recharge = { main: { ...main, ...source }, details: [], payways: [], fin: { balance: 0 } };
  storeBill('recharge', recharge as unknown as SaleForm, session);
}

/** The recharge with which a sale gave cash back. */
export const cashBackBill = (saleId: number): Bill | undefined => {
  const found = row<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'recharge' AND flag = 1
     AND json_extract(data, '$.relBillId') = ?`,
    saleId,
  );
  return found && JSON.parse(found.data);
};

function takeBackCash(saleId: number, session: Session) {
  const cashBack = cashBackBill(saleId);
  if (cashBack) cancelBill('recharge', cashBack.id, session);
}

/** Debts need a customer, and a shop that allows them. */
function checkPaid(bill: Bill, session: Session) {
  const { kind, form, compId } = bill;
  if (kind !== 'sale' || Number(bill.srcType) === BillRecordType.CollectionBill) return;
  const missing = -billBalance(bill) - pendingMoney(form.payways);
  if (bill.due < 0 || missing <= CENT) return;
  if (!compId) refuse('没有选择客户，不能欠款');
  if (shopParam('sales_bill_allow_balance', session) !== '1') refuse('不允许欠款，请收齐款项');
}

function markVerified(bill: Bill, session: Session) {
  const ids = String(bill.form.fin?.verifyBillIds ?? '')
    .split(',')
    .filter(Boolean);
  for (const id of ids) update('sale', Number(id), { verifiedBy: bill.id }, session);
  for (const { id } of rows<{ id: number }>(
    "SELECT id FROM rec WHERE kind = 'sale' AND json_extract(data, '$.verifiedBy') = ?",
    bill.id,
  )) {
    if (!ids.includes(String(id))) update('sale', id, { verifiedBy: 0 }, session);
  }
}

/**
 * The suspended bill that a form goes on with: the one it names, or one that was put aside under the
 * same key without the caller hearing of it. One that was deleted meanwhile takes nothing from the
 * form, which is complete in itself.
 */
function pendedBill({ pendId, pendVer, main }: SaleForm, session: Session) {
  const named = find('pend', pendId ?? main.id, session);
  if (named?.doneBy) refuse(`挂单${named.billNo}已完成，不能再次提交`);
  if (named?.flag === 1) {
    const isOwn = named.hashKey === main.hashKey;
    if (pendVer && Number(pendVer) !== named.ver && !isOwn) {
      refuse(`挂单${named.billNo}已被他人修改，请重新打开后再试`);
    }
    return named;
  }
  if (!main.hashKey) return undefined;
  const found = row<{ data: string }>(
    `SELECT data FROM rec WHERE json_extract(data, '$.hashKey') = ?
     AND kind = 'pend' AND flag = 1 AND unitId = ?`,
    main.hashKey,
    session.unitId,
  );
  return found && (JSON.parse(found.data) as Rec);
}

/** A suspended bill keeps its newest form and moves nothing. */
function suspend(kind: BillKind, form: SaleForm, session: Session) {
  refuseIfSent(form, session);
  const { main, details = [] } = form;
  const known = pendedBill(form, session);
  const { id: _id, ver: _ver, ...head } = main;
  const fields = {
    ...head,
    billKind: kind,
    compId: Math.max(0, Number(main.compId) || 0),
    totalNum: sum(details.map(({ num }) => amount(num))),
    details,
    form: Object.fromEntries(Object.entries(form).filter(([name]) => !CONTROL.includes(name))),
    billNo: known?.billNo ?? nextBillNo('GD', dateText(), session),
    isPend: 1,
  };
  return known ? update('pend', known.id, fields, session) : insert('pend', fields, session);
}

/** What a customer has; while a bill is edited, as if it had never been. */
export function balancesOf(compId: number, session: Session, editedBill = 0) {
  const of = (what: Counted) => {
    const moved =
      editedBill &&
      value(
        'SELECT sum(num) FROM flow WHERE bill = ? AND what = ? AND a = ?',
        editedBill,
        what,
        compId,
      );
    return roundMoney(total(what, compId) - (moved || 0));
  };
  const stored = of('stored');
  const balance = of('balance');
  return {
    balance: keepsDebtApart(session) ? balance : roundMoney(stored + balance),
    storedBalance: stored,
    giftBalance: of('gift'),
    score: of('score'),
  };
}

/** Where the shop wants it, customers confirm with a code from their phone that their money pays. */
function checkConsent({ compId, storedPaid, giftPaid }: Bill, code: unknown, session: Session) {
  const isAsked = shopParam('sales_pay_stored_value_need_verify', session) === '1';
  if (!isAsked || storedPaid + giftPaid <= 0) return;
  checkCode(get('sc_user_cust', compId, session).mobile, code, 'pay');
}

export function saveBill(kind: BillKind): Handler {
  const complete = once((given, session) => {
    const form = given as SaleForm;
    const pended = pendedBill(form, session);
    const { id: _id, ver: _ver, ...main } = form.main;
    const bill = storeBill(kind, pended ? ({ ...form, main } as SaleForm) : form, session);
    if (pended) update('pend', pended.id, { flag: -1, doneBy: bill.id }, session);
    // The last step, because a code serves only once and nothing may fail after it.
    if (kind === 'sale') checkConsent(bill, form.verifyCode, session);
    return {
      val: bill.id,
      billNo: bill.billNo,
      ver: bill.ver,
      createdDate: bill.createdDate,
      ...(bill.compId && balancesOf(bill.compId, session)),
    };
  });
  return (form, session) => {
    if (!form.main) refuse('单据内容不完整');
    if (Number(form.isPend) !== 1) return complete(form, session);
    const { id, billNo, ver, createdDate } = suspend(kind, form as SaleForm, session);
    return { val: id, billNo, ver, createdDate };
  };
}

/** Takes a bill out of force: as if it had never been. */
export function cancelBill(kind: BillKind, id: unknown, session: Session) {
  const bill = get(kind, id, session) as Bill;
  if (bill.flag !== 1) refuse('单据已作废');
  if (value(RETURNED, bill.id)) refuse('单据已有退货或发货，不能作废');
  if (bill.verifiedBy) refuse('单据已被核销，不能作废');
  run('UPDATE line SET flag = -1 WHERE bill = ?', bill.id);
  const skus = linesOf(bill.id);
  guardStock(bill.shopId, skus, session, () => post(bill.id, bill.proDate, []));
  const cancelled = update(kind, bill.id, { flag: -1 }, session) as Bill;
  checkOnlineAccounts(kind, bill);
  moveVouchers(bill.form, 1, session);
  if (kind === 'sale') takeBackCash(bill.id, session);
  markVerified({ ...cancelled, form: { payways: [] } }, session);
  return cancelled;
}

export const cancel = (kind: BillKind): Handler =>
  once(({ id }, session) => ({ val: cancelBill(kind, id, session).id }));

/** The shop's account of a channel, for what the server books by itself. */
export function accountFor(channel: number, shopId: number, session: Session) {
  return row<{ id: number }>(
    `SELECT id FROM rec WHERE kind = 'account' AND unitId = ? AND shopId = ? AND flag = 1
     AND json_extract(data, '$.chanId') = ?`,
    session.unitId,
    shopId,
    channel,
  )?.id;
}

export const ONLINE_CHANNELS: number[] = [AccountsTypes.ONLINEY_PAY, AccountsTypes.ONLINEY_PAY_MS];
