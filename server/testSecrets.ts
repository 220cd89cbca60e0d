import { RoleParamKeys } from '../src/core/parameters/RoleParamKeys';
import { Features } from '../src/core/rights/Features';
import { type General, Generals } from '../src/core/rights/Generals';
import { DictType } from '../src/db/DictType';
import type { Session } from './core/people/session';
import { run, value } from './core/records/db';
import { addFlows, type Counted } from './core/records/ledger';
import { dateText, records } from './core/records/record';
import type { Kind } from './core/records/recordFields';

/** Something that a position doesn't see, and how it becomes another one. */
export interface Secret {
  change: (boss: Session) => void;
  /** What was so before somebody looked. */
  before?: (boss: Session) => void;
  /** The parameters of the position, and the functions that would show it all the same. */
  params?: Record<string, string>;
  without?: string[];
  /** The methods that could tell it, where others may say the same. */
  isTold?: RegExp;
  /** Questions beside the usual ones. */
  questions?: () => [method: string, form: object][];
  /** The places that say it to everybody. */
  open?: string[];
}

const MORE = 66_666.66;
const LONG_AGO = '2020-01-01';
const DAY_MS = 24 * 60 * 60 * 1000;

const kindsIn = (kinds: Kind[]) => kinds.map((kind) => `'${kind}'`).join();

/** Gives fields of all records of some kinds another value, in which "?" is the former one. */
function alter(kinds: Kind[], fields: string[], other: string, which = '1') {
  for (const field of fields) {
    const known = `json_extract(data, '$.${field}')`;
    run(
      `UPDATE rec SET data = json_set(data, '$.${field}', ${other.replace('?', known)})
       WHERE unitId = 1 AND kind IN (${kindsIn(kinds)}) AND ${known} <> '' AND ${which}`,
    );
  }
}

const rename = (kinds: Kind[], fields: string[], which?: string) =>
  alter(kinds, fields, "'77' || ?", which);

const addTo = (kind: Kind, what: Counted[]) => (boss: Session) => {
  for (const { id } of records(kind, {}, boss)) {
    addFlows(
      id,
      LONG_AGO,
      what.map((one) => ({ what: one, a: id, num: MORE })),
    );
  }
};

const WALLETS = `SELECT id FROM rec WHERE kind = 'account' AND json_extract(data, '$.acctType') = 15`;

/** What accounts began with; a wallet shows each of its payments. */
function changeAccounts() {
  run(
    `UPDATE flow SET num = 2 * num WHERE what = 'account' AND proDate = ? AND a NOT IN (${WALLETS})`,
    LONG_AGO,
  );
  run("UPDATE total SET num = num + ? WHERE what = 'account'", MORE);
}

function tripleCosts() {
  alter(['dres_style', 'dres_shop_sku'], ['purPrice'], '3 * ?');
  alter(
    ['purchase', 'purchaseOrder', 'supplierPayment'],
    ['totalMoney', 'due', 'payMoney'],
    '3 * ?',
  );
  run(`UPDATE line SET price = 3 * price, realPrice = 3 * realPrice, money = 3 * money
    WHERE kind IN ('purchase', 'purchaseOrder')`);
  for (const table of ['line', 'sold', 'soldLine']) run(`UPDATE ${table} SET cost = 3 * cost`);
}

const BILLS: Kind[] = [
  'sale',
  'order',
  'purchase',
  'purchaseOrder',
  'recharge',
  'supplierPayment',
  'svipBill',
  'timesCard',
  'income',
  'expense',
  'withdrawal',
  'transfer',
  'chainTransfer',
  'requisition',
  'askBill',
  'chainAskBill',
  'checkBill',
  'checkPlan',
];

/** All that has happened did so a month ago, and nothing waits for anybody any more. */
function age() {
  const day = dateText(new Date(Date.now() - 30 * DAY_MS));
  alter(BILLS, ['proDate', 'bizDate', 'askDate'], `'${day}'`);
  alter(['transfer', 'checkPlan'], ['flag'], '2');
  alter(
    ['chainTransfer', 'requisition', 'askBill', 'chainAskBill'],
    ['inOutFlag', 'askFlag', 'doneFlag'],
    '2',
  );
  alter(['order', 'purchaseOrder'], ['diffNum'], '0');
  for (const table of ['line', 'flow', 'sold', 'soldLine']) {
    run(`UPDATE ${table} SET proDate = '${day}'`);
  }
}

const NAME = '林晚';
const OF_OTHERS = `json_extract(data, '$.ownerId') <> 105 AND json_extract(data, '$.createdBy') <> 105`;
/** What there is to read of somebody who buys often. */
function ofBuyer(): [string, object][] {
  const compId = value(
    "SELECT compId FROM line WHERE kind = 'sale' AND unitId = 1 AND compId > 0 GROUP BY compId ORDER BY count(*) DESC",
  );
  return [
    ['vx-mdm-searchCustomerBalanceNoteList', { compId }],
    ['vx-mdm-selectedPDFNote', { compId, orderType: 'detail' }],
    ['vx-printer-statementPrintWithDetails', { compId }],
    ['vx-score-scoreAcctFlow-listByFlowCust', { traderId: compId }],
  ];
}

const year = { proDateGte: dateText(new Date(Date.now() - 365 * DAY_MS)), proDateLte: dateText() };

/** What each general right shows, and two parameters of positions: without it no answer may depend on that. */
export const UNSEEN: Record<General | 'last days' | 'own sales', Secret> = {
  [Generals.purprice]: {
    change: tripleCosts,
    // Profit beside sales tells costs: that is what these give.
    without: [Features.diary.profit, Features.goods.statisticalProfit],
    // What a shop earns with a customer is a right of its own.
    open: [
      'vx-bi-cust-impression-combDataForSaas.data.custStat.profit',
      'vx-mdm-user-cust-stat.data.profit',
    ],
  },
  [Generals.provider]: {
    change: () => rename(['sc_org_supp'], ['name', 'nameShort', 'telephone', 'mobile']),
  },
  [Generals.customerBalance]: { change: addTo('sc_user_cust', ['balance', 'stored', 'gift']) },
  [Generals.providerBalance]: { change: addTo('sc_org_supp', ['balance']) },
  [Generals.shopAccountBalance]: { before: addTo('account', ['account']), change: changeAccounts },
  [Generals.custProfit]: {
    isTold: /profit/i,
    before: () => alter(['sc_user_cust'], ['userName'], `'${NAME}' || ?`, 'id % 2'),
    change: () => alter(['sc_user_cust'], ['userName'], `replace(?, '${NAME}', '')`),
    questions: () => [
      ['vx-rofa-fetchProfitByBill', { ...year, searchToken: NAME }],
      ['vx-rofa-diary-findProfitSum', { ...year, searchToken: NAME, groupType: 'bill' }],
    ],
  },
  [Generals.brand]: {
    change: () =>
      rename(['sc_dict'], ['codeName'], `json_extract(data, '$.typeId') = ${DictType.brand}`),
    // The list of brands says nothing of goods.
    open: [
      'vx-config-list-dict.data.rows.codeName',
      'vx-qtr2-conf-dictListWithDresNum.data.rows.codeName',
    ],
  },
  'last days': {
    params: { [RoleParamKeys.search_prodate_his]: '3' },
    without: [Features.sale.refund],
    before: age,
    change() {
      rename(BILLS, ['billNo', 'rem']);
      for (const table of ['sold', 'soldLine']) {
        run(`UPDATE ${table} SET money = 3 * money, num = 3 * num`);
      }
      run("UPDATE line SET money = 3 * money, num = 3 * num WHERE kind = 'purchase'");
      run("UPDATE flow SET num = 3 * num WHERE what IN ('account', 'score', 'stock')");
    },
    // Customers come with their passes for years, what waits has to be found, and sums of all time name no day.
    open: [
      'vx-inv-move-bill-list.data.rows.billNo',
      'vx-rofa-checkBill-list.data.rows.billNo',
      'vx-rofa-checkBill-list.data.rows.rem',
      'vx-rofa-fetchCheckPlanList.data.rows.billNo',
      'vx-rofa-fetchCheckPlanList.data.rows.rem',
      'vx-mdm-fetchCustomerOperationsRuleList.data.rows.custNum',
      'vx-fin-acct-flow-list-report.data.sum.opening',
      'vx-fin-acct-flow-list-report.data.sum.closing',
      'vx-dres-spu-list.data.sum.goodsTotalPurchaseCost',
      'vx-inv-stat-propList.data.rows.salesNum',
      'vx-inv-stat-propShops.data.rows.salesNum',
      'vx-rofa-custTimesCard-list.data.rows.billNo',
      'vx-rofa-custTimesCard-holders.data.rows.billNo',
    ],
  },
  'own sales': {
    params: { [RoleParamKeys.ONLY_SHOW_OWN_SALES]: '1' },
    without: [Features.sale.refund],
    questions: ofBuyer,
    change() {
      run(`UPDATE sold SET money = 3 * money, num = 3 * num WHERE instr(ownerIds, '105') = 0`);
      rename(['sale'], ['billNo', 'rem'], OF_OTHERS);
      alter(['sale'], ['totalMoney', 'payMoney', 'due'], '3 * ?', OF_OTHERS);
    },
    // How many customers belong to a crowd.
    open: ['vx-mdm-fetchCustomerOperationsRuleList.data.rows.custNum'],
  },
};
