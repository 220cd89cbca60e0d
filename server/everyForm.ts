import { randomUUID } from 'node:crypto';
import { AccountsTypes } from '../src/bill/AccountsTypes';
import { callAs } from './call';
import { connectIds } from './chain/connecting';
import { distributionsOf, isWaiting } from './chain/distribution';
import { type Supplying, supplyingUnits } from './chain/membership';
import { upstreamsOf } from './chain/upstreams';
import type { Bill } from './core/billKinds';
import { playServices } from './core/outside';
import type { Reply, Session } from './core/people/session';
import { findSession } from './core/people/sessions';
import { row, rows, run, tellWritten } from './core/records/db';
import type { Keyed } from './core/records/once';
import { dateText, insert, records } from './core/records/record';
import type { Kind } from './core/records/recordFields';
import { payByScan } from './demo/payByScan';
import type { DemoLanguage } from './demo/seed';
import { demoSecurityCode } from './demo/seedUnit';
import { methods } from './methods';
import { billsToShop } from './purchase/receipts';
import { goodsToHandOut } from './sale/handOut';
import { logIn, openTestShop } from './testShop';

let boss: Session;

export const sessionOf = (mobile: string) =>
  findSession(logIn(mobile).record.sessionId, 'http://shop.test') as Session;

/** Opens a shop in which there is something of each kind, and finds a form for each method. */
export function openFullShop(language: DemoLanguage = 'zh') {
  openTestShop({ sales: 40, language });
  playServices('sms', 'messenger');
  boss = sessionOf('13800000001');
  for (const [method, form] of Object.entries(saves)) {
    newest = newestOfEach();
    const { code, msg } = callAs(boss, method, { hashKey: randomUUID(), ...form() });
    if (code !== 0) throw new Error(`${method}: ${msg}`);
  }
  newest = newestOfEach();
  const tried = Object.keys(methods).filter((name) => !UNTRIED.has(name));
  return { boss, formsOfBoss: new Map(tried.map((name) => [name, formFor(name)])) };
}

/** The newest record of each kind: the shop's own where kinds belong to shops. */
let newest = new Map<string, number>();
const newestOfEach = () =>
  new Map(
    rows<{ kind: string; id: number }>(
      `SELECT kind, max(CASE shopId WHEN 11 THEN id ELSE id - 1e9 END) id FROM rec
       WHERE unitId = 1 AND flag >= 0 GROUP BY kind`,
    ).map(({ kind, id }) => [kind, id < 0 ? id + 1e9 : id]),
  );
export const of = (kind: string) => newest.get(kind) as number;

const sku = () => {
  const found = row<{ data: string }>(
    "SELECT data FROM rec WHERE kind = 'dres_style_detail' AND unitId = 1 ORDER BY id LIMIT 1",
  );
  const { tenantSpuId, colorId, sizeId } = JSON.parse(found?.data ?? '{}');
  return { tenantSpuId, colorId, sizeId };
};
const thisYear = () => ({
  proDateGte: `${Number(dateText().slice(0, 4)) - 1}-01-01`,
  proDateLte: dateText(),
});
const line = () => ({ ...sku(), num: 1, commitNum: 1, price: 100, realPrice: 100, money: 100 });
const account = (chanId: number) =>
  row<{ id: number }>(
    `SELECT id FROM rec WHERE kind = 'account' AND shopId = 11 AND flag = 1
     AND json_extract(data, '$.chanId') = ? ORDER BY id`,
    chanId,
  )?.id;
const cash = (money: number) => ({
  typeId: 1,
  accountId: account(AccountsTypes.CASH),
  money,
  payFlag: 1,
  tallyType: 1,
});
const scan = (money: number) => ({
  typeId: 16384,
  accountId: account(AccountsTypes.ONLINE_PAY),
  money,
  payFlag: 0,
  tallyType: 2,
});
const bill = (main: object = {}, more: object = {}) => ({
  isPend: 0,
  main: {
    hashKey: randomUUID(),
    shopId: 11,
    compId: of('sc_user_cust'),
    proDate: dateText(),
    totalMoney: 100,
    totalNum: 1,
    ...main,
  },
  details: [line()],
  payways: [cash(100)],
  fin: { balance: 0 },
  ...more,
});
const supplied = () => bill({ compId: of('sc_org_supp') });
const range = () => ({ spuRange: { tenantSpuIds: String(sku().tenantSpuId) } });
/** The newest one of a kind that says this. */
const one = (kind: Kind, fields: object) => ({ id: records(kind, fields, boss).at(-1)?.id });
const coupon = () => ({ id: of('coupon'), num: 1 });

let number = 0;
const next = () => {
  number += 1;
  return number;
};
/** Each has days of its own, since no two may offer the same goods. */
const offer = (rule: object) => () => {
  const year = 2100 + next();
  const days = { startDate: `${year}-01-01 00:00:00`, endDate: `${year}-01-02 00:00:00` };
  return { actName: 'Offer', shopIds: '-1', spuRange: 1, ...days, ...rule };
};

/** What a customer can still take along of his sale. */
const toCrowd = () => ({
  rows: [{ couponId: of('coupon'), num: 1 }],
  customerTypeCode: 'potential',
});

const soldGoods = () => {
  const sales = records('sale', { flag: 1 }, boss) as Bill[];
  const found = sales.map((sale) => ({ id: sale.id, goods: goodsToHandOut(sale, boss) }));
  return found.find(({ goods }) => goods.length) ?? {};
};

/** A wholesaler's bill that isn't in stock yet. */
const receipt = () => billsToShop({}, boss).filter(({ type }) => type === '1')[0];
const takenIn = () => {
  const { id: billId, goodsMoney: totalMoney } = receipt();
  const { compId, details } = callAs(boss, 'vx-rofa-loadScanPreData', { billId }).data;
  return { billId, compId, details, totalMoney };
};
/** The same as what an upstream has sent. */
const distributed = () => {
  const [sent] = distributionsOf('link', boss).filter(isWaiting);
  const { chainUniCode } = sent.upstream;
  const [{ tenantSpuId: chainSpuId }] = sent.bill.sent();
  return { distBillId: sent.bill.id, chainUniCode, chainSpuId };
};
const photograph = () => {
  const docId = randomUUID();
  insert('ticketPicture', { docId, billId: receipt().id }, { ...boss, unitId: 0 });
  return { docId };
};
const task = (found: object) =>
  insert('ocrTicket', { kind: 'ticket', state: 2, ...found }, boss).id;

/** The head office, and something that it sells. */
const upstream = () => ({ suppId: upstreamsOf(boss, 'chain')[0].suppId });
const theirSku = () => {
  const { upUnitId: unitId } = upstreamsOf(boss, 'chain')[0];
  const [{ tenantSpuId: spuId, ...goods }] = records('dres_style_detail', {}, { ...boss, unitId });
  return { spuId, colorId: goods.colorId, sizeId: goods.sizeId };
};

const visitor = () => insert('cardVisitor', { nickName: 'Deer', cardNo: `V${next()}` }, boss).id;
const cardSale = (way: object) => {
  const card = { timesCardId: of('offeredCard'), price: 100, num: 1, money: 100 };
  return bill({}, { details: [card], payways: [way] });
};
const paidCard = () =>
  callAs(boss, 'vx-rofa-timesCardRecharge-saveBill', cardSale(cash(100))).data.val;

/** Forms with which the boss saves something; other methods then find a record of its kind. */
const saves: Record<string, () => object> = {
  'vx-act-saveFull': offer({
    ruleType: 2,
    execVal: { execType: 22, execOther: [{ num: '200', value: '30' }] },
  }),
  'vx-act-fullCountPrice-save': offer({ num: 3, price: 240 }),
  'vx-act-fullExempt-save': offer({ execVal: { autoExecDouble: 1, buyNum: 2, giveNum: 1 } }),
  'vx-act-commonAct-save': offer({
    execVal: { autoExecDouble: 1, execOther: [{ num: 2, value: 5 }] },
  }),
  'vx-act-timeLimitDiscountAct-save': () => ({
    ...offer({})(),
    spuList: [{ spuId: sku().tenantSpuId, execVal: { execType: 1, execNum: 8 } }],
  }),
  'vx-act-secondKill-save': () => ({
    goodsItem: sku(),
    startDate: '2100-01-01 18:00:00',
    endDate: '2100-01-01 20:00:00',
    execNum: 9.9,
    stockNum: 5,
  }),
  'vx-act-billedCashPlan-save': () => ({
    execVal: { execType: 31, execOther: [{ num: 300, value: 5 }] },
  }),
  'vx-rofa-referral-rewardConfig-save': () => ({
    rewards: ['referral', 'consume', 'recharge'].map((key) => ({ key, flag: false })),
  }),
  'vx-rofa-saveBill': () => bill({}, { payways: [scan(100)] }),
  'vx-rofa-saveSaleOrder': () => bill(),
  'vx-rofa-savePurchaseBill': supplied,
  'vx-rofa-savePurchaseOrder': supplied,
  'vx-mdm-payForRechargeMoney': () => bill({ rechargeMoney: 100 }, { payways: [scan(100)] }),
  'vx-mdm-payForGiveMoney': () => ({
    compId: of('sc_org_supp'),
    accountId: account(AccountsTypes.CASH),
    payMoney: 5,
    payCap: 1,
  }),
  'vx-rofa-finInBill-saveBill': () => bill({}, { details: [{ catId: 'in1', money: 100 }] }),
  'vx-rofa-finExpBill-saveBill': () => bill({}, { details: [{ catId: 'out1', money: 100 }] }),
  'vx-inv-askBill-saveBill': () => ({ targetShopId: 12, billDetails: [line()] }),
  'vx-rofa-saveTransfersBill': () => ({ otherShopId: 12, billDetails: [line()] }),
  'vx-inv-chain-move-styles': () => ({ shopId: 21 }),
  'vx-inv-chain-move-out-bill-save': () => ({ otherShopId: 21, billDetails: [line()] }),
  'vx-inv-chain-move-ask-bill-save': () => ({
    targetShopId: 21,
    chainUnitId: 2,
    proDate: dateText(),
    details: [{ ...line(), spuId: sku().tenantSpuId }],
  }),
  'vx-rofa-chain-askBill-save': () => ({ ...upstream(), details: [{ ...theirSku(), num: 1 }] }),
  'vx-dres-branchSpu-updatePropByWhere': () => ({ ...range(), propName: 'discount', val: 0.9 }),
  'vx-dres-spu-adjustPriceInBatch-saveByWhere': () => ({ ...range(), typeid: 1, stdprice1: 90 }),
  'vx-dres-spu-createBatch': () => {
    const spuCommonDto = { name: 'New style', code: `NEW${next()}`, purPrice: 5, stdprice1: 9 };
    const spuExtraDto = { colorIds: '1', sizeIds: '8' };
    return { spus: [{ spuCommonDto, spuExtraDto, spuBarcodes: [], stock: [] }] };
  },
  'vx-dres-syncToOtherShops': () => ({ ...range(), shopIds: [12], ids: '12' }),
  'vx-mallPriceMap-save': () => ({
    mallPriceTypeId: 2,
    mallPriceTypeName: 'Members',
    localPriceTypeId: 2,
  }),
  'vx-rofa-saveCheckPlan': () => ({ shopId: 11, checkType: '5' }),
  'vx-rofa-saveCheckBill': () => ({ planId: of('checkPlan'), billDetails: [line()] }),
  'vx-rofa-saveCoup': () => ({
    title: '30 off',
    bizType: 0,
    groupValueLimit: 0,
    spuRange: 1,
    sendType: 1,
    shopIds: [-1],
    execDto: { execType: 5, execNum: 30 },
    effectPeriodType: 1,
    receiveEffectPeriod: 30,
    receiveEffectPeriodUnit: 2,
  }),
  'vx-rofa-grantCoups': () => ({
    coupId: of('coupon'),
    num: 1,
    custIds: String(of('sc_user_cust')),
  }),
  'vx-rofa-grantCoupsV2': () => ({
    couponId: of('coupon'),
    num: 1,
    custId: of('sc_user_cust'),
    consent: '1位客户今天已收到所选的优惠券\n是否继续？',
  }),
  'vx-rofa-billedCoupsPlan-save': () => ({ rules: [{ treshold: 1, coupons: [coupon()] }] }),
  'vx-rofa-rechargeCoupsPlan-save': () => ({ rules: [{ treshold: 1, coupons: [coupon()] }] }),
  'vx-rofa-billRatioCoupPlan-save': () => ({ ratio: 0.1, roundMode: 0, coupons: [coupon()] }),
  'vx-rofa-saveBirthdayCouponPlan': () => ({
    triggerTime: '5',
    triggerTimeUnit: 2,
    triggerKind: 1,
    eventPeriodUnit: 2,
    shopIds: [-1],
    execs: [coupon()],
  }),
  'vx-rofa-saveMemberDayCouponPlan': () => ({ triggerTime: 5, execs: { '-1': [coupon()] } }),
  'vx-score-multiPoints-save': () => {
    const day = `${2100 + next()}-01-01`;
    return { actName: 'Triple', ruleValue: 3, startDate: day, endDate: day };
  },
  'vx-score-autoMultiPoints-save': () => ({
    kind: 'birthday',
    scoreTimes: 2,
    effectDayType: '1',
    flag: 1,
  }),
  'vx-mdm-saveCustomerOperationsRule': () => ({
    name: 'Crowd',
    criteria: [{ code: 'saleNum', var: { min: 0, max: '' } }],
  }),
  'vx-rofa-timesCard-save': () => ({
    title: 'Ten visits',
    price: 100,
    times: 10,
    servGoods: { id: records('dres_style', { servFlag: 1 }, boss)[0].id },
  }),
  'vx-rofa-timesCardRecharge-saveBill': () => cardSale(scan(100)),
  'vx-rofa-svip-save': () => ({ name: 'Gold', price: 100, effectiveMonths: 1 }),
  'vx-rofa-svipBill-saveBill': () =>
    bill({ svipId: of('svip'), price: 100 }, { payways: [scan(100)] }),
  'vx-amkt-saveTemplate': () => ({ shopName: 'Card', logoDocId: 'logo' }),
  'vx-fin-simple-acct-save': () => ({ name: `Account ${next()}`, acctType: 12 }),
  'vx-printer-savePZMTemplate': () => ({ name: `C${next()}`, width: 40, high: 30 }),
  'vx-printer-saveTagTemplate': () => ({ name: `L${next()}`, width: 40, high: 30 }),
  'vx-assistant-send': () => ({ conversationId: 'talk', text: 'How were sales this week?' }),
};

const plans = (kind: string) =>
  Object.fromEntries(
    ['enable', 'disable'].map((deed) => [
      `vx-rofa-${kind}-${deed}`,
      () => one('couponPlan', { planKind: kind }),
    ]),
  );

const withPicture = () => records('dres_style', { flag: 1 }, boss).find(({ docId }) => docId)?.id;
const sticker = () => ({ code: records('touchSticker', { shopId: 11 }, boss)[0].code });

const paidByPhone = () => {
  const ask = (method: string, form: object) =>
    callAs(boss, method, { hashKey: randomUUID(), ...form }).data;
  return payByScan(ask, ask('vx-rofa-saveBill', bill({}, { payways: [scan(100)] })).val);
};

/** What other methods are asked for, where nothing or a record's id doesn't do. */
const forms: Record<string, () => object> = {
  'vx-assistant-archive': () => ({ conversationId: 'talk' }),
  'vx-assistant-feedback': () => ({
    vote: 'up',
    messageId: 'answer',
    id: insert('assistantMessage', { key: 'answer', role: 'assistant', userId: 101 }, boss).id,
  }),
  'vx-assistant-history': () => ({ conversationId: 'talk' }),
  'vx-assistant-rename': () => ({ conversationId: 'talk', title: 'Week' }),
  'vx-rofa-chain-askRule-save': () => ({ planDays: 3 }),
  'vx-rofa-chain-replen-invalidBatch': () => ({
    ids: insert('chainReplen', { turnChainAskBill: 1 }, boss).id,
  }),
  'vx-rofa-chain-spu-getChainSpuByBarcode': upstream,
  'vx-rofa-chain-spu-getChainSpuList': upstream,
  'vx-rofa-chain-spu-inv': upstream,
  'vx-rofa-chain-spu-listReplenishmentProposal': upstream,
  'vx-rofa-fetchMatPercentData': () => ({ typeId: 1 }),
  'vx-rofa-fetchMatStatisticsSalesData': thisYear,
  'vx-rofa-fetchStatSpuStates': thisYear,
  'vx-rofa-fetchProfitBySku': thisYear,
  'vx-rofa-fetchSmartTagGoods': () => ({ tagName: 'hot' }),
  'vx-inv-stat-propList': () => ({ type: 'color' }),
  'vx-inv-stat-propShops': () => ({ type: 'color', id: sku().colorId }),
  ...plans('billedCoupsPlan'),
  ...plans('billRatioCoupPlan'),
  ...plans('rechargeCoupsPlan'),
  'vx-rofa-disableBirthdayCouponPlan': () => one('couponPlan', { planKind: 'birthdayCoupPlan' }),
  'vx-amkt-findByLabelId': () => ({ labelId: of('custLabel') }),
  'vx-config-checkSecurityCode': () => ({ securityCode: demoSecurityCode }),
  'vx-rofa-report-shop-permissions-audit': () =>
    insert('reportRequest', { chainUniCode: `C${next()}`, shopIds: [11] }, boss),
  'vx-rofa-sales-order-pay': () => ({
    id: callAs(boss, 'vx-rofa-saveSaleOrder', bill({}, { payways: [] })).data.val,
    payways: [cash(100)],
  }),
  'vx-rofa-salesbill-refound': () => ({ billId: paidByPhone(), securityCode: demoSecurityCode }),
  'vx-rofa-chain-already-apply': () => ({ chainUniCode: 'QL1004' }),
  'vx-rofa-chain-confirmJoin': () => ({ chainUniCode: 'QL1004', shops: [{ shopId: 12 }] }),
  'vx-rofa-chain-invite-connect': () => {
    const supplier = supplyingUnits().find(({ id }) => id === 5) as Supplying;
    return connectIds({ unitId: 5, shopId: 51 }, supplier, boss);
  },
  'vx-rofa-chain-supp-verifyUnBind': () => ({ suppId: one('upstream', { type: 'chain' }).id }),
  'vx-rofa-chain-supp-bind': () => ({
    suppId: one('upstream', { type: 'chain' }).id,
    localSuppId: of('sc_org_supp'),
  }),
  'vx-config-currency-save': () => ({ abbr: 'CNY' }),
  'vx-config-param-getParamVal': () => ({ ownerKind: '9', ownerId: 11, code: 'price_scale' }),
  'vx-config-param-getParamVals': () => ({ ownerKind: '9', ownerId: 11, codes: 'price_scale' }),
  'vx-inv-askBill-sumBySkuAndShop': () => ({ askBillIds: of('askBill') }),
  'vx-mdm-batchUpdateCustProp': () => ({
    ids: [of('sc_user_cust')],
    props: { staffIds: '103' },
  }),
  'vx-mdm-getFamilyList': () => ({ custId: of('sc_user_cust') }),
  'vx-mdm-listFollowUp': () => ({ custId: of('sc_user_cust') }),
  'vx-rofa-changeLog-listByCust': () => ({ custId: of('sc_user_cust') }),
  'vx-mdm-receiver-addr-list': () => ({ custId: of('sc_user_cust') }),
  'vx-mdm-rofa-change-unit': () => ({ unitId: 1, shopId: 12 }),
  'vx-mdm-searchSupplierBalanceNoteList': () => ({ compId: of('sc_org_supp') }),
  'vx-mdm-syncSuppToCurrShop': () => ({ suppId: of('sc_org_supp') }),
  'vx-mdm-branch-rechargeSmsBycrm': () => ({ productId: 931 }),
  'vx-mdm-staff-checkPassword': () => ({ password: 'Quillo2026' }),
  'vx-mdm-staff-updateRofaPassword': () => ({
    oldPassword: 'Quillo2026',
    newPassword: 'abc123456',
  }),
  'vx-mdm-updateStaffLoginPwd': () => ({ staffId: 105, newPassword: 'abc123456' }),
  'vx-mkt-findDimSpuByEventPlanId': () => ({ planId: of('activity') }),
  'vx-mdm-sendCouponsFromCustOperation': toCrowd,
  'vx-mdm-sendCouponsToSome': toCrowd,
  'vx-mdm-user-cust-disableBatch': () => ({ ids: [of('sc_user_cust')] }),
  'vx-mdm-user-cust-enableBatch': () => ({ ids: [of('sc_user_cust')] }),
  'vx-fin-acct-flow-list-report': () => ({ accId: account(AccountsTypes.CASH) }),
  'vx-printer-savePrintSetting': () => ({ printBillType: 1, billType: 1, count: 1 }),
  'vx-rofa-coupon-addGoods': () => ({ id: of('coupon'), spuIds: String(sku().tenantSpuId) }),
  'vx-rofa-couponGrant-cancel': () => ({ couponId: of('coupon'), ids: String(of('custCoupon')) }),
  'vx-rofa-deleteCoupon': () => ({ id: of('custCoupon') }),
  'vx-rofa-sales-order-expectDate': () => ({ id: of('order'), expectDate: '2099-01-01' }),
  'vx-rofa-salesbill-changeSellers': () => ({ id: of('sale'), ownerIds: '102' }),
  'vx-rofa-salesbill-changeParticulars': () => ({
    id: of('sale'),
    compId: of('sc_user_cust'),
    ownerIds: '102',
    rem: 'New',
  }),
  'vx-rofa-salesbill-handOut': soldGoods,
  'vx-rofa-salesbill-launchMisOnlinePay': () => ({ billId: of('sale'), payCode: '130000001' }),
  'vx-rofa-viprecharge-launchMisOnlinePay': () => ({
    billId: of('recharge'),
    payCode: '130000001',
  }),
  'vx-rofa-viprecharge-checkMisPayFlag': () => ({ billId: of('recharge') }),
  'vx-rofa-viprecharge-refound': () => ({ finIoId: of('recharge') }),
  'vx-rofa-ocrTicket-save': () => ({ docId: 'photo' }),
  'vx-rofa-loadScanPreData': () => ({ billId: receipt().id }),
  'vx-rofa-loadScanOrderPreData': () => ({ billId: receipt().id }),
  'vx-rofa-loadOrcStoragePreData': photograph,
  'vx-rofa-loadAItoragePreData': () => ({ id: task({ billId: receipt().id }) }),
  'vx-rofa-chain-pur-distBill-detail': distributed,
  'vx-rofa-chain-pur-distBill-diff': distributed,
  'vx-rofa-chain-spu-getLocalChain': distributed,
  'vx-rofa-commitScanData': takenIn,
  'vx-rofa-commitScanOrderData': takenIn,
  'vx-rofa-commitOrcStorageData': () => ({ ...takenIn(), ...photograph() }),
  'vx-rofa-ocrTicket-labelExistSpu': () => ({ id: task({ barcode: '880000000001' }) }),
  'vx-dres-getPreviewSpu': () => ({ id: task({ barcode: '880000000001' }) }),
  'vx-rofa-simulateBirthdayGrantCoup': saves['vx-rofa-saveBirthdayCouponPlan'],
  'vx-rofa-achieveGoal-findMonth': () => ({ userId: 103 }),
  'vx-rofa-achieveGoal-save': () => ({ userId: 103, months: Array(12).fill(1) }),
  'vx-rofa-finInExpBIll-getBillFull': () => ({ id: of('income'), inExpType: 1 }),
  'vx-score-autoMultiPoints-disable': () => ({ kind: 'birthday' }),
  'vx-score-autoMultiPoints-enable': () => ({ kind: 'birthday' }),
  'vx-score-rule-scoreRule-saveRuleFromMeta': () => ({ domainKind: 21, money: 1, score: 1 }),
  'vx-syncdata': () => ({ table: 'sc_user_cust' }),
  'vx-mp-getUserShopBuyData': () => ({ mpErpId: receipt().seller.shopId }),
  'vx-mp-sumEsBillShopInfo': () => ({ mpErpId: receipt().seller.shopId }),
  'vx-mp-sumEsBillStyleInfo': () => ({ mpErpId: receipt().seller.shopId }),
  'vx-mp-shareBillList': () => ({ shopid: receipt().seller.shopId }),
  'vx-mp-stylePics': () => ({ billId: receipt().id }),
  'vx-rofa-serviceAccount-bind': () => {
    const suppSn = receipt().seller.uniCode;
    return { suppSn, suppId: one('sc_org_supp', { targetSn: suppSn }).id };
  },
  'vx-amkt-editCardTemplate': () => ({ shopName: 'Card', logoDocId: 'logo' }),
  'vx-amkt-changeCard': () => ({ cardId: of('cardTemplate') }),
  'vx-amkt-commitCardToWX': () => ({
    cardId: insert('cardTemplate', { appId: 'wx', shopName: 'Card' }, boss).id,
  }),
  'vx-amkt-subMerchant-save': () => ({
    cardId: of('cardTemplate'),
    primaryCategoryId: 1,
    secondaryCategoryId: 101,
    operatorDocId: 'a',
    agreementDocId: 'b',
    protocolDocId: 'c',
  }),
  'vx-mdm-relevanceVisitor': () => ({ id: visitor(), localCustId: of('sc_user_cust') }),
  'vx-mdm-createCustomerByVisitor': () => ({ id: visitor() }),
  'vx-rofa-svip-getFull': () => ({ id: of('svip') }),
  'vx-rofa-timesCardRecharge-getFull': () => ({ id: of('timesCard') }),
  'vx-rofa-timesCardRecharge-cancel': () => ({ id: paidCard() }),
  'vx-printer-printTimesCardBill': () => ({ id: of('timesCard') }),
  'vx-rofa-touchSticker-collect': () => ({
    name: 'Li Muzi',
    mobile: '13800000001',
    address: '168 Central Street',
  }),
  'vx-rofa-touchSticker-get': sticker,
  'vx-rofa-touchSticker-stat': sticker,
  'vx-rofa-touchSticker-bind': () => ({ ...sticker(), shopId: 11 }),
  'vx-rofa-touchSticker-save': () => ({ ...sticker(), name: 'Door' }),
  'vx-rofa-touchSticker-saveFuncs': () => ({ ...sticker(), removed: ['wifi'] }),
  'vx-rofa-touchSticker-saveFunc': () => ({ ...sticker(), func: { type: 'wifi', title: 'Wi-Fi' } }),
  'vx-dres-getShareId': () => ({ tenantSpuId: of('dres_style') }),
  'vx-omc-aiFitting-seller-genShareId': () => ({ tenantSpuIds: withPicture() }),
  'vx-rofa-aiTryOn-recordList': () => ({ yearMonth: dateText().slice(0, 7) }),
  'vx-rofa-timesCard-use': () => ({ id: paidCard(), useTimes: 1 }),
  'vx-rofa-cardRechargeBill-launchMisOnlinePay': () => ({
    billId: of('timesCard'),
    payCode: '130000001',
  }),
  'vx-rofa-cardRechargeBill-checkOnlinePayFlag': () => ({ billId: of('timesCard') }),
  'vx-rofa-svipBill-launchMisOnlinePay': () => ({
    billId: of('svipBill'),
    payCode: '130000001',
  }),
  'vx-rofa-svipBill-checkMisPayFlag': () => ({ billId: of('svipBill') }),
};

/** Whatever a form may name: most methods find theirs in it. */
const everything = () => {
  const custId = of('sc_user_cust');
  const { tenantSpuId } = sku();
  const times = { startDate: '2030-01-01', endDate: '2030-01-02', proDate: dateText() };
  return {
    compId: custId,
    custId,
    custIds: String(custId),
    traderId: custId,
    traderKind: 2,
    staffId: 103,
    billId: of('sale'),
    finIoId: of('sale'),
    orderId: of('order'),
    tenantSpuId,
    spuId: tenantSpuId,
    spuIds: tenantSpuId,
    tenantSpuIds: String(tenantSpuId),
    couponId: of('coupon'),
    labelId: of('custLabel'),
    planId: of('checkPlan'),
    name: 'New',
    codeName: 'New',
    labelName: 'New',
    userName: 'New',
    title: 'New',
    mobile: '13912345678',
    cardNo: '123',
    code: 'X1',
    score: 1,
    num: 1,
    days: 3,
    ...times,
    begin: '09:00',
    end: '18:00',
    shopId: 11,
    shopIds: [11],
    accountId: account(AccountsTypes.CASH),
    details: [line()],
    billDetails: [line()],
    main: bill().main,
    payways: [cash(100)],
    password: 'Quillo2026',
    securityCode: demoSecurityCode,
    ...range(),
  };
};

/** Without what these need the boss can't use them here either. */
const UNTRIED = new Set([
  // Banks, devices, carriers and other services.
  'vx-amkt-acct-receiveSmsShop',
  'vx-amkt-logis-cancelOrder',
  'vx-amkt-logis-createOrder',
  'vx-amkt-shopSms-billRemind',
  'vx-config-getMerchantShopList',
  'vx-config-saveMerchantUseShop',
  'vx-config-ugr-unit-findDeviceUnit',
  'vx-dres-findSpuByImage',
  'vx-dres-getAiDescribe',
  'vx-dres-spu-previewGbCode',
  'vx-dres-spu-previewSpuFromGbCode',
  'vx-gateway-security-getAuthKey',
  'vx-logis-details',
  'vx-logis-findTrackList',
  'vx-logis-printLogisOrder',
  'vx-mdm-merchant-commit',
  'vx-mdm-merchant-finCashBill-create',
  'vx-mdm-merchant-finCashBill-get',
  'vx-mdm-merchant-save',
  'vx-pay-citic-applyPayForSubMch',
  'vx-pay-citic-createRecordOnce',
  'vx-pay-citic-getApplyRecordbyTenantId',
  'vx-pay-findBanks',
  'vx-printer-device-config-save',
  'vx-printer-getDeviceMqttInfo',
  'vx-printer-getOnlineStatus',
  'vx-printer-getScannerQrCode',
  'vx-printer-hidePrintPrinter',
  'vx-printer-registerDevice',
  'vx-rofa-ai-shop-writeText',
  'vx-rofa-genAIDesc',
  'vx-rofa-viceScanPayFlow',
  'vx-ss-mall-trustLoginMall',
  // A code from a phone, or a card.
  'vx-dres-findSpuByImage',
  'vx-mdm-cancelSelfAuthorization',
  'vx-mdm-changeBindVip',
  'vx-mdm-confirmAuthorization',
  'vx-mdm-rofa-login',
  'vx-mdm-rofa-loginByPassword',
  'vx-mdm-rofa-loginMockToken',
  'vx-mdm-saveSepcialAuthStaff',
  'vx-mdm-unbindVip',
  'vx-mdm-user-closeAccount',
  'vx-qtr2-unit-carryUnit',
  'vx-qtr2-unit-resetUnitForRofa',
  // Another shop's step, or an earlier one.
  'vx-dres-exportVerifyGoods',
  'vx-dres-getVerifyGoods',
  'vx-dres-goodsPropAdjustBatchModifyDetails',
  'vx-dres-saveVerifyGoods',
  'vx-dres-spu-propAdjust-revoke',
  'vx-inv-chain-move-ask-bill-convertToChainMoveBill',
  'vx-inv-chain-move-bill-confirm',
  'vx-inv-chain-move-bill-edit',
  'vx-inv-chain-move-bill-revoke',
  'vx-inv-move-in-bill-cancel',
  'vx-inv-move-in-bill-receive',
  'vx-inv-move-out-bill-saveFromAskSum',
  'vx-inv-move-prein-bill-cancel',
  'vx-inv-trans-backFromSeasonalInv',
  'vx-mdm-canclePayForCollectMoney',
  'vx-mdm-cust-rule-save',
  'vx-rofa-copyCheckPlan',
  'vx-rofa-disableNewUserCouponPlan',
  'vx-rofa-orderStorage',
  'vx-rofa-receiptSupp-bindLocal',
  'vx-rofa-rollBackCheckPlan',
  'vx-rofa-serviceAccount-getTraceInfo',
  'vx-rofa-ticketBrief-getTicketFullV2',
  'vx-score-expire-manual',
]);

export const changes = () => row<{ count: number }>('SELECT total_changes() count')?.count;

/** What comes of something of which nothing stays. */
export function undone<T>(work: () => T): T {
  const before = changes();
  run('SAVEPOINT undone');
  try {
    return work();
  } finally {
    run('ROLLBACK TO undone');
    run('RELEASE undone');
    // What is known of goods and people is read anew only when it may be wrong.
    if (changes() !== before) tellWritten('');
  }
}

/** What the server answers; nothing of it stays. */
export const attempt = (who: Session, method: string, form: object, look = () => {}): Reply =>
  undone(() => {
    const { main }: { main?: object } = form;
    const key = methods[method].isAllowed && !main && { hashKey: randomUUID() };
    const reply = callAs(who, method, { ...key, ...form });
    look();
    return reply;
  });

/** Where the last answer is another one although the first two are the same. */
export function placesThatDiffer(
  first: unknown,
  again: unknown,
  last: unknown,
  path = '',
): string[] {
  const [known, same, other] = [first, again, last] as Record<string, unknown>[];
  if (!known || !other || typeof known !== 'object' || typeof other !== 'object') {
    return known === same && known !== other ? [path] : [];
  }
  const names = new Set([...Object.keys(known), ...Object.keys(other)]);
  const found = [...names].flatMap((name) => {
    const place = Number(name) >= 0 ? path : [path, name].filter(Boolean).join('.');
    return placesThatDiffer(known[name], same?.[name], other[name], place);
  });
  return [...new Set(found)];
}

function formFor(method: string): Keyed | undefined {
  const own = saves[method] ?? forms[method];
  if (own) return own();
  const fits = (form: object) => attempt(boss, method, form).code === 0;
  // Who names nothing changes nothing.
  if (!methods[method].isAllowed && fits({})) return {};
  for (const id of newest.values()) if (fits({ id })) return { id };
  if (fits({})) return {};
  for (const id of newest.values()) {
    if (fits({ ...everything(), id })) return { ...everything(), id };
  }
  return undefined;
}
